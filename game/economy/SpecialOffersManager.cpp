#include "economy/SpecialOffersManager.h"

#include "core/InitializableService.h"
#include "core/Localization.h"
#include "economy/PaymentManager.h"
#include "feedback/Icons.h"
#include "feedback/effects/VisualEffects.h"
#include "feedback/popups/PopupMessages.h"
#include "triggers/ActionDisplay.h"

#include <algorithm>
#include <optional>

namespace economy {
namespace {

using core::Loca;

class SpecialOffersManager final : public ISpecialOffersManager, public core::InitializableService {
public:
    SpecialOffersManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes,
        core::Service<IPaymentManager> payments)
        : _bus(bus)
        , _changes(changes)
        , _payments(payments)
    {
    }

    SpecialOffers GetFeaturedOffers() const override
    {
        const auto isCommon = [](const auto& offer) {
            return offer->OfferType == PaymentItemCategory::common;
        };
        const model::Club& club = _changes->Club();
        SpecialOffers offers = club.User ? club.User->SpecialOffers : SpecialOffers();
        if (!std::ranges::all_of(offers, isCommon))
            std::erase_if(offers, isCommon);
        return offers;
    }

    engine::Ref<VOSpecialOfferTemplate> GetTemplate(const core::MongoId& id) const override
    {
        return core::FindById(_changes->Club().Templates->SpecialOffers, id);
    }

    void Show() override
    {
        ExpireOffers();
        const auto data = engine::MakeRef<SpecialOffersNotificationData>();
        data->Offers = GetFeaturedOffers();
        if (data->Offers.empty())
            return;
        MarkOffersAsSeenCommand seen;
        for (const engine::Ref<VOSpecialOffer>& offer : _changes->Club().User->SpecialOffers)
            seen.Offers.push_back(offer->Id);
        _bus->Publish(feedback::ShowPopupMessage(this, {"SpecialOffersNotification", {}, data}));
        _changes->Make(seen);
    }

    void BuySpecialOffer(const VOSpecialOffer& offer) override
    {
        const std::string name = Loca::Get("offer_" + offer.Id.Value() + "_title");
        const Confirmation question{Loca::Get("popup_buy_special_offer_title"),
            Loca::Get("popup_buy_special_offer_content", {{"offerName", name}}), feedback::Icons::BUY};
        _payments->ShowConfirmationPopup(
            BuySpecialOfferRequest{.Id = offer.Id}, question, [this](auto& bought) {
                for (const auto& reward : triggers::Visualizable(GetTemplate(bought.Id)->Actions))
                    triggers::PlayExecuteEffect(*_bus, *reward, feedback::kScreenMiddle);
            });
    }

    void ExpireOffers() override
    {
        const model::Club& club = _changes->Club();
        SpecialOfferExpiredCommand expired;
        for (const engine::Ref<VOSpecialOffer>& offer : club.User->SpecialOffers) {
            if (IsOver(club, *offer, club.Now))
                expired.Offers.push_back(offer->Id);
        }
        if (!expired.Offers.empty())
            _changes->Make(expired, net::IChanges::Send::WithTheOthers,
                [this](auto& result) { AdoptNewOffers(*_changes, result); });
    }

private:
    void InitializeSelf() override
    {
        On<core::AllInitializedMessage>([this](auto&) { Show(); });
        On<SpecialOffersChangedMessage>([this](auto& message) {
            if (message.Change == OfferChange::Added)
                Show();
        });
        IsInitializedSelf = true;
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::Service<IPaymentManager> _payments;
};

}

std::unique_ptr<ISpecialOffersManager> MakeSpecialOffersManager(core::Service<core::IMessageBus> bus,
    core::Service<net::IChanges> changes, core::Service<IPaymentManager> payments)
{
    return std::make_unique<SpecialOffersManager>(bus, changes, payments);
}

void AdoptNewOffers(net::IChanges& changes, const net::ExecutionBatchResult& result)
{
    if (!result.data.Text.starts_with('{'))
        return;
    const auto offers =
        engine::FromJson<net::TransferData>(result.data.Text).Get<std::optional<SpecialOffers>>("new_offers");
    if (offers)
        changes.Adopt([&](model::Club& club) { ReplaceSpecialOffers(club, *offers); });
}

}
