// A match without drawing must run at least 1,000 times as fast as it is watched, and a step in which nothing
// happens but running must not allocate.
#include "Allocations.h"
#include "devtools/matches/SampleMatch.h"
#include "match/EmptyStadium.h"
#include "match/actions/PlayerMoveInput.h"

#include <benchmark/benchmark.h>

namespace match {
namespace {

void WholeMatch(benchmark::State& state)
{
    EmptyStadium stadium;
    int seed = 0;
    double steps = 0;
    for (auto _ : state) {
        const engine::Ref<Game> game = stadium.NewGame(devtools::SampleRecord({.Seed = ++seed}), "home");
        game->SetPlanner(Side::User, devtools::MakeScriptedSide(seed));
        game->SetPlanner(Side::Opponent, devtools::MakeScriptedSide(seed));
        steps += PlayToEnd(*game);
    }
    state.counters["steps"] = {steps, benchmark::Counter::kIsRate};
    state.counters["watched seconds"] = {steps / kStepsPerSecond, benchmark::Counter::kIsRate};
}

// The home side runs across the pitch, one of them with the ball.
void FortyRunningSteps(benchmark::State& state)
{
    EmptyStadium stadium;
    for (auto _ : state) {
        state.PauseTiming();
        const engine::Ref<Game> game = stadium.NewGame(devtools::SampleRecord({.HomeStats = 10}), "home");
        PlayUntilPlanning(*game);
        for (const auto& player : game->GetEntitesForTeam(game->UserTeam())) {
            const auto run = engine::MakeRef<PlayerMoveInput>(*player);
            run->SetMove(player->Position(), player->Position() + FixedVector2{6, 0});
            player->SetInput(run);
        }
        game->EndOwnTurn();
        for (int step = 0; step < 5; ++step)
            game->Update();
        state.ResumeTiming();

        const long before = allocations;
        for (int step = 0; step < 40; ++step)
            game->Update();
        if (allocations != before)
            state.SkipWithError("a step allocated");
    }
}

BENCHMARK(WholeMatch)->Unit(benchmark::kMillisecond)->Iterations(200);
BENCHMARK(FortyRunningSteps)->Unit(benchmark::kMicrosecond)->Iterations(200);

}
}

BENCHMARK_MAIN();
