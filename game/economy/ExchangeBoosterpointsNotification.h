#pragma once

#include "feedback/popups/NotificationData.h"

namespace economy {

// The data of ExchangeBoosterpointsNotification, which offers missing booster points for gems.
struct ExchangeBoosterpointsNotificationData : feedback::BaseNotificationData {
    ui::WindowMode WindowMode() const override
    {
        return ui::WindowMode::ShowOverlay | ui::WindowMode::ShowBalance;
    }

    int RemainingBoosterPoints = 0;
};

}
