#pragma once

#include "core/InitializableService.h"
#include "core/Localization.h"
#include "feedback/popups/PopupMessages.h"
#include "friends/trade/TradeService.h"
#include "model/friends/VOFriend.h"

namespace friends {

template <class T>
class ITradeManager : public core::IService {
public:
    // These two are the lists of the last answers.
    virtual const std::vector<VOTradeSlot<T>>& TradeSlots() const = 0;
    virtual const std::vector<VOTradeOffer<T>>& Offers() const = 0;
    virtual void RefreshTradeSlots() = 0;
    virtual void RefreshOffers() = 0;
    virtual void Trade(const T& offer, const T& request, const economy::VOPrice& insertPrice,
        const std::string& slotType, bool randomTrade, const FriendRef& partner) = 0;
    virtual void AcceptOffer(
        const VOTradeOffer<T>& offer, const economy::VOPrice& insertPrice, const std::string& slotType) = 0;
    // These two ask the player first.
    virtual void DeclineOffer(const VOTradeOffer<T>& offer) = 0;
    virtual void CancelOffer(int offerId) = 0;
    virtual void GetInsertPrice() = 0;
};

// What all trading has in common. A derived manager knows the item: it makes and accepts offers, and sets
// IsInitializedSelf after it has called this InitializeSelf.
template <class T>
class BaseTradeManager : public ITradeManager<T>, public core::InitializableService {
public:
    BaseTradeManager(core::Service<TradeService> service, core::Service<core::IMessageBus> bus)
        : _service(service)
        , _bus(bus)
    {
    }

    const std::vector<VOTradeSlot<T>>& TradeSlots() const override { return _tradeSlots; }
    const std::vector<VOTradeOffer<T>>& Offers() const override { return _offers; }
    void RefreshTradeSlots() override { _service->getTradeSlots.Send(); }
    void RefreshOffers() override { _service->getOffers.Send(); }
    void GetInsertPrice() override { _service->getInsertPrice.Send(); }

    void Trade(
        const T&, const T&, const economy::VOPrice&, const std::string&, bool, const FriendRef&) override
    {
    }
    void AcceptOffer(const VOTradeOffer<T>&, const economy::VOPrice&, const std::string&) override { }

    void DeclineOffer(const VOTradeOffer<T>& offer) override
    {
        Confirm("trade_decline_offer_confirm_headline", "trade_decline_offer_confirm",
            [service = _service, id = offer.Id](auto&) { service->declineOffer.Send(id); });
    }

    void CancelOffer(int offerId) override
    {
        Confirm("trade_cancel_offer_confirm_headline", "trade_cancel_offer_confirm_text",
            [service = _service, offerId](auto&) { service->cancelOffer.Send(offerId); });
    }

protected:
    virtual std::string
    GetTradeNotificationType() const = 0; // Returns the class of the popup that shows a trade.
    // These two complete what has been read from the element.
    virtual void AppendTradeSlotInfos(const engine::JsonValue& element, VOTradeSlot<T>& slot) = 0;
    virtual void AppendTradeOfferInfos(const engine::JsonValue& element, VOTradeOffer<T>& offer) = 0;
    virtual void RestoreTradeOffer(
        const engine::JsonValue& response) = 0; // Gives a cancelled offer's item back.

    void InitializeSelf() override
    {
        OnAnswer(_service->getTradeSlots, &BaseTradeManager::ReadSlots);
        OnAnswer(_service->getOffers, &BaseTradeManager::ReadOffers);
        OnAnswer(_service->cancelOffer, &BaseTradeManager::ReadCancellation);
        AddSubscribtionForCleanup(_service->declineOffer.OnComplete.Subscribe(
            [this](auto&) { _bus->Publish(TradeOfferDeclinedMessage{this}); }));
        AddSubscribtionForCleanup(
            _service->getInsertPrice.OnComplete.Subscribe([this](const GetInserPriceResponse& answer) {
                _bus->Publish(InsertPriceReceivedMessage{this, answer.Identifier, answer.Price});
            }));
    }

    core::Service<TradeService> _service;
    core::Service<core::IMessageBus> _bus;

private:
    // Two questions about different offers read the same, and neither may be dropped for the other.
    struct Question : feedback::StandardNotificationData {
        bool Equals(const BaseNotificationData&) const override { return false; }
    };

    void Confirm(const char* titleKey, const char* textKey, feedback::NotificationDelegate onYes)
    {
        const auto data = engine::MakeRef<Question>();
        data->Title = core::Loca::Get(titleKey);
        data->Content = core::Loca::Get(textKey);
        data->Icon = "icon_error";
        const feedback::NotificationButtons buttons{{core::Loca::Get("alert_button_yes"), std::move(onYes)},
            {core::Loca::Get("alert_button_no"), {}, feedback::NotificationButtonType::Primary}};
        _bus->Publish(feedback::ShowPopupMessage(this, {"StandardNotification", buttons, data}));
    }

    void OnAnswer(
        net::ZeJsonCall<engine::JsonText>& call, void (BaseTradeManager::*read)(const engine::JsonValue&))
    {
        AddSubscribtionForCleanup(call.OnComplete.Subscribe([this, read](const engine::JsonText& answer) {
            const engine::JsonDocument document(answer.Text.empty() ? "null" : answer.Text);
            (this->*read)(document.Root());
        }));
    }

    static VOTradeOffer<T> OfferOf(const engine::JsonValue& element)
    {
        VOTradeOffer<T> offer;
        engine::ReadJson(element, static_cast<TradeOfferFields&>(offer));
        if (const engine::JsonValue given = MemberOf(element, "Offer"))
            engine::ReadJson(given, offer.Offer);
        if (const engine::JsonValue asked = MemberOf(element, "Request"))
            engine::ReadJson(asked, offer.Request);
        return offer;
    }

    void ReadSlots(const engine::JsonValue& answer)
    {
        _tradeSlots.clear();
        answer.ForEachItem([this](engine::JsonValue element) {
            VOTradeSlot<T> slot;
            engine::ReadJson(element, static_cast<TradeSlotFields&>(slot));
            if (const engine::JsonValue offer = MemberOf(element, "Offer"))
                slot.Offer = OfferOf(offer);
            AppendTradeSlotInfos(element, slot);
            if (slot.Offer)
                slot.Offer->Id = static_cast<int>(element["trade_offer_id"].AsInteger());
            _tradeSlots.push_back(std::move(slot));
        });
        _bus->Publish(TradeSlotsChangedMessage{this});
    }

    void ReadOffers(const engine::JsonValue& answer)
    {
        _offers.clear();
        answer.ForEachItem([this](engine::JsonValue element) {
            VOTradeOffer<T> offer = OfferOf(element);
            AppendTradeOfferInfos(element, offer);
            _offers.push_back(std::move(offer));
        });
        _bus->Publish(TradeOffersChangedMessage{this});
    }

    void ReadCancellation(const engine::JsonValue& answer)
    {
        if (!answer["success"].AsBool())
            return;
        RestoreTradeOffer(answer);
        _bus->Publish(TradeOfferCanceledMessage{this});
    }

    std::vector<VOTradeSlot<T>> _tradeSlots;
    std::vector<VOTradeOffer<T>> _offers;
};

}
