#include "comeback/LoginRewardManager.h"
#include "feedback/popups/BaseNotification.h"
#include "triggers/RewardList.h"

namespace comeback {
namespace {

// Shows what has waited for the player. It becomes his when the popup closes.
class LoginRewardNotification final : public feedback::AbstractNotification<LoginRewardNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const LoginRewardNotificationData& data) override
    {
        const triggers::VisualizableActions rewards = triggers::Visualizable(data.Rewards);
        _frame->SetIcon("geschenke_blau");
        ShowRewards(*_rewards, rewards, triggers::ActionViewModel::Look::Plain);
        _onClose = [this, fly = triggers::FlyWhenClosed(*_bus.Service(), rewards)](auto& popup) {
            fly(popup);
            _manager->Fetch();
        };
    }

    engine::Handle<ui::SwipeListConfig> _rewards;
    core::EnsuredService<ILoginRewardManager> _manager;
};

const engine::Table LoginRewardNotification::kTable =
    engine::Describe<LoginRewardNotification, feedback::BaseNotification>(
        "LoginRewardNotification", {{"Rewards", &LoginRewardNotification::_rewards}});

}
}
