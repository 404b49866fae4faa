/*
 * Starts the endless matchmaking test from its developer page and watches its label. One test lets
 * two games play against each other for a number of matches, stops them and compares each club
 * with the server. The other gives a footballer so many matches that the run ends with a message.
 */
#include "model/app/StatisticRules.h"
#include "model/club/TeamRules.h"
#include "support/Developer.h"
#include "support/TwoGames.h"

#include <cstdlib>

namespace devtools {
namespace {

using test::Developer;
constexpr auto kDevelopment = test::LocalGame::Run::Development;

TEST(MatchmakingTest, TwoGamesPlayOnAndMendTheirLineups)
{
    // The variable only has to exist; its value is not read. The number chosen here also sets the
    // expected label and the time limit.
    const int matches = std::getenv("TOUCHLINE_LONG_TESTS") ? 20 : 2;
    test::TwoGames(26, kDevelopment).Play([&](test::Rival& rival) {
        rival.Arrange([](model::Club& club) {
            for (const auto& player : club::GetTeamPlayers(club)) {
                // Tired footballers make the run mend the lineup between matches. The longer
                // contracts cover the 20 matches of the long run.
                player->CurrentStamina = 1;
                player->MaxContractTime += 20;
            }
        });
        Developer developer(rival.Game, rival.Hand);
        developer.OpenPage("Relay Connection");
        developer.Press("Endless Matchmaking Test");
        const std::string played = std::to_string(matches) + " played.";
        // The wait also ends when the run has stopped by itself, so a failure shows at once and
        // not after 180 or 1800 units of waiting. The exact label below then tells the two endings
        // apart.
        rival.Await(
            [&] { return Developer::Says(played) || !Developer::Says("It is running."); }, 90 * matches);
        EXPECT_EQ(Developer::LabelAfter("Matchmaking test: "), played + " It is running.");
        developer.Press("Stop Matchmaking Test");
        // Matches of this run must not count towards the daily offline games.
        EXPECT_EQ(app::GetStatValue(rival.Game.Club(), "offline_games_daily"), 0);
        rival.Meet();
        rival.ExpectSameOnServer();
        rival.Meet();
    });
}

TEST(MatchmakingTest, ARetiredFootballerStopsIt)
{
    test::Visitor visitor(kDevelopment);
    visitor.Game.Arrange([](model::Club& club) { club::GetTeamPlayers(club).back()->MatchesPlayed = 1000; });
    Developer developer(visitor.Game, visitor.Hand);
    developer.OpenPage("Relay Connection");
    developer.Press("Endless Matchmaking Test");
    EXPECT_TRUE(Developer::Says(" has retired."));
}

}
}
