#pragma once

#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "park/paths/IActionSpot.h"

namespace park {

// Something that an agent holds at a spot, such as the spot itself or a place in its queue. It is given up by
// End, or when the last copy goes. Callbacks of jobs carry the copies, so jobs that are dropped give it up
// too.
using Claim = engine::Ref<engine::Subscription>;

inline Claim MakeClaim(std::function<void()> giveUp)
{
    return engine::MakeRef<engine::Subscription>(std::move(giveUp));
}

// The spot is occupied for as long as the claim lasts.
inline Claim Occupy(engine::Handle<IActionSpot> spot)
{
    spot->Occupy();
    return MakeClaim([spot] {
        if (spot)
            spot->UnOccupy();
    });
}

// Occupies or frees all of them, whoever has a claim.
inline void SetOccupied(const ActionSpotList& spots, bool isOccupied)
{
    for (const auto& spot : spots) {
        if (spot && isOccupied)
            spot->Occupy();
        else if (spot)
            spot->UnOccupy();
    }
}

// Returns a callback that calls `first`, unless that is empty, and then gives up the claim.
inline std::function<void()> EndingWith(const Claim& claim, std::function<void()> first = nullptr)
{
    return [claim, first = std::move(first)] {
        if (first)
            first();
        claim->End();
    };
}

}
