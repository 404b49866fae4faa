#pragma once

#include "engine/base/Asset.h"

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// A sound or a piece of music. A short one is kept decoded; a long one is kept as its file, which the device
// decodes while it plays.
struct SoundClip {
    std::string Name;
    int Channels = 1; // 1 or 2
    int Rate = 0; // samples a second
    int64_t Frames = 0; // samples of one channel
    std::vector<int16_t> Samples; // of a short one, all channels in turn
    std::string Ogg; // of a long one

    double Length() const { return static_cast<double>(Frames) / Rate; } // seconds

    // From content/sounds/NAME.ogg, kept from then on. Empty when there is none; a damaged one throws.
    static Ref<SoundClip> Load(const std::string& name);
    static bool Exists(const std::string& name);
    static Ref<SoundClip> FromOgg(std::string_view ogg, std::string name);
};

}
