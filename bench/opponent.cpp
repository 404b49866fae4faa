// The computer's plan for one turn, with the ball at the feet of either side.

#include "devtools/matches/SampleMatch.h"
#include "match/EmptyStadium.h"
#include "match/Game.h"
#include "match/opponent/GameKI.h"

#include <benchmark/benchmark.h>

namespace {

void PlanATurn(benchmark::State& state, const char* holder)
{
    match::EmptyStadium stadium;
    const engine::Ref<match::Game> game = stadium.NewGame(devtools::SampleRecord({.Seed = 1}), "home");
    match::PlayUntilPlanning(*game);
    game->ChangeBallPossession(game->GetPlayer(holder));
    match::GameKI computer(9, 1);
    for (auto _ : state)
        benchmark::DoNotOptimize(computer.CreateOpponentActions(*game, game->OpponentTeam()));
}
BENCHMARK_CAPTURE(PlanATurn, attack, "away4");
BENCHMARK_CAPTURE(PlanATurn, defence, "home4");

}

BENCHMARK_MAIN();
