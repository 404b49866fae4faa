#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Values.h"

#include <string>

namespace app {

NAMED_ENUM(NotificationFilter, None, NewVisitor)
NAMED_ENUM(AutoZoomStrength, Disabled, Low, Medium, Full)

// What the player has set, kept by the server.
struct Settings {
    std::string AvatarId;
    bool SoundEnabled = false;
    bool MusicEnabled = false;
    float SoundVolume = 0;
    float MusicVolume = 0;
    bool AnimationsDisabled = false;
    bool AllowFriendRequests = false;
    NotificationFilter PopupNotificationFilterLevel{};
    bool UsernameValidated = false; // the player has chosen his name
    bool NotificationIncomeFullEnabled = false;
    bool NotificationStaminaFullEnabled = false;
    bool NotificationNewDailyTaskEnabled = false;
    bool NotificationTaskExpiredEnabled = false;
    bool LowMemoryActive = false;
    AutoZoomStrength PlacementZoomStrength{};

    static const engine::Table kTable;
};

}
