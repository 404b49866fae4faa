#include "app/settings/NotificationFilterToggle.h"

#include "app/settings/SettingsManager.h"
#include "engine/canvas/Toggle.h"
#include "engine/scene/Object.h"

namespace app {

const engine::Table NotificationFilterToggle::kTable =
    engine::Describe<NotificationFilterToggle, engine::Component>(
        "NotificationFilterToggle", {{"Filter", &NotificationFilterToggle::Filter}});

bool NotificationFilterToggle::IsActive() const { return !GetObject().Get<engine::Toggle>()->IsOn(); }

void NotificationFilterToggle::Created()
{
    const core::EnsuredService<ISettingsManager> manager;
    const NotificationFilter level = manager.Ensured() && manager->Settings()
        ? manager->Settings()->PopupNotificationFilterLevel
        : NotificationFilter::None;
    GetObject().Get<engine::Toggle>()->SetOnSilently(
        (static_cast<int>(level) & static_cast<int>(Filter)) == 0);
}

}
