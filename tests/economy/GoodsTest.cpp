#include "engine/base/Files.h"
#include "model/economy/OfferChanges.h"
#include "model/economy/PaymentCatalogue.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/FlowActions.h"
#include "model/triggers/RewardActions.h"
#include "model/triggers/TriggerRules.h"
#include "server/GameData.h"
#include "support/Clubs.h"

#include <filesystem>
#include <set>

// These tests hold the shipped products, offers and rewards to what the shop and the server rely on.
namespace economy {
namespace {

namespace fs = std::filesystem;

const fs::path kData = engine::content::Folder().parent_path() / "data";

TEST(Goods, ProductsOffersAndChequesHaveTheirPictures)
{
    const model::Club club = test::NewClub();
    std::set<std::string> pictures;
    for (const auto& product : club.Templates->Products->Templates) {
        if (!product->Colour)
            pictures.insert(product->IsLook() ? "icon_" + product->Id.Value() : product->Skin);
    }
    for (const auto& offer : club.Templates->SpecialOffers)
        pictures.insert({"icon_" + offer->Id.Value(), "icon_" + offer->Id.Value() + "_large"});
    for (const auto& entry : club.Templates->Payments->PaymentConfigs)
        pictures.insert(entry->IconName);
    for (const std::string& name : pictures)
        EXPECT_TRUE(fs::exists(engine::content::Folder() / "icons" / (name + ".svg"))) << name;
    EXPECT_FALSE(pictures.contains("card_dummy"));
}

TEST(Goods, TheCatalogueHasItsTexts)
{
    const server::GameData data(kData);
    for (const auto& entry : data.Templates()->Payments->PaymentConfigs) {
        const bool isTimed = entry->PackageType == PaymentItemCategory::package;
        for (const char* ending : {"_name", isTimed ? "_description" : "_desc"})
            EXPECT_NE(data.TextsIn("en").Get(entry->PackageId + ending), entry->PackageId + ending);
    }
}

TEST(Goods, ATriggerOpensEachOffer)
{
    const model::Club club = test::NewClub();
    std::set<std::string> opened;
    for (const auto& trigger : club.Templates->Triggers) {
        for (const auto& action : trigger->Actions) {
            if (const auto adds = engine::RefCast<triggers::AddSpecialOfferAction>(action))
                opened.insert(adds->OfferId);
        }
    }
    for (const auto& offer : club.Templates->SpecialOffers)
        EXPECT_TRUE(opened.contains(offer->Id.Value())) << offer->Id.Value();
}

TEST(Goods, NothingSellsForMoreThanItCosts)
{
    const model::Club club = test::NewClub();
    for (const auto& product : club.Templates->Products->Templates) {
        if (!product->ShopInfo || product->ShopInfo->BuyLimitMax < 1)
            continue;
        EXPECT_FALSE(product->BalanceInfo) << product->Id.Value();
        EXPECT_GT(product->ShopInfo->Price.First().Amount, product->ShopInfo->SellPrice)
            << product->Id.Value();
    }
}

// Adds every action that stands anywhere in the value, under its text.
void CollectActions(const engine::JsonValue& value, std::set<std::string>& actions)
{
    if (value.GetKind() == engine::JsonValue::Kind::List)
        value.ForEachItem([&](engine::JsonValue item) { CollectActions(item, actions); });
    if (value.GetKind() != engine::JsonValue::Kind::Object)
        return;
    if (value["type"].AsText().ends_with("Action"))
        actions.insert(value.ToText());
    value.ForEachMember([&](std::string_view, engine::JsonValue member) { CollectActions(member, actions); });
}

// A reward that threw would do so after its price was paid, and one that drew would let the random numbers of
// game and server part when a level is reached in the middle of another reward.
TEST(Goods, EveryRewardCanBeGivenAndDrawsNothing)
{
    model::Club club = test::NewClub();
    size_t given = 0;
    for (const fs::directory_entry& file : fs::directory_iterator(kData / "templates")) {
        const std::string set = file.path().stem();
        if (set == "products.getProducts") // Its actions are used on a footballer.
            continue;
        std::set<std::string> texts;
        CollectActions(engine::JsonDocument(engine::ReadFile(file.path()).value_or("")).Root(), texts);
        for (const std::string& text : texts) {
            const auto action = engine::FromJson<engine::Ref<triggers::VOAction>>(text);
            const int seed = club.User->RandomSeed;
            triggers::ActionParams params;
            EXPECT_NO_THROW(triggers::RunActions(club, {action}, params)) << set << text;
            EXPECT_EQ(club.User->RandomSeed, seed) << set << text;
            ++given;
        }
    }
    EXPECT_GT(given, 100U);
}

}
}
