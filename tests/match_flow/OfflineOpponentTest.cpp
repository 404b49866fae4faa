/*
 * Checks the club that CreateOfflineGame puts against the user when no other player takes part:
 * its rating, its players' stats, its emblem and its name. The rating and the stats are tested
 * directly through RateOpponent and RollPlayers, with fixed input and a fixed random source. The
 * other tests build a whole game inside a test::LocalGame and look at the second team of the
 * record. Where the result is random, a test repeats it 100 or 200 times, so that a rare bad draw
 * has a chance to show.
 */
#include "match_flow/search/OfflineOpponent.h"

#include "match/pieces/KitColours.h"
#include "model/club/VOLeagueTemplate.h"
#include "model/match_flow/VOGame.h"
#include "support/Game.h"

namespace match_flow {
namespace {

TEST(OfflineOpponent, IsRatedByTheKindOfMatchAndTheLineup)
{
    VOOfflineTemplate training;
    VOMatchTemplate duel;
    duel.Type = GameType::QuickMatch;
    duel.AiDifficultyOffset = 3;
    club::VOLeagueTemplate first, last;
    first.League = 1;
    last.League = 15;
    const struct {
        // A reference, so that RateOpponent sees the derived template and not a sliced base. The
        // four templates above must therefore outlive the table.
        const VOGameTemplate& Template;
        int Lineup, Xp, Strength, Difficulty;
    } cases[] = {
        {training, 301, 1, 301, 10},
        {training, 300, 1, 300, 9},
        {training, 300, 0, 0, 0},
        {duel, 150, 0, 150, 7},
        {duel, 290, 1, 290, 10},
        {first, 50, 1, 260, 10},
        {last, 50, 1, 36, 0},
    };
    for (const auto& match : cases) {
        const auto player = engine::MakeRef<club::VOPlayer>();
        // The two stats add up to Lineup, so a case with 301 has Pace 300 and Stamina 1.
        player->Stats = {{club::PlayerStat::Pace, match.Lineup - 1}, {club::PlayerStat::Stamina, 1}};
        // Training without experience expects 0 and 0, while a duel without it still expects 150.
        // Both league cases have a lineup of 50 yet expect 260 and 36, so there the league decides
        // and not the lineup.
        const OpponentRating rating = RateOpponent(match.Template, {.Players = {player}}, match.Xp);
        EXPECT_EQ(std::pair(rating.Strength, rating.Difficulty), std::pair(match.Strength, match.Difficulty));
    }
}

TEST(OfflineOpponent, StatsStayWithinThePointsAndTheBounds)
{
    engine::FixedRandom random(1);
    int most = 0, highest = 0;
    for (int round = 0; round < 100; ++round) {
        for (const auto& player : RollPlayers(255, random)) { // 8.5 + 2 goes to the even 10.
            int sum = 0;
            for (const auto& [stat, value] : player->Stats) {
                sum += value;
                highest = std::max(highest, value);
            }
            EXPECT_GE(sum, 38);
            most = std::max(most, sum);
        }
    }
    // Six players share 255 points, 42.5 each, which leaves 42 whole ones. Equality, here and for
    // the highest stat, proves that the bound is reached as well as kept.
    EXPECT_EQ(most, 42);
    EXPECT_EQ(highest, 10);
}

TEST(OfflineOpponent, IsAWholeClubAndLeavesTheSharedRandomNumbersAlone)
{
    test::LocalGame game;
    // Read before the game is made, because the last check compares it with the seed afterwards.
    const int seed = game.Club().User->RandomSeed;
    const OfflineGame match = CreateOfflineGame(VOOfflineTemplate());

    ASSERT_EQ(match.Record->Teams.size(), 2u);
    EXPECT_EQ(match.Record->Teams[0]->UserId, game.Club().User->Id);
    const club::VOGameTeam& opponent = *match.Record->Teams[1];
    EXPECT_TRUE(opponent.Emblem->EmblemIcon && opponent.TeamAvatar->Shirt);
    EXPECT_FALSE(opponent.UserName.empty() || opponent.UserName == "ai_name_list");
    ASSERT_EQ(opponent.Players.size(), 6u);
    for (const auto& player : opponent.Players)
        EXPECT_TRUE(player->Avatar->Head && player->Name.size() > 2);
    EXPECT_EQ(game.Club().User->RandomSeed, seed);
}

TEST(OfflineOpponent, HasAnEmblemWhoseSignStandsOut)
{
    test::LocalGame game;
    for (int club = 0; club < 100; ++club) {
        const auto emblem = CreateOfflineGame(VOOfflineTemplate()).Record->Teams[1]->Emblem;
        const auto& sign = emblem->EmblemIcon->PrimaryColour;
        EXPECT_FALSE(match::ColoursLookAlike(sign, emblem->EmblemBase->PrimaryColour));
        EXPECT_FALSE(match::ColoursLookAlike(sign, emblem->EmblemBase->SecondaryColour));
    }
}

TEST(OfflineOpponent, NeverHasTheNameOfTheLastOne)
{
    test::LocalGame game;
    std::string last;
    for (int match = 0; match < 200; ++match) {
        const std::string name = CreateOfflineGame(VOOfflineTemplate()).Record->Teams[1]->UserName;
        // std::exchange hands back the former name while it stores the new one, so only neighbours
        // are compared and a name may return later. The first name meets an empty string.
        ASSERT_NE(name, std::exchange(last, name));
    }
}

}
}
