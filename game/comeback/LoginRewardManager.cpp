#include "comeback/LoginRewardManager.h"

#include "app/account/UserManager.h"
#include "app/account/UserMessages.h"
#include "app/reminders/PushNotificationsManager.h"
#include "core/InitializableService.h"
#include "core/Localization.h"
#include "feedback/popups/PopupMessages.h"
#include "model/comeback/LoginReward.h"
#include "model/park/ParkChanges.h"
#include "net/Changes.h"

#include <fmt/format.h>

namespace comeback {
namespace {

using core::Loca;

constexpr int64_t kDay = 86400; // seconds

class LoginRewardManager final : public ILoginRewardManager, public core::InitializableService {
public:
    LoginRewardManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes,
        core::Service<app::IPushNotificationsManager> notifications)
        : _bus(bus)
        , _changes(changes)
        , _notifications(notifications)
    {
    }

    engine::Ref<const ILoginRewardData> LoginRewardData() const override
    {
        return _changes->Club().User->LoginReward;
    }

    void UpdateNotificationsAndNotifyServer() override
    {
        _changes->Make(UpdateLoginRewardCommand(), net::IChanges::Send::WithTheOthers, {}, net::LogRefusal,
            net::IChanges::Kind::Hint);
        ScheduleNotifications();
    }

    void Fetch() override
    {
        if (IsLoginRewardWaiting(_changes->Club()))
            _changes->Make(FetchLoginRewardCommand());
    }

private:
    void InitializeSelf() override
    {
        On<app::UserDataReceivedMessage>([this](auto&) {
            if (IsLoginRewardWaiting(_changes->Club()))
                ShowPopup();
            ScheduleNotifications();
        });
        On<app::TutorialFinishedMessage>([this](auto&) { ScheduleNotifications(); });
        On<park::ParkBackendSimulationMessage>([this](auto& message) {
            if (message.Simulation.DayChanged)
                ScheduleNotifications();
        });
        IsInitializedSelf = true;
    }

    void ShowPopup()
    {
        const auto data = engine::MakeRef<LoginRewardNotificationData>();
        data->Title = Loca::Get("popup_login_reward_title");
        data->Content = Loca::Get("popup_login_reward_text");
        data->Rewards = WaitingLoginRewards(_changes->Club());
        _bus->Publish(feedback::ShowPopupMessage(this, {"LoginRewardNotification", {}, data}));
    }

    void ScheduleNotifications()
    {
        const model::Club& club = _changes->Club();
        if (!club.User->TutorialFinished)
            return;
        for (const auto& reward : club.Templates->LoginRewards->Templates) {
            const core::EpochTime due(club.Now.ToLong() + reward->DaysNotPlayed * kDay);
            _notifications->SendNotification(app::PushNotificationType::LoginReward,
                Loca::Get("push_notification_login_reward_title"),
                Loca::Get(fmt::format("push_notification_login_reward_{}_text", reward->Id)), due.DateTime(),
                core::MongoId(int64_t{100} * reward->DaysNotPlayed));
        }
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::Service<app::IPushNotificationsManager> _notifications;
};

}

std::unique_ptr<ILoginRewardManager> MakeLoginRewardManager(core::Service<core::IMessageBus> bus,
    core::Service<net::IChanges> changes, core::Service<app::IPushNotificationsManager> notifications)
{
    return std::make_unique<LoginRewardManager>(bus, changes, notifications);
}

}
