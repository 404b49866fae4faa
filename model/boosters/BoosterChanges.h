#pragma once

#include "model/boosters/VOBooster.h"
#include "model/core/Message.h"
#include "model/economy/BalanceRules.h"

#include <vector>

// The life of a pack: the club gets it, opens it, turns some of its cards, and takes those. Only one pack is
// open at a time.
namespace boosters {

inline constexpr const char* PRODUCT_ID_BOOSTER_KEY = "product_booster_key";

// A pack was added or opened.
struct BoosterAmountChangedMessage : core::MessageBase { };
// A reward has given the club packs.
struct BoostersGrantedMessage : core::MessageBase { };

// Gives the club a pack and returns its id. In the server `id` is the one that the game has made up.
core::MongoId AddBooster(model::Club& club, const core::MongoId& templateId, const core::MongoId& id = {});

int GetBoosterAmount(const model::Club& club, const core::MongoId& templateId); // Counts the unopened ones.
engine::Ref<VOBooster> FindOpenBooster(const model::Club& club); // Is empty when none is open.
int CountRevealed(const VOBooster& booster);
// Returns how many more cards can be turned without a key.
int CountFreeCardsLeft(const model::Club& club, const VOBooster& booster);

struct BuyBoosterRequest : economy::Paid {
    core::MongoId TemplateId;
    core::MongoId BoosterInstanceId;

    economy::PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

struct OpenBoosterCommand {
    core::MongoId BoosterInstanceId;
    core::MongoId BoosterTemplateId; // It is only reported.
    std::vector<core::MongoId> BoosterItemIds; // In the order of the cards.

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Turns a card, which takes a key when no free one is left. Turning it again does nothing.
struct RevealItemCommand {
    core::MongoId BoosterId;
    core::MongoId ItemId;
    // Each side finds these two out by itself.
    bool UsedKey = false;
    core::MongoId ForcedSpecialId;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Gives the club the cards that are turned. The pack goes, and the other cards with it.
struct RedeemItemsCommand {
    core::MongoId BoosterId;
    std::vector<core::MongoId> UserProductIds; // One for each turned card.

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
