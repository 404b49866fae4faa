#include "model/match_flow/ResultChanges.h"

#include "model/app/StatisticRules.h"
#include "model/club/LeagueRules.h"
#include "model/club/SquadChanges.h"
#include "model/park/EmployeeRules.h"
#include "support/Clubs.h"

namespace match_flow {
namespace {

using club::LeagueThresholdType;
using economy::Currency;
using test::ExpectRefused;
using test::Footballer;
using test::Make;

class Results : public testing::Test {
protected:
    void Play(const char* kind, int goals, int against)
    {
        Collect(test::ReportOf(Club, kind, goals, against));
    }

    void Collect(const CreateOfflineGameResultCommand& report)
    {
        Make(Club, report);
        if (report.GameTemplateId.Value().starts_with("league"))
            Make(Club, GrantLeagueRewardsRequest{{.ResultId = report.Outcome.GameId}});
        else
            Make(Club, GrantMatchRewardsRequest{{.ResultId = report.Outcome.GameId}});
    }

    int64_t Coins() const { return economy::BalanceOf(Club, Currency::Default); }

    model::Club Club = test::NewClub();
    club::VOUserLeagueInfo& Run = *Club.User->LeagueInfo;
};

TEST_F(Results, AWinCostsTheStakeAndPaysOnce)
{
    const club::VOPlayer before = Footballer(Club, 5);
    auto report = test::ReportOf(Club, "duell_100", 2, 1);
    report.Outcome.PlayerXp = XpList();
    (*report.Outcome.PlayerXp)[XpType::Goal] = {before.Id, before.Id};
    Collect(report);

    EXPECT_EQ(Coins(), 1000 - 100 + 270);
    EXPECT_EQ(Club.User->CurrentXp, 1 + 3 + 5);
    EXPECT_EQ(Footballer(Club, 5).Xp, before.Xp + 25 + 20);
    EXPECT_EQ(Footballer(Club, 5).CurrentStamina, before.CurrentStamina - 1);
    EXPECT_EQ(Footballer(Club, 5).MatchesPlayed, 1);
    EXPECT_EQ(Footballer(Club, 6).MatchesPlayed, 0);
    EXPECT_EQ(app::GetStatValue(Club, "duell_100_default_gained"), 270);
    EXPECT_EQ(app::GetStatValue(Club, "matches_won_quickmatch__streak"), 1);

    Make(Club, report);
    ExpectRefused(Club, GrantMatchRewardsRequest{{.ResultId = report.Outcome.GameId}});
    EXPECT_EQ(app::GetStatValue(Club, "offline_games_daily"), 1);
}

TEST_F(Results, EveryFifthWinBringsTheExtraRewardAndADrawEndsTheStreak)
{
    const auto points = [&] { return economy::BalanceOf(Club, Currency::Booster_point) - 20; };
    for (int win = 1; win <= 5; ++win) {
        EXPECT_EQ(points(), 0);
        Play("duell_100", 1, 0);
    }
    EXPECT_EQ(points(), 2);
    core::SynchronisedRandom random = Club.Generator();
    Play("duell_100", 1, 1);
    random.GetNextInt(101); // for the one reward that everybody gets
    EXPECT_EQ(Club.User->RandomSeed, random.Base);
    EXPECT_EQ(points(), 2);
    EXPECT_EQ(app::GetStatValue(Club, "matches_won_streak"), 0);
    EXPECT_EQ(RatingOf(Club, "duell_100").MatchesTotal, 6);
    EXPECT_EQ(RatingOf(Club, "duell_100").MatchesWon, 5);
}

TEST_F(Results, ARewardComesByItsChanceAndExperienceByTheFactor)
{
    const auto templates = engine::MakeRef<model::Templates>(*Club.Templates);
    templates->Games.push_back(
        engine::FromJson<engine::Ref<VOGameTemplate>>(R"({"_id": "cup", "type": "QuickMatch",
        "xp_factor": 1.5, "win_rewards": [{"chance": 20, "action": {"type": "GrantBalanceAction", "amount": 1}}]})"));
    Club.Templates = templates;
    Club.User->RandomSeed = 1;
    const int xp = Footballer(Club, 0).Xp;
    core::SynchronisedRandom random = Club.Generator();
    int64_t expected = Coins();
    for (int match = 1; match <= 20; ++match) {
        Play("cup", 1, 0);
        expected += random.GetNextInt(101) <= 20;
        EXPECT_EQ(Coins(), expected);
        EXPECT_EQ(Footballer(Club, 0).Xp, xp + match * 37);
    }
    EXPECT_GT(Coins(), 1000);
}

TEST_F(Results, ARatingChangesByWhatTheServerHasPutIntoTheResult)
{
    const auto report = Make(Club, test::ReportOf(Club, "duell_0", 1, 0));
    Club.Results.at(0)->OwnEloChange = {.Rating = 12.5F, .RatingDeviation = -3};
    Collect(report);
    EXPECT_EQ(RatingOf(Club, "duell_0").Rating, 1012.5F);
    EXPECT_EQ(RatingOf(Club, "duell_0").RatingDeviation, 297);
}

TEST_F(Results, TheTrainerAddsExperienceASurrenderGivesNoneAndTheSoldAreSkipped)
{
    economy::ChangeBalance(Club, Currency::Default, 1000);
    Make(Club, park::BuyEmployeeRequest{.TemplateId = "trainer_1"});
    const int xp = Footballer(Club, 0).Xp;
    auto report = test::ReportOf(Club, "duell_0", 0, 2);
    report.Outcome.UserLeft = true;
    Collect(report);
    EXPECT_EQ(Footballer(Club, 0).Xp, xp);

    report = Make(Club, test::ReportOf(Club, "duell_0", 0, 0));
    Make(Club, club::SellPlayerCommand{Footballer(Club, 3).Id});
    Collect(report);
    EXPECT_EQ(Footballer(Club, 0).Xp, xp + 28);
    EXPECT_EQ(Footballer(Club, 0).MatchesPlayed, 2);
}

TEST_F(Results, AReportOfWhatCannotHaveHappenedIsRefused)
{
    using Report = CreateOfflineGameResultCommand;
    const auto earn = [](Report& report, std::vector<core::MongoId> earners) {
        report.Outcome.PlayerXp.emplace()[XpType::Pass] = earners;
    };
    const std::function<void(Report&)> forgeries[] = {
        [](Report& report) { report.GameTemplateId = "training"; },
        [](Report& report) { report.GameTemplateId = "league_1"; },
        [](Report& report) { report.Outcome.GameId = {}; },
        [](Report& report) { report.Outcome.GameId = std::string(1000, 'x'); },
        [](Report& report) { report.Outcome.UserGoals = 40; },
        [](Report& report) { report.OpponentGoals = -1; },
        [](Report& report) { report.OpponentGoals = 2; },
        [](Report& report) { report.IsHomeTeam = false; },
        [](Report& report) { report.Outcome.UserLeft = true; },
        [](Report& report) { report.PlayerIds.pop_back(); },
        [](Report& report) { report.PlayerIds[1] = report.PlayerIds[2]; },
        [&](Report& report) {
            earn(report, {4, report.PlayerIds[1]});
        },
        [&](Report& report) { earn(report, {Footballer(Club, 8).Id}); },
    };
    for (const auto& forge : forgeries) {
        Report report = test::ReportOf(Club, "duell_0", 2, 0);
        forge(report);
        ExpectRefused(Club, report);
    }
    EXPECT_TRUE(Club.Results.empty());

    const Report league = Make(Club, test::ReportOf(Club, "league_15", 1, 0));
    ExpectRefused(Club, GrantMatchRewardsRequest{{.ResultId = league.Outcome.GameId}});
    Run.PlayedGames = 14; // and one more waits
    ExpectRefused(Club, test::ReportOf(Club, "league_15", 1, 0));
}

TEST_F(Results, OnlyCollectedOnesGiveWayToNewOnes)
{
    for (int i = 0; i < 100; ++i)
        Make(Club, test::ReportOf(Club, "duell_0", 1, 0));
    ExpectRefused(Club, test::ReportOf(Club, "duell_0", 1, 0));

    const core::MongoId collected = Club.Results[50]->Id;
    Make(Club, GrantMatchRewardsRequest{{.ResultId = collected}});
    Make(Club, test::ReportOf(Club, "duell_0", 1, 0));
    EXPECT_EQ(Club.Results.size(), 100U);
    EXPECT_FALSE(core::FindById(Club.Results, collected));
}

TEST_F(Results, LeagueMatchesFillTheRun)
{
    Play("league_15", 3, 1);
    Play("league_15", 0, 0);
    Play("league_15", 1, 2);
    EXPECT_EQ(Run.Points, 4);
    EXPECT_EQ(Run.PlayedGames, 3);
    EXPECT_EQ(Run.Results, (std::vector<std::string>{"3 : 1", "0 : 0", "1 : 2"}));
    ExpectRefused(Club, club::EndLeagueCommand());
}

TEST_F(Results, ARunEndsWhenNoOtherThresholdCanBeReachedAndAllReachedOnesPay)
{
    const struct {
        const char* League;
        int Played, Points;
        std::optional<LeagueThresholdType> Outcome;
        const char* Next;
        int Coins;
    } runs[] = {
        {"league_14", 14, 21, std::nullopt},
        {"league_14", 14, 20, LeagueThresholdType::Hold, "league_14", 100 + 200},
        {"league_14", 15, 11, LeagueThresholdType::Relegation, "league_15", 100},
        {"league_14", 15, 24, LeagueThresholdType::Promotion, "league_13", 100 + 200 + 400},
        {"league_1", 12, 35, LeagueThresholdType::Champion, "league_1", 750 + 1500 + 3000},
    };
    for (const auto& [league, played, points, outcome, next, coins] : runs) {
        Run = {league, played, points, {"1 : 0"}};
        EXPECT_EQ(club::DecideLeague(*club::GetUserLeagueTemplate(Club), Run), outcome) << points;
        if (!outcome)
            continue;
        const int64_t before = Coins();
        Make(Club, club::EndLeagueCommand());
        EXPECT_EQ(Coins() - before, coins);
        EXPECT_EQ(engine::ToJson(Run), engine::ToJson(club::VOUserLeagueInfo{next}));
    }
}

}
}
