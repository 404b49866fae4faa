#include "app/reminders/PushNotificationsManager.h"

#include "app/Launch.h"
#include "app/account/UserMessages.h"
#include "app/settings/SettingsManager.h"
#include "core/InitializableService.h"
#include "core/Logger.h"
#include "core/Updater.h"
#include "engine/base/Bytes.h"
#include "engine/base/Calendar.h"
#include "engine/base/Files.h"
#include "engine/desktop/Desktop.h"
#include "engine/desktop/LocalNotifications.h"
#include "engine/input/Input.h"
#include "model/app/Settings.h"

#include <fmt/format.h>

namespace app {
namespace {

constexpr uint32_t kTypes = 100; // So many fit into the last digits of an id.
constexpr const char* kColour = "#FFC213";
constexpr double kLongestFarewell = 2; // seconds that the end of the game waits for the desktop

int64_t Now() { return core::EpochTime::NOW().ToLong(); }

PushNotificationType TypeOf(const engine::LocalNotification& notification)
{
    return static_cast<PushNotificationType>(static_cast<uint32_t>(notification.Id) % kTypes);
}

class PushNotificationsManager final : public IPushNotificationsManager,
                                       public core::InitializableService,
                                       public core::IUpdatable {
public:
    explicit PushNotificationsManager(core::Service<core::IMessageBus> bus)
        : _bus(bus)
    {
        _facility.TakeDue(
            core::EpochTime::FromDelta(0).ToLong()); // The player is back, and sees for himself.
        if (_desktop)
            _desktop->StopTimer();
    }

    ~PushNotificationsManager() override
    {
        if (!_desktop || _facility.Waiting().empty())
            return;
        _desktop->StartTimer(_facility.DueTimes());
        _desktop->AwaitAnswers(kLongestFarewell);
    }

    void SendNotification(PushNotificationType type, const std::string& title, const std::string& message,
        core::DateTime time, const core::MongoId& uniqueId) override
    {
        core::Logger::Log("[Push] Trying to send notification : " + message, core::LogLevel::Log);
        const int64_t due = core::Clocks::ToUnixTime(time);
        if (due <= Now() || !IsWanted(type)) {
            CancelNotification(type, uniqueId);
            return;
        }
        DeliverWhatIsDue();
        const int32_t id = GetNotificationId(type, uniqueId);
        _facility.Schedule({id, due, title, message, kColour, true});
        core::Logger::Log(
            fmt::format("[Push] Scheduled notification ({}) for {} of kind Utc", id,
                engine::FormatDate(engine::ToUtc(time.UnixMilliseconds), "yyyy-MM-dd HH:mm:ss")),
            core::LogLevel::Log);
    }

    // A service may see that nothing is left to wait for before this one has had its turn in the frame.
    void CancelNotification(PushNotificationType type, const core::MongoId& uniqueId) override
    {
        DeliverWhatIsDue();
        const int32_t id = GetNotificationId(type, uniqueId);
        _facility.Cancel([id](const auto& waiting) { return waiting.Id == id; });
    }

    void CancelAllNotifications() override
    {
        _facility.Cancel([](const auto&) { return true; });
    }

    void SetUpdater(core::Service<core::IUpdater> updater) override { updater->AddUpdatable(*this); }
    bool OnFixedUpdate(float) override { return true; }

    bool TimedUpdate(float) override
    {
        DeliverWhatIsDue();
        if (_desktop)
            _desktop->Update();
        return true;
    }

private:
    void InitializeSelf() override
    {
        On<SettingsChangedMessage>([this](auto& message) {
            _wishes = message.Settings;
            _facility.Cancel([this](const auto& waiting) { return !IsWanted(TypeOf(waiting)); });
        });
        On<FormerClubGoneMessage>([this](auto&) { CancelAllNotifications(); });
        IsInitializedSelf = true;
    }

    bool IsWanted(PushNotificationType type) const
    {
        if (!_wishes)
            return true;
        switch (type) {
        case PushNotificationType::IncomeFull:
            return _wishes->NotificationIncomeFullEnabled;
        case PushNotificationType::StaminaFull:
            return _wishes->NotificationStaminaFullEnabled;
        case PushNotificationType::NewDailyTask:
            return _wishes->NotificationNewDailyTaskEnabled;
        case PushNotificationType::TaskExpired:
            return _wishes->NotificationTaskExpiredEnabled;
        default:
            return true;
        }
    }

    void DeliverWhatIsDue()
    {
        for (const engine::LocalNotification& due : _facility.TakeDue(Now())) {
            if (_desktop && !_hasFocus)
                _desktop->Show(due);
            else
                _bus->Publish(ReminderDueMessage{this, due.Title, due.Text});
        }
    }

    core::Service<core::IMessageBus> _bus;
    engine::LocalNotifications _facility{engine::DataFolder()};
    const std::shared_ptr<engine::IDesktop> _desktop = Launch::Current.Desktop;
    engine::Ref<const Settings> _wishes; // It is empty until the record has come.
    bool _hasFocus = true;
    const engine::Subscription _focus =
        engine::WindowNotices::Current().Focused.Subscribe([this](bool hasFocus) { _hasFocus = hasFocus; });
};

}

int32_t GetNotificationId(PushNotificationType type, const core::MongoId& uniqueId)
{
    const uint32_t hash = uniqueId ? engine::Crc32(uniqueId.Value()) : 0;
    return static_cast<int32_t>(static_cast<uint32_t>(type) + hash - hash % kTypes);
}

std::unique_ptr<IPushNotificationsManager> MakePushNotificationsManager(core::Service<core::IMessageBus> bus)
{
    return std::make_unique<PushNotificationsManager>(bus);
}

}
