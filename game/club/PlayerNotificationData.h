#pragma once

#include "feedback/popups/NotificationData.h"
#include "model/club/VOPlayer.h"

namespace club {

// What a popup about one footballer shows. Popups about different footballers are never taken for
// repetitions.
struct PlayerNotificationData : feedback::StandardNotificationData {
    bool Equals(const feedback::BaseNotificationData& other) const override
    {
        return StandardNotificationData::Equals(other)
            && Player == static_cast<const PlayerNotificationData&>(other).Player;
    }

    engine::Ref<VOPlayer> Player;
};

struct PlayerLevelUpNotificationData : PlayerNotificationData { };
struct PlayerRetiredNotificationData : PlayerNotificationData { };

// A footballer's points follow his celebration, before the next one is celebrated.
struct AddSkillPointsNotificationData : PlayerNotificationData {
    feedback::PopupPriority Priority() const override { return feedback::PopupPriority::PRIORITY_HIGH; }
};

}
