#pragma once

#include "engine/base/Enum.h"
#include "engine/scene/ActiveList.h"

namespace engine {

// How a sound fades between its least and its greatest distance: as one over the distance, or evenly to
// nothing.
NAMED_ENUM(RolloffMode, Logarithmic, Linear)

// How much it matters where a sound is.
struct SoundPlace {
    float SpatialBlend = 0; // At 0 it is heard everywhere alike, at 1 wholly from its place.
    engine::RolloffMode RolloffMode{};
    float MinDistance = 1, MaxDistance = 500; // Nearer than the first it is at its loudest.
    float DopplerLevel = 1; // 0: its speed leaves its pitch alone

    // These return what the volume and the pitch are multiplied with. The speed is that at which it goes
    // away.
    float GainAt(float distance) const;
    float PitchAt(float speed) const;

    static const Table kTable;
};

// The ears in the world, mostly beside the camera. While there are none, no sound has a place.
class SoundListener final : public ActiveList<SoundListener> {
public:
    static const Table kTable;
};

}
