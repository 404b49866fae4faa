/*
 * Runs the real commands and requests against a club held in memory, then compares what conditions
 * read from JSON calculate from that club. Three of the tests build up one club each and check it
 * at the end against a table of kinds, fields and numbers, so a deed added in the middle can shift
 * several rows at once. The last test needs a running game instead, because it follows messages
 * about windows and popups on the bus; there the conditions are registered before anything is
 * published.
 */
#include "feedback/popups/PopupMessages.h"
#include "model/boosters/BoosterChanges.h"
#include "model/boosters/VOBooster.h"
#include "model/club/LookChanges.h"
#include "model/club/PlayerRules.h"
#include "model/club/SquadChanges.h"
#include "model/club/VOUserLeagueInfo.h"
#include "model/economy/OfferChanges.h"
#include "model/economy/ShopChanges.h"
#include "model/park/ParkChanges.h"
#include "model/products/ConsumeProductCommand.h"
#include "model/products/CraftingChanges.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/UnlockRules.h"
#include "support/Clubs.h"
#include "support/Game.h"
#include "triggers/Condition.h"
#include "ui/BaseWindow.h"

// Deeds are done by the real changes, and each kind of condition must count its own. The numbers differ
// wherever two kinds could be taken for each other.
namespace triggers {
namespace {

using test::Footballer;
using test::Make;

// The kind comes without its ending, so "ItemUsed" asks for the type "ItemUsedCondition". The
// fields are the inside of a JSON object without its braces. The comma goes in only when there are
// fields, or the text would not be valid JSON.
engine::Ref<VOCondition> Read(const std::string& kind, const std::string& fields = {})
{
    return engine::FromJson<engine::Ref<VOCondition>>(
        R"({"type": ")" + kind + R"(Condition")" + (fields.empty() ? "" : ", " + fields) + "}");
}

struct Expected {
    const char* Kind;
    int Progress;
    const char* Fields = "";
};

// Each row gets a fresh condition that is asked directly and never registered, so the numbers are
// totals of the club and not a count since some start.
void ExpectProgress(const model::Club& club, std::initializer_list<Expected> cases)
{
    for (const Expected& one : cases)
        EXPECT_EQ(Read(one.Kind, one.Fields)->CalcProgress(club), one.Progress)
            << one.Kind << " " << one.Fields;
}

// Reports the match and then collects its reward with the id that the report returned. The rows
// about gained balance depend on this second step, and league matches take another request than
// the rest.
void Play(model::Club& club, const std::string& kind, int goals, int against)
{
    const core::MongoId id = Make(club, test::ReportOf(club, kind, goals, against)).Outcome.GameId;
    if (kind.starts_with("league"))
        Make(club, match_flow::GrantLeagueRewardsRequest{{.ResultId = id}});
    else
        Make(club, match_flow::GrantMatchRewardsRequest{{.ResultId = id}});
}

// The order of the matches decides the streaks. After the loss and the draw come five wins, which
// gives 5 over all kinds. Taken alone, the duels end with three wins and the league matches with
// two, so a match of one category neither feeds nor breaks the streak of the other.
TEST(ConditionProgress, FollowsTheMatches)
{
    model::Club club = test::NewClub();
    Play(club, "duell_0", 2, 0);
    // The new day falls after the first match, so its two goals count in the total of 16 but not
    // in the 14 of the day.
    park::CountNewDay(club, club.User->Statistics);
    Play(club, "duell_100", 2, 1);
    Play(club, "duell_0", 1, 2);
    Play(club, "league_15", 1, 1);
    Play(club, "league_15", 3, 0);
    Play(club, "duell_0", 2, 0);
    Play(club, "league_15", 3, 2);
    Play(club, "duell_0", 1, 0);
    // The last match has one goal, and GoalsScoredInSingleMatch expects that 1 although earlier
    // matches had three.
    Play(club, "duell_0", 1, 0);
    ExpectProgress(club,
        {
            {"AllMatchesPlayed", 9},
            {"MatchesWon", 7},
            {"MatchesPlayed", 5, R"("match_template_id": "duell_0")"},
            {"MatchesWonPerTemplate", 4, R"("match_template_id": "duell_0")"},
            {"MatchesInCategoryPlayed", 6, R"("match_type": "QuickMatch")"},
            {"MatchesInCategoryPlayed", 3, R"("match_type": "League")"},
            {"MatchesInCategoryWon", 5, R"("match_type": "QuickMatch")"},
            {"MatchesInCategoryWon", 2, R"("match_type": "League")"},
            {"MatchesWonInStreak", 5},
            {"MatchesInCategoryWonInStreak", 3, R"("game_type": "QuickMatch")"},
            {"MatchesInCategoryWonInStreak", 2, R"("game_type": "League")"},
            {"GoalsScored", 16},
            {"GoalsScoredPerDay", 14},
            {"GoalsScoredInSingleMatch", 1},
            {"LeaguePointsGained", 7},
            {"DaysPlayed", 1},
            {"BalanceGainedInMatch", 270, R"("currency": "Default", "match_template_id": "duell_100")"},
            {"DailyBalanceGainedInMatch", 270 + 20 + 3 * 100 + 2 * 110, R"("currency": "Default")"},
            {"PlayerInTeamStaminaDepleted", 1},
            {"PlayerLevelUp", 0},
        });
}

TEST(ConditionProgress, FollowsTheClubAndItsFootballers)
{
    model::Club club = test::NewClub();
    club::GrantPlayerXp(club, Footballer(club, 1), 2000);
    // A single command to level 12 makes PlayerLevelUp 8, so it counts levels and not commands,
    // while PlayerOnLevel reads the level itself.
    Make(club, club::PlayerLevelUpCommand{Footballer(club, 1).Id, 12});
    Make(club, club::UpdateTeamSlotCommand{0, Footballer(club, 6).Id});
    const club::VOAvatar& kit = *club.User->Avatar;
    // The kit is the one already worn. The change still counts each time, as does that of the
    // emblem below.
    for (int i = 0; i < 2; ++i)
        Make(club, club::ChangeAvatarCommand{kit.Socks, kit.Shirt, kit.Trousers});
    const club::VOEmblemInfo& emblem = *club.User->Emblem;
    for (int i = 0; i < 3; ++i)
        Make(club, club::ChangeEmblemCommand{emblem.EmblemBase, emblem.EmblemIcon, emblem.EmblemOverlay});
    // Level and league are read as they stand, so setting the fields is enough and no deed is
    // needed.
    club.User->CurrentLevel = 6;
    club.User->LeagueInfo->CurrentLeague = "league_11";
    ExpectProgress(club,
        {
            {"PlayerLevelUp", 8},
            {"PlayerOnLevel", 12},
            {"PlayerWithRarityOnLevel", 12, R"("quality": "Bronze")"},
            {"PlayerWithRarityOnLevel", 0, R"("quality": "Gold")"},
            {"PlayerInTeamStaminaDepleted", 0},
            {"TeamCompositionChanged", 1},
            {"TeamAvatarChanged", 2},
            {"EmblemChanged", 3},
            {"LevelReached", 6},
            {"LeaguePromotion", 989},
            {"UserInLeague", 1, R"("league_to_reach": 11)"},
            {"UserInLeague", 0, R"("league_to_reach": 10)"},
        });
}

TEST(ConditionProgress, FollowsMoneyAndGoods)
{
    model::Club club = test::NewClub();
    UnlockFeature(club, UnlockableFeature::SellItems);
    Make(club, boosters::OpenBoosterCommand{.BoosterInstanceId = club.User->Boosters.at(0)->Id});
    for (int i = 0; i < 2; ++i)
        Make(club, products::ConsumeProductCommand{Footballer(club, 0).Id, "product_contract_bronze"});
    // The three scarves go in one sale, and ItemSold expects 3: pieces are counted, not sales.
    const core::MongoId scarves = products::AddProduct(club, "product_souvenir_scarf", 3)->Id;
    Make(club,
        economy::SellItemCommand{.Id = "product_souvenir_scarf", .Amount = 3, .UserProductId = scarves});
    products::AddProduct(club, "product_star_part_01", 18);
    Make(club, products::ConvertProductCommand{"product_star_part_01"});
    economy::AddSpecialOffer(club, "offer_keys");
    // The balance rows pin the edges: with 10 Premium, both comparisons hold at a target of 10 and
    // fail one step beyond, at 11 and at 9. While the comparison holds, the progress is the
    // balance itself, otherwise 0.
    ExpectProgress(club,
        {
            {"BoosterOpened", 1},
            {"BoosterOpened", 1, R"("booster_template": "booster_tutorial")"},
            {"BoosterOpened", 0, R"("booster_template": "booster_gold")"},
            {"ItemUsed", 2, R"("item_id": "product_contract_bronze")"},
            {"ItemSold", 3, R"("object_id": "product_souvenir_scarf")"},
            {"ConvertProduct", 1, R"("product_id": "product_star_01")"},
            {"ProductCompleted", 1, R"("product_id": "product_star_01")"},
            {"ProductNearCompletion", 1, R"("product_part_threshold": 2)"},
            {"ProductNearCompletion", 0, R"("product_part_threshold": 1)"},
            {"BalanceChanged", 1450, R"("currency": "Default")"},
            {"PlayerHasBalance", 10, R"("currency": "Premium", "compare_type": "GreaterThan", "target": 10)"},
            {"PlayerHasBalance", 0, R"("currency": "Premium", "compare_type": "GreaterThan", "target": 11)"},
            {"PlayerHasBalance", 10, R"("currency": "Premium", "compare_type": "LessThan", "target": 10)"},
            {"PlayerHasBalance", 0, R"("currency": "Premium", "compare_type": "LessThan", "target": 9)"},
            {"SpecialOfferActive", 1, R"("OfferId": "offer_keys")"},
            {"SpecialOfferActive", 1, R"("OfferId": "Any")"},
            {"SpecialOfferActive", 0, R"("OfferId": "None")"},
            {"SpecialOfferActive", 0, R"("OfferId": "offer_drinks")"},
            {"PaymentPackageNotActive", 1, R"("package_id": "sponsor_small")"},
        });
}

TEST(ConditionProgress, CountsOnlyTheWindowOrPopupThatItNames)
{
    test::LocalGame game;
    Condition opened(Read("WindowOpened", R"("window_type": "Named")"));
    Condition closed(Read("WindowClosed", R"("window_type": "Named")"));
    Condition popup(Read("PopupClosed", R"("popup_type": "Named")"));
    for (Condition* const condition : {&opened, &closed, &popup})
        condition->Register();
    const auto bus = game.Get<core::IMessageBus>();
    // Both names get the same messages, one opening, two closings and three closed popups. A
    // condition that ignored its name would end at twice its number, and one that listened to the
    // wrong message would show the number of another.
    for (const char* name : {"Named", "Other"}) {
        bus->Publish(ui::WindowOpenedMessage{&game, name});
        for (int i = 0; i < 2; ++i)
            bus->Publish(ui::WindowClosedMessage{&game, name});
        for (int i = 0; i < 3; ++i)
            bus->Publish(feedback::PopupClosedMessage{&game, name});
    }
    EXPECT_EQ(opened.Progress(), 1);
    EXPECT_EQ(closed.Progress(), 2);
    EXPECT_EQ(popup.Progress(), 3);
}

}
}
