#include "model/economy/VOSpecialOffer.h"

#include "engine/base/Table.h"

namespace economy {

const engine::Table VOSpecialOffer::kTable = engine::Describe<VOSpecialOffer>("VOSpecialOffer",
    {
        {"_id", &VOSpecialOffer::Id},
        {"offer_expiration_time", &VOSpecialOffer::OfferExpirationTime},
        {"offer_type", &VOSpecialOffer::OfferType},
        {"is_new", &VOSpecialOffer::IsNew},
        {"buy_count", &VOSpecialOffer::BuyCount},
        {"Expiring", &VOSpecialOffer::Expiring},
    });

}
