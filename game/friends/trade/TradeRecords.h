#pragma once

#include "comeback/news/BackendNotification.h"
#include "core/MessageBus.h"
#include "engine/base/Json.h"
#include "model/core/EpochTime.h"
#include "model/economy/Price.h"

#include <optional>
#include <string>

// The records, messages and popup data of trading in items of a kind T.
namespace friends {

struct TradeStates {
    static constexpr const char* STATE_NEW = "new";
    static constexpr const char* STATE_ACCEPTED = "accepted";
    static constexpr const char* STATE_CANCELED = "canceled";
};

// The base of an item that can be traded.
struct ITradable {
    int Id = 0;
};

// What an offer has whatever is traded.
struct TradeOfferFields {
    int Id = 0;
    core::EpochTime ExpirationDeltaTime;
    std::string State; // one of TradeStates
    int UserId = 0;
    bool IsPersonalOffer = false;
    std::string Username;

    static const engine::Table kTable;
};

template <class T>
struct VOTradeOffer : TradeOfferFields {
    T Offer{}, Request{};
};

// What a slot has whatever is traded.
struct TradeSlotFields {
    int BuyOptionId = 0;
    std::string Identifier;
    std::string Type;
    int price_id = 0;
    int64_t price = 0;
    economy::Currency currency{};
    int min_level = 0;

    // Computed at the first call; later changes of the fields do not count.
    const economy::VOPrice& Price() const;

    static const engine::Table kTable;

private:
    mutable std::optional<economy::VOPrice> _price;
};

// A place for one of the player's offers.
template <class T>
struct VOTradeSlot : TradeSlotFields {
    std::optional<VOTradeOffer<T>> Offer;
};

struct GetInserPriceResponse {
    economy::VOPrice Price;
    std::string Identifier;

    static const engine::Table kTable;
};

// Returns the member of that name in whatever letter case, as the fields of a table are matched.
engine::JsonValue MemberOf(const engine::JsonValue& object, std::string_view name);

struct TradeSlotsChangedMessage : core::MessageBase { };
struct TradeOffersChangedMessage : core::MessageBase { };
struct TradeOfferCanceledMessage : core::MessageBase { };
struct TradeOfferDeclinedMessage : core::MessageBase { };
struct InsertPriceReceivedMessage : core::MessageBase {
    std::string Identifier;
    economy::VOPrice Price;
};
// These two are for a derived manager to publish.
struct TradeOfferAcceptedMessage : core::MessageBase { };
struct TradeOfferInserted : core::MessageBase { };

// The two sides of a trade, as a popup shows them.
template <class T>
struct TradeSides {
    T Offer{}, Request{};
    std::string LeftSubTitle, RightSubTitle;
};

template <class T>
struct TradeNotificationData : feedback::BaseNotificationData, TradeSides<T> {
};

template <class T>
struct TradeBackendNotificationData : comeback::BackendNotificationData, TradeSides<T> {
};

}
