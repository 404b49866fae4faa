#pragma once

#include "model/economy/BalanceRules.h"
#include "model/economy/VOSpecialOffer.h"
#include "model/triggers/VOAction.h"

#include <vector>

namespace economy {

// A set of rewards for one price, which a trigger offers to the player for a while.
struct VOSpecialOfferTemplate {
    core::MongoId Id; // It is also the stem of the names of its texts and pictures.
    int Duration = 0; // seconds
    PaymentItemCategory PackageType{};
    triggers::Actions Actions;
    VOPrice BasePrice;
    int MaxBuyCount = 0; // Below 1 there is no limit.
    int Order = 0;
    triggers::FeaturedType FeatureType{};

    static const engine::Table kTable;
};

using SpecialOffers = std::vector<engine::Ref<VOSpecialOffer>>;

enum class OfferChange { Other, Added };

// An offer has been opened, ended or seen.
struct SpecialOffersChangedMessage : core::MessageBase {
    OfferChange Change{};
};

// Opens an offer for the time that its template names. An unknown id opens nothing.
void AddSpecialOffer(model::Club& club, const core::MongoId& id);
void RemoveSpecialOffer(model::Club& club, const core::MongoId& id); // Removes the first one with this id.
void RemoveOffersOfType(model::Club& club, PaymentItemCategory offerType);
void ReplaceSpecialOffers(model::Club& club, const SpecialOffers& offers);

// Returns whether the offer's time is up at `now`, or its template is deprecated or gone.
bool IsOver(const model::Club& club, const VOSpecialOffer& offer, const core::EpochTime& now);
// Returns the first offer with this id that can be bought now, or an empty one.
engine::Ref<VOSpecialOffer> FindBuyableOffer(const model::Club& club, const core::MongoId& id);

struct BuySpecialOfferRequest : Paid {
    core::MongoId Id;
    triggers::ActionParams ActionParams;

    PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

struct MarkOffersAsSeenCommand {
    std::vector<core::MongoId> Offers;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Ends one offer for each id, of several with one id the oldest.
struct SpecialOfferExpiredCommand {
    std::vector<core::MongoId> Offers;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
