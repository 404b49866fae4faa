#include "model/economy/OfferChanges.h"

#include "model/Change.h"

#include <algorithm>

namespace economy {
namespace {

engine::Ref<VOSpecialOfferTemplate> TemplateOf(const model::Club& club, const core::MongoId& id)
{
    return core::FindById(club.Templates->SpecialOffers, id);
}

bool IsSoldOut(const VOSpecialOffer& offer, const VOSpecialOfferTemplate& kind)
{
    return kind.MaxBuyCount >= 1 && offer.BuyCount >= kind.MaxBuyCount;
}

void Remove(model::Club& club, const engine::Ref<VOSpecialOffer>& offer)
{
    if (std::erase(club.User->SpecialOffers, offer) > 0)
        club.Tell(SpecialOffersChangedMessage{&club});
}

}

const engine::Table VOSpecialOfferTemplate::kTable =
    engine::Describe<VOSpecialOfferTemplate>("VOSpecialOfferTemplate",
        {
            {"_id", &VOSpecialOfferTemplate::Id},
            {"duration", &VOSpecialOfferTemplate::Duration},
            {"type", &VOSpecialOfferTemplate::PackageType},
            {"rewards", &VOSpecialOfferTemplate::Actions},
            {"price", &VOSpecialOfferTemplate::BasePrice},
            {"max_buy_count", &VOSpecialOfferTemplate::MaxBuyCount},
            {"order", &VOSpecialOfferTemplate::Order},
            {"featured", &VOSpecialOfferTemplate::FeatureType},
        });

void AddSpecialOffer(model::Club& club, const core::MongoId& id)
{
    const auto kind = TemplateOf(club, id);
    if (!kind)
        return;
    club.User->SpecialOffers.push_back(engine::MakeRef<VOSpecialOffer>(VOSpecialOffer{.Id = id,
        .OfferExpirationTime = core::EpochTime(club.Now.ToLong() + kind->Duration),
        .OfferType = kind->PackageType}));
    club.Tell(SpecialOffersChangedMessage{&club, OfferChange::Added});
}

void RemoveSpecialOffer(model::Club& club, const core::MongoId& id)
{
    Remove(club, core::FindById(club.User->SpecialOffers, id));
}

void RemoveOffersOfType(model::Club& club, PaymentItemCategory offerType)
{
    std::erase_if(club.User->SpecialOffers, [=](const auto& offer) { return offer->OfferType == offerType; });
    club.Tell(SpecialOffersChangedMessage{&club});
}

void ReplaceSpecialOffers(model::Club& club, const SpecialOffers& offers)
{
    club.User->SpecialOffers = offers;
    club.Tell(SpecialOffersChangedMessage{&club, offers.empty() ? OfferChange::Other : OfferChange::Added});
}

bool IsOver(const model::Club& club, const VOSpecialOffer& offer, const core::EpochTime& now)
{
    const auto kind = TemplateOf(club, offer.Id);
    return !kind || kind->PackageType == PaymentItemCategory::deprecated || !offer.OfferExpirationTime
        || offer.OfferExpirationTime <= now;
}

engine::Ref<VOSpecialOffer> FindBuyableOffer(const model::Club& club, const core::MongoId& id)
{
    for (const engine::Ref<VOSpecialOffer>& offer : club.User->SpecialOffers) {
        if (offer->Id == id && !IsOver(club, *offer, club.Now) && !IsSoldOut(*offer, *TemplateOf(club, id)))
            return offer;
    }
    return {};
}

const engine::Table BuySpecialOfferRequest::kTable =
    model::DescribeChange<BuySpecialOfferRequest, Paid>("buySpecialOffer",
        {{"id", &BuySpecialOfferRequest::Id}, {"action_params", &BuySpecialOfferRequest::ActionParams}});

PaymentFailure BuySpecialOfferRequest::Check(const model::Club& club) const
{
    return FindBuyableOffer(club, Id) ? PaymentFailure::None : PaymentFailure::Invalid;
}

Price BuySpecialOfferRequest::Price(const model::Club& club) const { return TemplateOf(club, Id)->BasePrice; }

void BuySpecialOfferRequest::Apply(model::Club& club)
{
    const engine::Ref<VOSpecialOffer> offer = FindBuyableOffer(club, Id);
    const auto kind = TemplateOf(club, Id);
    triggers::RunActions(club, kind->Actions, ActionParams);
    ++offer->BuyCount;
    if (IsSoldOut(*offer, *kind))
        Remove(club, offer);
}

const engine::Table MarkOffersAsSeenCommand::kTable = model::DescribeChange<MarkOffersAsSeenCommand>(
    "markOffersAsSeen", {{"offers", &MarkOffersAsSeenCommand::Offers}});

void MarkOffersAsSeenCommand::Apply(model::Club& club)
{
    for (const engine::Ref<VOSpecialOffer>& offer : club.User->SpecialOffers) {
        if (std::ranges::count(Offers, offer->Id) > 0)
            offer->IsNew = false;
    }
    club.Tell(SpecialOffersChangedMessage{&club});
}

const engine::Table SpecialOfferExpiredCommand::kTable = model::DescribeChange<SpecialOfferExpiredCommand>(
    "specialOfferExpired", {{"offers", &SpecialOfferExpiredCommand::Offers}});

void SpecialOfferExpiredCommand::Apply(model::Club& club)
{
    for (const core::MongoId& id : Offers) {
        if (const engine::Ref<VOSpecialOffer> offer = core::FindById(club.User->SpecialOffers, id)) {
            offer->Expiring = true;
            Remove(club, offer);
        }
    }
}

}
