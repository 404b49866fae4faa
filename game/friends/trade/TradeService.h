#pragma once

#include "friends/trade/TradeRecords.h"
#include "net/ZeJsonCall.h"

namespace friends {

// Our server has no such service, because the game has nothing to trade.
struct TradeService : net::BaseService {
    explicit TradeService(core::Service<net::IRemoteServices> remoting)
        : BaseService(remoting, "trade")
    {
    }

    net::ZeJsonCall<engine::JsonText> getTradeSlots{*this, "getTradeSlots"};
    net::ZeJsonCall<engine::JsonText> getOffers{*this, "getOffers"};
    net::ZeJsonCall<GetInserPriceResponse> getInsertPrice{*this, "getInsertPrice"};
    net::ZeJsonCall<engine::JsonText> cancelOffer{*this, "cancelOffer"}; // with the offer's id
    net::ZeJsonCall<engine::JsonText> declineOffer{*this, "declineOffer"}; // with the offer's id
};

}
