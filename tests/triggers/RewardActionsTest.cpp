/*
 * Runs lists of rewards read from JSON on test clubs and checks what they leave behind. The main
 * path goes from the game, which runs the actions and notes its results in the params, to a
 * repeating club that must reach the same state from those params. Other tests cover which types
 * can be read, how actions are compared, how level-ups pay, and whether rewards in the templates
 * can be shown with a picture and readable texts.
 */
#include "model/triggers/RewardActions.h"

#include "core/Localization.h"
#include "model/app/LevelChanges.h"
#include "model/economy/OfferChanges.h"
#include "model/products/WarehouseRules.h"
#include "products/ProductUtils.h"
#include "support/Clubs.h"
#include "support/Game.h"
#include "triggers/ActionDisplay.h"

namespace triggers {
namespace {

Actions Read(const std::string& json) { return engine::FromJson<Actions>(json); }

// The null stays in the list on purpose as a case of its own: params and actions are matched by
// position, so the entries behind it must keep their index.
const std::string kRewards = R"([
    {"type": "GrantBalanceAction", "Amount": 50, "currency": 1},
    {"type": "AddProductAction", "product_id": "product_souvenir_cup", "amount": 2},
    null,
    {"type": "AddRandomProductOfCategoryAction", "category": "skill", "quality": "Gold", "amount": 3},
    {"type": "AddRandomProductOfCategoryAction", "category": "paris", "amount": 3},
    {"type": "AddProductAction", "product_id": "product_forward_silver", "amount": 2},
    {"type": "UnlockFeatureAction", "feature": "Bank"}])";

TEST(Actions, TheServerRepeatsThemFromWhatTheGameReported)
{
    model::Club game = test::NewClub();
    model::Club server = game;
    // Copying a club still shares its user, so each copy needs a deep clone, taken before the
    // actions change the original.
    server.User = engine::DeepClone(game.User);
    server.IsRepeating = true;
    model::Club cheated = server;
    cheated.User = engine::DeepClone(game.User);

    ActionParams params;
    RunActions(game, Read(kRewards), params);
    // Granting a balance leaves nothing to report, yet it keeps its place in the params.
    EXPECT_EQ(engine::ToJson(params[0]), "{}");
    EXPECT_EQ(economy::BalanceOf(game, economy::Currency::Premium), 60);
    // Counts are summed because the three random skills may be of one product or of several.
    int goldSkills = 0;
    for (const auto& entry : game.User->Warehouse)
        goldSkills += entry->ProductId.starts_with("product_skill") && entry->ProductId.ends_with("gold")
            ? entry->Count
            : 0;
    EXPECT_EQ(goldSkills, 3);

    // The params pass through JSON, so whatever the repetition needs must survive being written
    // and read.
    auto reported = engine::FromJson<ActionParams>(engine::ToJson(params));
    RunActions(server, Read(kRewards), reported);
    EXPECT_EQ(engine::ToJson(*server.User), engine::ToJson(*game.User));
    // Without the reported results a repeating club must refuse rather than draw its own.
    ActionParams nothing;
    EXPECT_THROW(RunActions(cheated, Read(kRewards), nothing), engine::Error);
}

TEST(Actions, OnlyTheirOwnKindsAreRead)
{
    for (const char* type : {"", "VOAction", "IVisualizableAction", "VOPlayer", "sellItem", "PonyAction"})
        EXPECT_THROW(Read(std::string(R"([{"type": ")") + type + R"("}])"), engine::JsonError) << type;
    // Index 3 is the gold skill action only if the null at index 2 survives the round trip.
    const Actions written = Read(engine::ToJson(Read(kRewards)));
    EXPECT_TRUE(written[3]->IsEqual(*Read(kRewards)[3]));
}

TEST(Actions, AreEqualButForWhatIsIgnored)
{
    GrantBalanceAction coins, moreCoins, gems;
    moreCoins.Amount = 5;
    gems.Currency = economy::Currency::Premium;
    EXPECT_FALSE(coins.IsEqual(moreCoins));
    EXPECT_TRUE(coins.IsEqual(moreCoins, {"amount"}));
    EXPECT_FALSE(coins.IsEqual(gems, {"amount"}));
    // Ignoring both fields does not make actions of different types equal.
    EXPECT_FALSE(coins.IsEqual(GrantXpAction(), {"amount", "currency"}));
}

TEST(Levels, EachLevelOnTheWayPaysOnceWhateverTheGameClaims)
{
    model::Club club = test::NewClub();
    // The command claims level 99 and a million experience, but the club's own experience decides.
    // It rises from 1 to 4 and is paid for levels 2, 3 and 4: 100, 150 and 200 on top of 1000. The
    // second command finds nothing left to pay.
    app::GrantXp(club, 96); // exactly level 4
    const app::LevelUpCommand made =
        test::Make(club, app::LevelUpCommand{.Level = 99, .ClientXp = 1'000'000});
    test::Make(club, app::LevelUpCommand{.Level = 99});
    EXPECT_EQ(made.ActionParams.size(), 3U);
    EXPECT_EQ(club.User->CurrentLevel, 4);
    EXPECT_EQ(economy::BalanceOf(club, economy::Currency::Default), 1000 + 100 + 150 + 200);
    EXPECT_EQ(club.User->Systemlog.size(), 3U);

    app::GrantXp(club, 1'000'000);
    test::Make(club, app::LevelUpCommand());
    EXPECT_TRUE(app::LevelOf(club).MaxLevelReached);
    EXPECT_FALSE(app::IsLevelUpDue(club));
}

void ExpectPresentable(const IVisualizableAction& reward)
{
    const ActionDisplay display = DisplayOf(reward);
    SCOPED_TRACE(engine::ToJson(reward.Type()) + display.Name);
    EXPECT_TRUE(engine::Sprite::Load(display.Icon) && display.Icon != "card_dummy") << display.Icon;
    // An underscore or a bracket would be the trace of a raw key shown in place of its text.
    for (const std::string& text : {display.Name, display.ToolTipTitle, display.ToolTipText})
        EXPECT_TRUE(!text.empty() && text.find_first_of("_[") == std::string::npos) << text;
}

TEST(Rewards, AllOfTheDataHaveTextsAndPictures)
{
    test::LocalGame game;
    const model::Templates& templates = *game.Club().Templates;
    // These three are added by hand so that they are covered whether or not the levels and offers
    // hold such rewards.
    Actions all =
        Read(R"([{"type": "GrantXpAction"}, {"type": "AddBoosterAction", "booster_id": "booster_silver"},
        {"type": "AddRandomProductOfCategoryAction", "category": "skill"}])");
    for (const auto& level : templates.Levels)
        all.insert(all.end(), level->Actions.begin(), level->Actions.end());
    for (const auto& offer : templates.SpecialOffers) {
        all.insert(all.end(), offer->Actions.begin(), offer->Actions.end());
        EXPECT_TRUE(engine::Sprite::Load("icon_" + offer->Id.Value() + "_large")) << offer->Id.Value();
        EXPECT_TRUE(core::Loca::Exists("offer_" + offer->Id.Value() + "_description")) << offer->Id.Value();
    }
    for (const auto& reward : Visualizable(all)) {
        ExpectPresentable(*reward);
        // A level-up comes in the middle of other rewards, so its own must not draw random numbers.
        const auto product = DisplayOf(*reward).Product;
        EXPECT_FALSE(product && product->PlayerInfo);
    }
    for (const auto& product : templates.Products->Templates) {
        AddProductAction reward;
        reward.ProductId = product->Id.Value();
        ExpectPresentable(reward);
    }
}

}
}
