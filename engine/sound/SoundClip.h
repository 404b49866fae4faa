#pragma once

#include "engine/base/Asset.h"

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// A sound or a piece of music, decoded: short enough to be kept whole.
struct SoundClip {
    std::string Name;
    int Channels = 1; // 1 or 2
    int Rate = 0; // samples a second
    std::vector<int16_t> Samples; // of all channels in turn

    double Length() const { return static_cast<double>(Samples.size()) / Channels / Rate; } // seconds

    // From content/sounds/NAME.ogg, kept from then on. Empty when there is none; a damaged one throws.
    static Ref<SoundClip> Load(const std::string& name);
    static bool Exists(const std::string& name);
    static Ref<SoundClip> FromOgg(std::string_view ogg, std::string name);
};

}
