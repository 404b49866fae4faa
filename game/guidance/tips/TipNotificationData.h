/*
 * Carries a tip to its popup. Two of these are equal when their tips share an id; other data is
 * unequal.
 */
#pragma once

#include "feedback/popups/NotificationData.h"
#include "model/guidance/VOTip.h"

namespace guidance {

struct TipNotificationData : feedback::BaseNotificationData {
    engine::Ref<VOTip> Tip;

    bool Equals(const BaseNotificationData& other) const override
    {
        const auto* const another = dynamic_cast<const TipNotificationData*>(&other);
        return another && another->Tip->Id == Tip->Id;
    }
};

}
