#include "engine/base/Table.h"
#include "friends/trade/BaseTradeManager.h"
#include "support/Network.h"

#include <gtest/gtest.h>

namespace friends {
namespace {

struct Sticker : ITradable {
    std::string Motif;

    static const engine::Table kTable;
};

const engine::Table Sticker::kTable = engine::Describe<Sticker>("TestSticker", {{"motif", &Sticker::Motif}});

class StickerTrade final : public BaseTradeManager<Sticker> {
public:
    using BaseTradeManager::BaseTradeManager;

    std::string Restored;

private:
    void InitializeSelf() override
    {
        BaseTradeManager::InitializeSelf();
        IsInitializedSelf = true;
    }
    std::string GetTradeNotificationType() const override { return "StandardNotification"; }
    void AppendTradeSlotInfos(const engine::JsonValue& element, VOTradeSlot<Sticker>& slot) override
    {
        slot.Type = element["album"].AsText();
    }
    void AppendTradeOfferInfos(const engine::JsonValue& element, VOTradeOffer<Sticker>& offer) override
    {
        offer.Offer.Id = static_cast<int>(element["number"].AsInteger());
    }
    void RestoreTradeOffer(const engine::JsonValue& response) override
    {
        Restored += response["motif"].AsText();
    }
};

struct NoPopup final : feedback::INotification {
    const engine::Ref<feedback::INotificationData>& GetData() const override { return Data; }
    void Close() override { }

    engine::Ref<feedback::INotificationData> Data;
};

struct Trading : testing::Test {
    Trading() { trade.Initialize(); }

    // Answers the newest request, which must be the expected one.
    void Answer(const std::string& expected, const std::string& result)
    {
        network.Frames(2);
        EXPECT_TRUE(
            network.Transport->Newest().bytes.starts_with(R"({"source":"trade","method":)" + expected))
            << network.Transport->Newest().bytes;
        network.Transport->Reply(R"({"result":)" + result + "}");
        network.Frames(2);
    }

    template <class M>
    void Hear(const char* word)
    {
        tokens.push_back(network.Bus->Subscribe<M>([this, word](auto&) { heard += word; }));
    }

    test::Network network;
    TradeService service{network.Services.GetService<net::IRemoteServices>()};
    StickerTrade trade{service, network.Bus};
    std::string heard;
    std::vector<engine::Subscription> tokens;
};

TEST_F(Trading, SlotsOffersAndThePriceAreRead)
{
    Hear<TradeSlotsChangedMessage>("slots ");
    Hear<TradeOffersChangedMessage>("offers ");
    trade.RefreshTradeSlots();
    Answer(R"("getTradeSlots","params":[])", R"([{"price": 5, "currency": "Premium", "trade_offer_id": 3},
        {"album": "cup", "trade_offer_id": 7, "offer": {"id": 1, "state": "new", "request": {"motif": "ball"}}}])");
    ASSERT_EQ(trade.TradeSlots().size(), 2u);
    EXPECT_FALSE(trade.TradeSlots()[0].Offer);
    EXPECT_EQ(trade.TradeSlots()[0].Price(), (economy::VOPrice{economy::Currency::Premium, 5}));
    const VOTradeSlot<Sticker>& taken = trade.TradeSlots()[1];
    EXPECT_EQ(taken.Type, "cup");
    EXPECT_EQ(taken.Offer.value().Id, 7);
    EXPECT_EQ(taken.Offer->State, TradeStates::STATE_NEW);
    EXPECT_EQ(taken.Offer->Request.Motif, "ball");

    trade.RefreshOffers();
    Answer(R"("getOffers")", R"([{"Id": 4, "number": 12, "Offer": {"motif": "boot"}}])");
    EXPECT_EQ(trade.Offers().at(0).Offer.Id, 12);
    EXPECT_EQ(trade.Offers().at(0).Offer.Motif, "boot");
    trade.RefreshOffers();
    Answer(R"("getOffers")", "[]");
    EXPECT_TRUE(trade.Offers().empty());

    tokens.push_back(network.Bus->Subscribe<InsertPriceReceivedMessage>(
        [this](auto& message) { heard += message.Identifier + std::to_string(message.Price.Amount); }));
    trade.GetInsertPrice();
    Answer(R"("getInsertPrice")", R"({"identifier": "fee", "price": {"price": 9, "currency": "Default"}})");
    EXPECT_EQ(heard, "slots offers offers fee9");
}

TEST_F(Trading, EachConfirmationActsOnItsOwnOffer)
{
    Hear<TradeOfferCanceledMessage>("cancelled ");
    Hear<TradeOfferDeclinedMessage>("declined ");
    std::vector<feedback::NotificationConfig> questions;
    tokens.push_back(network.Bus->Subscribe<feedback::ShowPopupMessage>(
        [&](auto& message) { questions.push_back(message.Config); }));
    VOTradeOffer<Sticker> offer;
    offer.Id = 3;
    trade.CancelOffer(1);
    trade.CancelOffer(2);
    trade.DeclineOffer(offer);
    network.Frames(2);
    EXPECT_TRUE(network.Transport->Requests.empty());
    EXPECT_FALSE(questions.at(0).Data->Equals(*questions.at(1).Data));

    NoPopup popup;
    questions.at(0).Buttons.at(0).OnClick(popup);
    Answer(R"("cancelOffer","params":[1])", R"({"success": false, "motif": "ball"})");
    questions.at(1).Buttons.at(0).OnClick(popup);
    Answer(R"("cancelOffer","params":[2])", R"({"success": true, "motif": "boot"})");
    questions.at(2).Buttons.at(0).OnClick(popup);
    Answer(R"("declineOffer","params":[3])", "null");
    EXPECT_EQ(trade.Restored, "boot");
    EXPECT_EQ(heard, "cancelled declined ");
}

}
}
