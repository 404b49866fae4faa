#pragma once

#include "engine/base/Enum.h"

#include <array>
#include <string_view>

namespace engine {

// What is turned up and down together. All are part of Master, the ambience of SFX too.
NAMED_ENUM(SoundGroup, Master, SFX, Music, Ambience)

// How loud each group is. Volumes are in decibels: 0 is full, -80 silent.
class SoundMixer {
public:
    // What all sources play through.
    static SoundMixer& Main();

    // A group's volume as the player sets it: "MasterVolume", "SFXVolume", "MusicVolume", "AmbienceVolume".
    void Set(std::string_view parameter, float decibels);
    float Get(std::string_view parameter) const;

    // Moods of a match, "Standard", "Medium" and "Maximum", bring the ambience to the fore and push the music
    // back. May be asked for in every step: nothing happens while it is on its way there already.
    void TransitionTo(std::string_view snapshot, float seconds);

    // What a group's sounds are multiplied with now.
    float Gain(SoundGroup group) const;

private:
    using Volumes = std::array<float, 4>;

    Volumes Mood() const;

    Volumes _set{};
    Volumes _from{}; // the mood that the transition started with
    size_t _snapshot = 0;
    double _start = 0, _seconds = 0;
};

}
