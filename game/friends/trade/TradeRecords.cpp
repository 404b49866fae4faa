#include "friends/trade/TradeRecords.h"

#include "engine/base/Table.h"
#include "engine/base/Text.h"

namespace friends {

const engine::Table TradeOfferFields::kTable = engine::Describe<TradeOfferFields>("VOTradeOffer",
    {
        {"Id", &TradeOfferFields::Id},
        {"ExpirationDeltaTime", &TradeOfferFields::ExpirationDeltaTime},
        {"State", &TradeOfferFields::State},
        {"UserId", &TradeOfferFields::UserId},
        {"IsPersonalOffer", &TradeOfferFields::IsPersonalOffer},
        {"Username", &TradeOfferFields::Username},
    });

const engine::Table TradeSlotFields::kTable = engine::Describe<TradeSlotFields>("VOTradeSlot",
    {
        {"BuyOptionId", &TradeSlotFields::BuyOptionId},
        {"Identifier", &TradeSlotFields::Identifier},
        {"Type", &TradeSlotFields::Type},
        {"price_id", &TradeSlotFields::price_id},
        {"price", &TradeSlotFields::price},
        {"currency", &TradeSlotFields::currency},
        {"min_level", &TradeSlotFields::min_level},
    });

const economy::VOPrice& TradeSlotFields::Price() const
{
    if (!_price)
        _price = economy::VOPrice{currency, price};
    return *_price;
}

const engine::Table GetInserPriceResponse::kTable =
    engine::Describe<GetInserPriceResponse>("GetInserPriceResponse",
        {{"Price", &GetInserPriceResponse::Price}, {"Identifier", &GetInserPriceResponse::Identifier}});

engine::JsonValue MemberOf(const engine::JsonValue& object, std::string_view name)
{
    engine::JsonValue found = object[name];
    object.ForEachMember([&](std::string_view key, engine::JsonValue value) {
        if (!found && engine::EqualsIgnoringCase(key, name))
            found = value;
    });
    return found;
}

}
