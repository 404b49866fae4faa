/*
 * Turns the distance and the speed of a source into factors for its volume and pitch, both
 * weakened by how far the sound is spatial.
 */
#include "engine/sound/SoundPlace.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float kSpeedOfSound = 343; // units a second
constexpr float kLeastDistance = 0.01f;

}

const Table SoundPlace::kTable = Describe<SoundPlace>("SoundPlace",
    {
        {"SpatialBlend", &SoundPlace::SpatialBlend},
        {"RolloffMode", &SoundPlace::RolloffMode},
        {"MinDistance", &SoundPlace::MinDistance},
        {"MaxDistance", &SoundPlace::MaxDistance},
        {"DopplerLevel", &SoundPlace::DopplerLevel},
    });

const Table SoundListener::kTable = Describe<SoundListener, Component>("SoundListener");

float SoundPlace::GainAt(float distance) const
{
    // Keeps `least` above 0 and `most` above `least`, so neither division below can be by zero,
    // whatever the fields hold.
    const float least = std::max(MinDistance, kLeastDistance),
                most = std::max(MaxDistance, least + kLeastDistance);
    distance = std::clamp(distance, least, most);
    const float gain =
        RolloffMode == RolloffMode::Linear ? (most - distance) / (most - least) : least / distance;
    return std::lerp(1.f, gain, std::clamp(SpatialBlend, 0.f, 1.f));
}

float SoundPlace::PitchAt(float speed) const
{
    const float felt = speed * DopplerLevel * std::clamp(SpatialBlend, 0.f, 1.f);
    // The clamp bounds the pitch: 343 / 171.5 = 2 when approaching fast, 343 / 686 = 0.5 when
    // leaving fast.
    return kSpeedOfSound / (kSpeedOfSound + std::clamp(felt, -kSpeedOfSound / 2, kSpeedOfSound));
}

}
