#include "model/Change.h"
#include "model/app/StatisticRules.h"
#include "model/boosters/BoosterChanges.h"
#include "model/boosters/BoosterRoll.h"
#include "model/boosters/VOBoosterTemplate.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/VOAction.h"
#include "net/Changes.h"
#include "support/Game.h"

#include <gtest/gtest.h>

namespace boosters {
namespace {

// A club whose generator counts upwards from `firstDraw`, with one pack "p". Its products have one letter
// each.
model::Club ClubWith(const std::string& pack, int firstDraw)
{
    model::Club club;
    club.Templates = engine::MakeRef<model::Templates>(engine::FromJson<model::Templates>(R"({
        "util.getGameConstantsTable": {"booster_level_range": 2.9, "booster_free_cards_amount": 3,
            "max_int_value": 1e9, "random_util_multiplier": 1, "random_util_add": 1, "random_util_modulo": 30000},
        "products.getProducts": {"templates": [
            {"_id": "c", "rarity": "common", "in_booster": ["p"]},
            {"_id": "r", "rarity": "rare", "in_booster": ["p"], "min_level": 6},
            {"_id": "x", "rarity": "rare", "in_booster": ["p"], "min_level": 7},
            {"_id": "l", "rarity": "legendary", "in_booster": ["other", "p"]},
            {"_id": "b", "rarity": "common"},
            {"_id": "g", "rarity": "epic", "categories": ["skill", "trainer"], "min_level": 99}]},
        "booster.getBoosterTemplates": [{"_id": "p", )"
        + pack + "}]}"));
    club.User = engine::MakeRef<app::GetUserResponse>();
    club.User->RandomSeed = 1000 + firstDraw - 1;
    return club;
}

TEST(BoosterRoll, DrawsWhatTheServerDraws)
{
    const std::string mixed =
        R"("rarities": [{"rarity": "rare", "chance": 25}, {"rarity": "common", "chance": 70}])";
    const std::string skills = R"("guaranteed_items": [{"amount": 1, "category_chances": [
        {"chance": 50, "categories": ["skill", "trainer"]}, {"chance": 10, "categories": ["skill", "turin"]}]}])";
    const struct {
        const char* rule;
        std::string pack;
        int firstDraw;
        const char* cards;
        int draws;
    } cases[] = {
        {"a bound belongs to its rarity, and the level limits the pool", mixed, 66, "cccrrrrr", 16},
        {"what no chance reaches is common", mixed, 91, "rrrccccc", 16},
        {"minimums in their order, and a missing rarity steps down",
            R"("rarities": [{"rarity": "legendary", "chance": 1, "fixed_amount": 1},
                {"rarity": "epic", "chance": 1, "fixed_amount": 2}, {"rarity": "common", "chance": 98}])",
            0, "lrrccccc", 16},
        {"a coin of 0 takes a boosted product", R"("boosted": [{"item_id": "b"}])", 1, "bcbcbcbc", 24},
        {"guaranteed cards come from all products", skills, 50, "gccccccc", 16},
        {"a category without products leaves the card to the roll", skills, 51, "cccccccc", 17},
        {"so does a draw above all chances", skills, 73, "cccccccc", 17},
        {"forced cards are not cut down", R"("tutorial_items": [{"item_id": "x", "amount": 9}], )" + skills,
            0, "xxxxxxxxxg", 2},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.rule);
        model::Club club = ClubWith(c.pack, c.firstDraw);
        const int seed = club.User->RandomSeed;
        std::vector<core::MongoId> ids;
        std::string cards;
        for (const auto& card : RollBoosterItems(club, 4, "p", ids))
            cards += card->ProductId.Value();
        EXPECT_EQ(cards, c.cards);
        EXPECT_EQ(club.User->RandomSeed - seed, c.draws);
        EXPECT_EQ(ids.size(), cards.size());
    }
}

TEST(BoosterRoll, AFootballerIsDrawnRightAfterHisCard)
{
    model::Club club = ClubWith(R"("order": 1)", 0);
    const auto templates = engine::MakeRef<model::Templates>(*club.Templates);
    const std::string digits = R"(["0", "1", "2", "3", "4", "5", "6", "7", "8", "9"])";
    const std::string parts = R"([{"equipment_type": "Skin"}, {"equipment_type": "Hair"},
        {"equipment_type": "Shoes"}, {"equipment_type": "Head"}])";
    const std::string card = R"("categories": ["player"], "in_booster": ["p"], "player_info": {"min_level": 1,
        "max_level": 1, "stat_limits": [{"type": "Stamina", "min": 1, "max": 10}]}})";
    engine::ReadJson(R"({"players.getNames": {"first_names": )" + digits + R"(, "last_names": )" + digits
            + R"(}, "players.getAvatarTemplates": {"equipment_templates": )" + parts
            + R"(, "color_templates": )" + parts
            + R"(}, "products.getProducts": {"templates": [{"_id": "f", )" + card + R"(, {"_id": "g", )"
            + card + "]}}",
        *templates, engine::Existing::Replace);
    club.Templates = templates;

    // Each card takes 17 draws: rarity, product, two for the name, career, ten for the look, limit and level.
    std::vector<core::MongoId> ids;
    std::string cards;
    for (const auto& one : RollBoosterItems(club, 4, "p", ids))
        cards += one->ProductId.Value() + one->Specialinfo->Name + ", ";
    EXPECT_EQ(cards, "g2 3, f9 0, g6 7, f3 4, g0 1, f7 8, g4 5, f1 2, ");
    EXPECT_EQ(club.User->RandomSeed, 999 + 8 * 17);
}

TEST(Boosters, APackIsRolledWithTheLevelAtWhichTheClubGotIt)
{
    for (const auto& [level, card] : {std::pair{3, "c"}, {4, "r"}, {5, "x"}}) {
        model::Club club = ClubWith(R"("rarities": [{"rarity": "rare", "chance": 100}])", 0);
        club.User->CurrentLevel = level;
        const core::MongoId id = AddBooster(club, "p");
        club.User->CurrentLevel = 30;
        OpenBoosterCommand{.BoosterInstanceId = id}.Apply(club);
        EXPECT_EQ(club.User->Boosters.front()->Items.front()->ProductId, card);
    }
}

TEST(BoosterRoll, FaultyDataIsRefusedBeforeTheFirstDraw)
{
    const std::pair<const char*, int> cases[] = {
        {R"("tutorial_items": [{"item_id": "gone", "amount": 1}])", 4},
        {R"("boosted": [{"item_id": "gone"}])", 4},
        // Nothing is common at this level, and guaranteed cards may fail to come.
        {R"("order": 1)", -3},
        {R"("guaranteed_items": [{"amount": 8, "category_chances": [{"chance": 5, "categories": []}]}])", -3},
    };
    for (const auto& [pack, level] : cases) {
        model::Club club = ClubWith(pack, 1);
        std::vector<core::MongoId> ids;
        EXPECT_THROW(RollBoosterItems(club, level, "p", ids), engine::Error) << pack;
        EXPECT_EQ(club.User->RandomSeed, 1000);
    }
}

TEST(Boosters, EveryKindEndsInTheSameClubOnBothSides)
{
    test::LocalGame game;
    const auto changes = game.Get<net::IChanges>();
    const model::Club& club = game.Club();
    game.Arrange([](model::Club& arranged) {
        economy::ChangeBalance(arranged, economy::Currency::Default, 5000);
        economy::ChangeBalance(arranged, economy::Currency::Booster_point, 500);
        products::AddProduct(arranged, PRODUCT_ID_BOOSTER_KEY, 50);
    });
    EXPECT_THROW(changes->Make(BuyBoosterRequest{.TemplateId = "booster_friend"}), engine::Error);
    for (const auto& kind : club.Templates->Boosters) {
        if (kind->BasePrice)
            changes->Make(BuyBoosterRequest{.TemplateId = kind->Id});
    }
    EXPECT_EQ(economy::BalanceOf(club, economy::Currency::Default), 2500);

    for (const engine::Ref<VOBooster>& pack : std::vector(club.User->Boosters)) {
        SCOPED_TRACE(pack->TemplateId.Value());
        changes->Make(OpenBoosterCommand{.BoosterInstanceId = pack->Id});
        EXPECT_THROW(changes->Make(OpenBoosterCommand{.BoosterInstanceId = club.User->Boosters.back()->Id}),
            engine::Error);
        ASSERT_EQ(pack->Items.size(), 8U);
        const int keys = products::GetProductCount(club, PRODUCT_ID_BOOSTER_KEY);
        for (const size_t place : {0, 1, 2, 2, 3, 4, 4}) // Turning a card again costs nothing.
            changes->Make(RevealItemCommand{.BoosterId = pack->Id, .ItemId = pack->Items[place]->Id});
        EXPECT_EQ(products::GetProductCount(club, PRODUCT_ID_BOOSTER_KEY), keys - 2);

        EXPECT_EQ(changes->Make(RedeemItemsCommand{.BoosterId = pack->Id}).UserProductIds.size(), 5U);
        EXPECT_THROW(changes->Make(RedeemItemsCommand{.BoosterId = pack->Id}), engine::Error);
        for (const auto& card : pack->Items)
            EXPECT_EQ(
                core::FindById(club.User->Players, card->Id), card->Opened ? card->Specialinfo : nullptr);
    }
    EXPECT_TRUE(club.User->Boosters.empty());
    EXPECT_EQ(app::GetStatValue(club, "booster_opened"), 6);
    EXPECT_EQ(app::GetStatValue(club, "booster_opened_booster_gold"), 1);
    game.ExpectSameOnServer();
}

TEST(Boosters, AFourthCardNeedsAKey)
{
    model::Club club = ClubWith(R"("order": 1)", 1);
    const core::MongoId id = AddBooster(club, "p");
    OpenBoosterCommand{.BoosterInstanceId = id}.Apply(club);
    const auto& cards = club.User->Boosters.front()->Items;
    for (size_t place = 0; place < 3; ++place)
        RevealItemCommand{.BoosterId = id, .ItemId = cards[place]->Id}.Apply(club);
    RevealItemCommand fourth{.BoosterId = id, .ItemId = cards[3]->Id, .UsedKey = false};
    EXPECT_THROW(fourth.Apply(club), engine::Error);
    EXPECT_FALSE(cards[3]->Opened);

    const auto keys = products::AddProduct(club, PRODUCT_ID_BOOSTER_KEY, 1);
    keys->BuyCount = 1;
    fourth.Apply(club);
    EXPECT_TRUE(fourth.UsedKey);
    EXPECT_EQ(keys->Count, 0);
    EXPECT_EQ(keys->BuyCount, 0);
}

TEST(Boosters, ARewardGivesPacksUnderTheIdsThatTheGameReports)
{
    const auto reward = engine::FromJson<triggers::Actions>(
        R"([{"type": "AddBoosterAction", "booster_id": "p", "amount": 2}])");
    model::Club game = ClubWith(R"("order": 1)", 1), server = ClubWith(R"("order": 1)", 1);
    server.IsRepeating = true;
    triggers::ActionParams params;
    EXPECT_THROW(RunActions(server, reward, params), engine::Error);
    params.clear();
    RunActions(game, reward, params);
    RunActions(server, reward, params);
    EXPECT_EQ(GetBoosterAmount(server, "p"), 2);
    EXPECT_EQ(engine::ToJson(server.User->Boosters), engine::ToJson(game.User->Boosters));
    EXPECT_THROW(RunActions(server, reward, params), engine::Error);
}

}
}
