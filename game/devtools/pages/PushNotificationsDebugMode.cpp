#include "app/reminders/PushNotificationsManager.h"
#include "devtools/pages/RunningGame.h"
#include "devtools/view/ListDebugModes.h"
#include "model/core/EpochTime.h"

namespace devtools {
namespace {

// Schedules a reminder for trying out. Nothing fills its list.
class PushNotificationsDebugMode final : public AbstractListDebugMode<std::string> {
public:
    PushNotificationsDebugMode()
        : AbstractListDebugMode("Push Notifications", "Test PushNotifications and see the active ones")
    {
    }

private:
    bool Filter(const std::string& item) const override { return item.find(_filter) != std::string::npos; }

    void PrintStaticContent() override
    {
        overlay::Label("Test Notification", LABEL_STYLE);
        LabelledField("Seconds to trigger:", _seconds, LABEL_STYLE, 100);
        const std::optional<int> seconds = WholeNumberOf(_seconds);
        const overlay::Pale pale(!RunningClub() || !_manager.Ensured() || !seconds);
        if (overlay::Button("Fire")) {
            _manager->SendNotification(app::PushNotificationType::DebugTest, "Test notification",
                "Test test do I trigger",
                core::EpochTime(core::EpochTime::NOW().ToLong() + *seconds).DateTime());
        }
    }

    core::EnsuredService<app::IPushNotificationsManager> _manager;
    std::string _seconds = "10";
};

const RegisteredPage<PushNotificationsDebugMode> kPage(PagePlace::PushNotifications);

}
}
