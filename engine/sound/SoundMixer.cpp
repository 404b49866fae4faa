/*
 * Works out the factor that a group's sounds are multiplied with from two sets of decibels: those
 * set by parameter name and those of the current snapshot. A transition is not stepped from frame
 * to frame. TransitionTo notes the volumes it leaves, the time and the duration, and Mood works
 * out the present volumes from the clock whenever Gain asks.
 */
#include "engine/sound/SoundMixer.h"

#include "engine/base/Clock.h"
#include "engine/base/Errors.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float kSilent = -80;

struct Snapshot {
    std::string_view Name;
    std::array<float, 4> Volumes; // by SoundGroup
};

constexpr Snapshot kSnapshots[] = {
    {"Standard", {0, 0, 0, -9}},
    {"Medium", {0, 0, -2, -5}},
    {"Maximum", {0, 0, -6, 0}},
};

size_t GroupOf(std::string_view parameter)
{
    for (const SoundGroup group : AllOf<SoundGroup>()) {
        if (parameter == NameOf(group) + "Volume")
            return static_cast<size_t>(group);
    }
    throw ArgumentError(fmt::format("the mixer has no parameter \"{}\"", parameter));
}

float Factor(float decibels)
{
    // From -80 down the result is exactly 0 and not merely small, and above 20 it stays at 10. In
    // between, -6 gives 10^(-0.3), about 0.5.
    return decibels > kSilent ? std::pow(10.f, std::min(decibels, 20.f) / 20) : 0;
}

}

SoundMixer& SoundMixer::Main()
{
    static SoundMixer mixer;
    return mixer;
}

void SoundMixer::Set(std::string_view parameter, float decibels) { _set[GroupOf(parameter)] = decibels; }

float SoundMixer::Get(std::string_view parameter) const { return _set[GroupOf(parameter)]; }

void SoundMixer::TransitionTo(std::string_view snapshot, float seconds)
{
    if (kSnapshots[_snapshot].Name == snapshot)
        return;
    const auto* next = std::ranges::find(kSnapshots, snapshot, &Snapshot::Name);
    if (next == std::end(kSnapshots))
        throw ArgumentError(fmt::format("the mixer has no snapshot \"{}\"", snapshot));
    // Mood depends on the three members set below, so it is asked first. A transition that is
    // interrupted halfway then goes on from the volumes it had reached, without a jump.
    _from = Mood();
    _snapshot = static_cast<size_t>(next - kSnapshots);
    _start = Clock::Current().Seconds();
    _seconds = seconds;
}

SoundMixer::Volumes SoundMixer::Mood() const
{
    Volumes volumes = kSnapshots[_snapshot].Volumes;
    const double gone = Clock::Current().Seconds() - _start;
    // A duration of 0 never gets in here, so the snapshot holds at once and nothing is divided by
    // zero.
    if (gone < _seconds) {
        const auto share = static_cast<float>(std::max(gone, 0.0) / _seconds);
        for (size_t i = 0; i < volumes.size(); ++i)
            volumes[i] = std::lerp(_from[i], volumes[i], share);
    }
    return volumes;
}

float SoundMixer::Gain(SoundGroup group) const
{
    const Volumes mood = Mood();
    const auto own = [&](SoundGroup one) {
        const auto i = static_cast<size_t>(one);
        return Factor(_set.at(i)) * Factor(mood.at(i));
    };
    float gain = own(SoundGroup::Master);
    if (group == SoundGroup::Ambience)
        gain *= own(SoundGroup::SFX);
    return group == SoundGroup::Master ? gain : gain * own(group);
}

}
