#pragma once

#include "feedback/popups/NotificationData.h"
#include "model/economy/Price.h"
#include "model/products/VOProductTemplate.h"

#include <functional>
#include <optional>

namespace products {

// The data of the popups that ask how many, from 1 on: ConvertManyNotification, MillCraftableNotification and
// DiscardProductNotification.
struct AmountNotificationData final : feedback::BaseNotificationData {
    engine::Ref<VOProductTemplate> Product;
    int MaxAmount = 1;
    int StartAmount = 1;
    std::optional<economy::VOPrice> Gain; // What each one brings, for a popup that shows it.
    std::function<void(int amount)> OnConfirmed;
};

}
