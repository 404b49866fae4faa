#pragma once

#include "engine/base/Ref.h"
#include "engine/physics/FixedRandom.h"

#include <cstdint>
#include <vector>

namespace club {
struct VOGameTeam;
struct VOPlayer;
}

// The clubs that the computer plays. They are invented on this device and draw none of the random numbers
// that the server repeats.
namespace match_flow {

struct VOGame;
struct VOGameTemplate;

// All that a match against the computer needs to begin. The player's side is at home.
struct OfflineGame {
    engine::Ref<VOGame> Record;
    int Difficulty = 0;
};

// Invents an opponent for the player's lineup. It needs the services of the club and its looks.
OfflineGame CreateOfflineGame(const VOGameTemplate& gameTemplate);

// Returns the record of the lesson, which is the same in all that decides: the weakest opponent, and seed 1.
engine::Ref<VOGame> CreateTutorialGame(const VOGameTemplate& gameTemplate);

struct OpponentRating {
    int Strength = 0; // The stats of all six footballers together.
    int Difficulty = 0;
};

// A league sets its own measure. Otherwise the opponent is as strong as the lineup, except in the trainings
// of a club without any experience.
OpponentRating RateOpponent(
    const VOGameTemplate& gameTemplate, const club::VOGameTeam& lineup, int64_t userXp);

// Returns six footballers of about that strength, the keeper first. They have neither names nor looks.
std::vector<engine::Ref<club::VOPlayer>> RollPlayers(int strength, engine::FixedRandom& random);

// Deals the points out at random, then tops all stats up once. What is left after that is dropped.
std::vector<int> RollStats(
    int pointsToDistribute, int statsAmount, int minStat, int maxStat, engine::FixedRandom& random);

}
