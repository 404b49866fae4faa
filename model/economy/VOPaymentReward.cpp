#include "model/economy/VOPaymentReward.h"

#include "engine/base/Table.h"

namespace economy {

const engine::Table VOPaymentReward::kTable = engine::Describe<VOPaymentReward>("VOPaymentReward",
    {
        {"_id", &VOPaymentReward::Id},
        {"actions", &VOPaymentReward::Actions},
        {"special_actions", &VOPaymentReward::SpecialActions},
    });

const engine::Table PaymentRewardEntry::kTable = engine::Describe<PaymentRewardEntry>("PaymentRewardEntry",
    {{"payment_reward_id", &PaymentRewardEntry::PaymentRewardId},
        {"amount_factor", &PaymentRewardEntry::AmountFactor}});

}
