#include "engine/base/Log.h"
#include "match/EmptyStadium.h"
#include "match/SampleMatch.h"
#include "match/pieces/BallBehaviourModule.h"
#include "model/match_flow/GameResult.h"

#include <fmt/format.h>

#include <cstdio>
#include <cstdlib>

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

}

int main(int count, char** arguments)
{
    if (count != 2) {
        std::fputs("usage: touchline-match SEED\n", stderr);
        return 2;
    }
    return engine::Guard([&] { PlayOne(std::atoi(arguments[1])); }) ? 0 : 1;
}
