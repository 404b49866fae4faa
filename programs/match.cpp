#include "engine/base/Log.h"
#include "match/EmptyStadium.h"
#include "match/SampleMatch.h"
#include "match/opponent/MatchSeries.h"
#include "match/pieces/BallBehaviourModule.h"
#include "model/match_flow/GameResult.h"

#include <fmt/format.h>

#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <string_view>

namespace {

void PrintTurn(const match::Game& game)
{
    const match::TurnRecord& turn = game.History().back();
    const engine::FixedVector2 ball = game.GetBall()->Position();
    const auto holder = game.GetPlayerWithBallPossession();
    fmt::print("turn {:2}  {:016X}  {:4} steps  {:3} draws  ball {:5.2f} {:5.2f} {:5}  {}:{}\n",
        game.History().size(), turn.Hash, turn.Steps, turn.Draws, static_cast<double>(ball.X),
        static_cast<double>(ball.Y), holder ? holder->Id().Value() : "loose", game.GetTeams()[0]->Goals,
        game.GetTeams()[1]->Goals);
}

void PlayOne(int seed)
{
    match::EmptyStadium stadium;
    const engine::Ref<match::Game> game = stadium.NewGame(match::SampleRecord({.Seed = seed}), "home");
    game->SetPlanner(match::Side::User, match::MakeScriptedSide(seed));
    game->SetPlanner(match::Side::Opponent, match::MakeScriptedSide(seed));
    match::PlayToEnd(*game, [&] { PrintTurn(*game); });
    fmt::print("{}\n", engine::NameOf(game->Result()->Winner));
}

void PrintFigures(const std::string& name, match::SeriesFigures figures)
{
    using enum match::Deed;
    const auto each = [&](int sum) { return static_cast<double>(sum) / figures.Matches; };
    const auto percent = [](int part, int whole) { return 100.0 * part / std::max(whole, 1); };
    std::map<match::Deed, int>& deeds = figures.Deeds;
    fmt::print("{:25}{:4.0f}{:6.0f}{:5.0f}{:6.1f}{:6.1f}{:6.1f}{:7.1f}{:5.0f}%{:8.1f}{:7.1f}{:5.0f}%{:6.1f}{:"
               "5}{:8}\n",
        name, 100 * each(figures.Won), 100 * each(figures.Drawn), 100 * each(figures.Lost),
        each(figures.Goals), each(deeds[Shot]), each(deeds[Save]), each(deeds[Pass]),
        percent(deeds[PassCompleted], deeds[Pass]), each(deeds[TackleWon]), each(deeds[ThrowIn]),
        percent(figures.TurnsInPossession, figures.TurnsWithHolder), each(figures.Turns), figures.LongestLull,
        figures.LongestTurn);
    std::fflush(stdout);
}

// The matches are shared among the pairings whose names contain the text.
void PlayMany(int matches, std::string_view text)
{
    std::vector<match::Pairing> pairings = match::StandardPairings();
    std::erase_if(
        pairings, [&](const auto& pairing) { return pairing.Name.find(text) == std::string::npos; });
    if (pairings.empty())
        throw engine::ArgumentError("no pairing has such a name");
    const int each = std::max(matches / static_cast<int>(pairings.size()), 1);
    fmt::print(
        "{} matches each. Results in percent and the ball are the first side's; a lull is in turns.\n", each);
    fmt::print(
        "{:25} won drawn lost goals shots saves passes reach tackles throws  ball turns lull longest\n", "");

    match::EmptyStadium stadium;
    int64_t steps = 0;
    for (const match::Pairing& pairing : pairings) {
        const match::SeriesFigures figures = match::PlaySeries(stadium, pairing, each);
        PrintFigures(pairing.Name, figures);
        steps += figures.Steps;
    }
    const double seconds = static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
    fmt::print("{:.1f} s of processor time, {:.2f} us a step\n", seconds,
        1e6 * seconds / static_cast<double>(steps));
}

}

int main(int count, char** arguments)
{
    const bool isMany = count > 1 && arguments[1] == std::string_view("--many");
    if (isMany ? count != 3 && count != 4 : count != 2) {
        std::fputs("usage: touchline-match SEED | --many MATCHES [PART OF A PAIRING'S NAME]\n", stderr);
        return 2;
    }
    const auto play = [&] {
        if (isMany)
            PlayMany(std::atoi(arguments[2]), count == 4 ? arguments[3] : "");
        else
            PlayOne(std::atoi(arguments[1]));
    };
    return engine::Guard(play) ? 0 : 1;
}
