#pragma once

#include "match/IGameKI.h"
#include "model/core/MongoId.h"

namespace match_flow {
struct VOGame;
}

// Made-up matches for tests, tools and pictures.
namespace devtools {

struct SampleOptions {
    int Seed = 0;
    core::MongoId UserId = "home"; // The owner of the home side; that of the other is "away".
    int HomeStats = 4, AwayStats = 4; // The value of every stat of every footballer.
};

// Returns an offline training match between a blue and a red side. Their footballers have the ids "home0" to
// "away5".
engine::Ref<match_flow::VOGame> SampleRecord(const SampleOptions& options);

// Returns a side that plays simple football with random, legal plans. They depend on the seed, the turn and
// the places of the pieces alone, so that two clients get the same ones.
engine::Ref<match::IGameKI> MakeScriptedSide(int seed);

}
