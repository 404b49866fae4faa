#pragma once

#include "feedback/popups/NotificationData.h"

namespace test {

// Stands for the popup whose button a test presses by hand.
struct OpenPopup final : feedback::INotification {
    const engine::Ref<feedback::INotificationData>& GetData() const override { return Data; }
    void Close() override { }

    engine::Ref<feedback::INotificationData> Data;
};

}
