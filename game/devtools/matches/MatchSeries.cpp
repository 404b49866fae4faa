/*
 * Plays series of matches between computer players in an empty stadium and sums up how they went.
 * StandardPairings lists pairings to compare, and PlaySeries plays one of them with seeds counted
 * from 1. A pairing with NewClubXp goes to NewClubMatch, the others to EvenMatch; PlayAndCount
 * then runs each game to its end and adds to the same SeriesFigures. The planners and the rolled
 * players draw their seeds from the match number, so a match keeps its seeds from one series to
 * the next.
 */
#include "devtools/matches/MatchSeries.h"

#include "devtools/matches/SampleMatch.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "match/EmptyStadium.h"
#include "match/Game.h"
#include "match/opponent/GameKI.h"
#include "match/pieces/PlayerDataProvider.h"
#include "match_flow/search/OfflineOpponent.h"
#include "model/match_flow/VOGame.h"
#include "model/match_flow/VOGameTemplate.h"

#include <fmt/format.h>

#include <algorithm>

namespace devtools {
namespace {

using namespace match;

constexpr int kBeginnerDifficulty = 3;

using Players = std::vector<engine::Ref<club::VOPlayer>>;

Players ReadNewClub()
{
    const auto file = engine::content::Folder().parent_path() / "data" / "new_club.json";
    const std::string text = engine::ReadFile(file).value();
    Players squad;
    engine::ReadJson(engine::JsonDocument(text).Root()["players"], squad);
    return squad;
}

engine::Ref<Game> EvenMatch(EmptyStadium& stadium, const Pairing& pairing, int seed, bool isFirstAtHome)
{
    const Pairing::EvenSide& home = isFirstAtHome ? pairing.First : pairing.Second;
    const Pairing::EvenSide& away = isFirstAtHome ? pairing.Second : pairing.First;
    const auto record = SampleRecord({.Seed = seed, .HomeStats = home.Stats, .AwayStats = away.Stats});
    record->GameTemplateId = pairing.TemplateId;
    const engine::Ref<Game> game = stadium.NewGame(record, "home");
    // Each match has three numbers to itself: 3 * seed for the home planner, one more for the away
    // planner, and two more for rolling players in NewClubMatch. Seed 4 uses 12 to 14, and seed 5
    // begins at 15.
    game->SetPlanner(Side::User, engine::MakeRef<GameKI>(home.Difficulty, 3 * seed));
    game->SetPlanner(Side::Opponent, engine::MakeRef<GameKI>(away.Difficulty, 3 * seed + 1));
    return game;
}

engine::Ref<Game> NewClubMatch(EmptyStadium& stadium, const Pairing& pairing, int seed, const Players& squad)
{
    const auto record = SampleRecord({.Seed = seed});
    record->GameTemplateId = pairing.TemplateId;
    club::VOGameTeam& home = *record->Teams[0];
    // The squad must have at least as many players as the home team, else at() throws.
    for (size_t i = 0; i < home.Players.size(); ++i)
        home.Players[i]->Stats = squad.at(i)->Stats;
    const auto gameTemplate = core::FindById(stadium.Templates().Games, record->GameTemplateId);
    // The rating is given the home team, so the new club's stats must be in place before it.
    // NewClubXp must be set, which PlaySeries checks before it comes here.
    const match_flow::OpponentRating rating =
        match_flow::RateOpponent(*gameTemplate, home, *pairing.NewClubXp);
    engine::FixedRandom random(3 * seed + 2);
    // The opponents are replaced before the record goes to NewGame.
    record->Teams[1]->Players = match_flow::RollPlayers(rating.Strength, random);

    const engine::Ref<Game> game = stadium.NewGame(record, "home");
    const auto beginner = engine::MakeRef<GameKI>(kBeginnerDifficulty, 3 * seed);
    beginner->Dribbles = Carrying::Ball;
    game->SetPlanner(Side::User, beginner);
    game->SetPlanner(Side::Opponent, engine::MakeRef<GameKI>(rating.Difficulty, 3 * seed + 1));
    return game;
}

// Adds up the goals and deeds of both teams. Only changes of the sum matter: if it is the same
// after a turn, nothing that counts has happened.
int EventsSoFar(const Game& game)
{
    int events = 0;
    for (const auto& team : game.GetTeams()) {
        events += team->Goals;
        for (const auto& [deed, count] : team->Deeds)
            events += count;
    }
    return events;
}

void PlayAndCount(Game& game, const GameTeam& first, SeriesFigures& figures)
{
    int lull = 0, events = 0;
    engine::Handle<BasePlayerDataProvider> holder;
    figures.Steps += PlayToEnd(game, [&] {
        // Must be worked out before the two lines below overwrite the values of the previous turn.
        // With the same holder and sums of 5, 5, 5, 6, the lull runs 0, 1, 2, 0, and the longest
        // is 2.
        const bool wasQuiet = holder == game.GetPlayerWithBallPossession() && events == EventsSoFar(game);
        holder = game.GetPlayerWithBallPossession();
        events = EventsSoFar(game);
        lull = wasQuiet ? lull + 1 : 0;
        figures.LongestLull = std::max(figures.LongestLull, lull);
        figures.LongestTurn = std::max(figures.LongestTurn, game.History().back().Steps);
        ++figures.Turns;
        figures.TurnsWithHolder += holder ? 1 : 0;
        // Teams are compared by address, so `first` has to be a team of this very game.
        figures.TurnsInPossession += holder && &holder->Team() == &first;
    });
    // The result is seen from `first`: a 1:2 gives -1 and counts as lost.
    const int lead = first.Goals - game.OtherTeam(first).Goals;
    ++figures.Matches;
    ++(lead > 0 ? figures.Won : lead < 0 ? figures.Lost : figures.Drawn);
    for (const auto& team : game.GetTeams()) {
        figures.Goals += team->Goals;
        for (const auto& [deed, count] : team->Deeds)
            figures.Deeds[deed] += count;
    }
}

}

std::vector<Pairing> StandardPairings()
{
    const std::string league = "league_15";
    std::vector<Pairing> all;
    for (const int level : {0, 3, 6, 9})
        all.push_back({fmt::format("equals at {}", level), league, {level, level}, {level, level}});
    // Both the stats and the difficulty drop by the gap, so the pairs are 3 against 0, 6 against 3
    // and 9 against 6.
    for (const int level : {3, 6, 9})
        all.push_back(
            {fmt::format("{} against {}", level, level - 3), league, {level, level}, {level - 3, level - 3}});
    for (const int level : {4, 8})
        all.push_back(
            {fmt::format("{} against {}", level, level - 4), league, {level, level}, {level - 4, level - 4}});
    // The 0 still marks a new club's match, because NewClubXp is tested for being set and not for
    // its value.
    all.push_back({.Name = "new club, first training", .TemplateId = "training", .NewClubXp = 0});
    for (const std::string id : {"training", "league_15", "duell_0", "duell_100", "duell_500", "duell_2500"})
        all.push_back({.Name = "new club, " + id, .TemplateId = id, .NewClubXp = 1});
    return all;
}

SeriesFigures PlaySeries(EmptyStadium& stadium, const Pairing& pairing, int matches)
{
    // Read once for the whole series, even if the pairing has no new club.
    const Players newClub = ReadNewClub();
    SeriesFigures figures;
    for (int seed = 1; seed <= matches; ++seed) {
        // Even sides swap places with each match, so an even number of matches gives both the same
        // share of home games. The new club always plays at home.
        const bool isFirstAtHome = pairing.NewClubXp || seed % 2 == 1;
        const engine::Ref<Game> game = pairing.NewClubXp ? NewClubMatch(stadium, pairing, seed, newClub)
                                                         : EvenMatch(stadium, pairing, seed, isFirstAtHome);
        // Team 0 plays at home. In an even match with seed 2 the first side is away, so its
        // figures come from team 1.
        PlayAndCount(*game, *game->GetTeams()[isFirstAtHome ? 0 : 1], figures);
    }
    return figures;
}

}
