#pragma once

#include "match/GameTeam.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace match {
class EmptyStadium;
}

// Many matches of the computer against itself, to judge rules and data by their figures.
namespace devtools {

// Two kinds of sides that meet again and again.
struct Pairing {
    // A side whose footballers all have the same value in every stat.
    struct EvenSide {
        int Stats = 0;
        int Difficulty = 0;
    };

    std::string Name;
    std::string TemplateId;
    // The two play at home in turn, because only the away side sees the other's plan.
    EvenSide First{}, Second{};
    // If set, the first side is a new club with that much experience, played at home as a beginner would, and
    // the second one is whom the game invents for it.
    std::optional<int64_t> NewClubXp{};
};

// Returns the pairings by which the game is balanced.
std::vector<Pairing> StandardPairings();

// The sums over a series. Wins, losses and possession are the first side's, all else is of both together.
struct SeriesFigures {
    int Matches = 0, Won = 0, Drawn = 0, Lost = 0;
    int Goals = 0;
    int Turns = 0;
    int TurnsWithHolder = 0, TurnsInPossession = 0; // counted at their ends
    int LongestLull = 0; // The most turns in a row without a deed, a goal or a change of the ball's holder.
    int LongestTurn = 0; // steps
    int64_t Steps = 0;
    std::map<match::Deed, int> Deeds;
};

// The same pairing always gives the same figures. A match that hangs throws.
SeriesFigures PlaySeries(match::EmptyStadium& stadium, const Pairing& pairing, int matches);

}
