#include "app/account/UserLevelProvider.h"
#include "core/Localization.h"
#include "core/StringUtils.h"
#include "feedback/Icons.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/popups/BaseNotification.h"
#include "triggers/RewardList.h"

namespace triggers {
namespace {

// Celebrates a new level of the club. Its rewards are the club's already; they fly when it closes.
class LevelUpNotification final : public feedback::AbstractNotification<app::LevelUpNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const app::LevelUpNotificationData& data) override
    {
        const VisualizableActions rewards = Visualizable(data.NewLevel->Actions);
        _number->SetText(data.Title);
        _frame->SetIcon(feedback::Icons::XP);
        _frame->SetTitle(core::Loca::Get("popup_level_title"));
        _frame->SetText(core::Loca::Get(
            "popup_level_text", {{"xp", core::StringUtils::FormatNumber(data.NewLevel->NeededXp)}}));
        ShowRewards(*_rewards, rewards, ActionViewModel::Look::Sparkling);
        _onClose = FlyWhenClosed(*_bus.Service(), rewards);
    }

    void LateInit() override
    {
        BaseNotification::LateInit();
        _confetti = feedback::EffectsHelper::PlayParticles(
            *_bus.Service(), "LevelUp3DEffect", _number->GetObject().Transform().Position());
    }

    // The next popup may be no reason to celebrate.
    void DeInit() override
    {
        if (_confetti)
            _confetti->Remove();
        BaseNotification::DeInit();
    }

    engine::Ref<feedback::ParticleVisualEffect> _confetti;
    engine::Handle<engine::Label> _number;
    engine::Handle<ui::SwipeListConfig> _rewards;
};

const engine::Table LevelUpNotification::kTable =
    engine::Describe<LevelUpNotification, feedback::BaseNotification>("LevelUpNotification",
        {{"Number", &LevelUpNotification::_number}, {"Rewards", &LevelUpNotification::_rewards}});

}
}
