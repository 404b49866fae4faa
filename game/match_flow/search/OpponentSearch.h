#pragma once

#include "engine/base/Ref.h"

namespace model {
struct Club;
}

namespace match_flow {

struct VOGameTemplate;

// The search for an opponent while nobody else is online. It goes in cycles, and after some of them the
// computer steps in: the later, the more often it has done so today, and never beyond the day's cap.
class OpponentSearch {
public:
    explicit OpponentSearch(engine::Ref<VOGameTemplate> gameTemplate)
        : GameTemplate(std::move(gameTemplate))
    {
    }

    // Lets so many seconds pass, and returns whether the computer steps in now.
    bool Advance(const model::Club& club, float seconds);

    const engine::Ref<VOGameTemplate> GameTemplate;

private:
    int CyclesBeforeComputer(const model::Club& club) const;

    int _cycle = 0; // the next one
    float _untilNextCycle = 0; // seconds
    float _searched = 0; // seconds
};

}
