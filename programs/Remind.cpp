#include "Remind.h"

#include "engine/desktop/Desktop.h"
#include "engine/desktop/LocalNotifications.h"
#include "model/core/EpochTime.h"

int Remind(const std::filesystem::path& dataFolder)
{
    // The bus drops a call for a service that is still starting when its sender has gone.
    constexpr double kLongestWait = 10; // seconds

    const auto desktop = engine::ConnectDesktop("Touchline", dataFolder);
    if (!desktop)
        return 1;
    engine::LocalNotifications notifications(dataFolder);
    for (const engine::LocalNotification& due : notifications.TakeDue(core::EpochTime::FromDelta(0).ToLong()))
        desktop->Show(due);
    desktop->AwaitAnswers(kLongestWait);
    return 0;
}
