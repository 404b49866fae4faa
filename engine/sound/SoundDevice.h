#pragma once

#include "engine/base/Ref.h"

#include <cstdint>
#include <memory>

namespace engine {

struct SoundClip;

// The loudspeakers. Without one, or where the machine has none, sources play in silence: their time goes on.
class SoundDevice {
public:
    enum class Libraries { Silent, Talkative }; // whether they may print why there is no sound

    explicit SoundDevice(Libraries libraries = Libraries::Talkative);
    ~SoundDevice();
    SoundDevice(const SoundDevice&) = delete;
    SoundDevice& operator=(const SoundDevice&) = delete;

    static SoundDevice* Find(); // null when there is none

    struct Tone {
        float Gain = 1, Pitch = 1;
        bool Loops = false;
        float Pan = 0; // from -1 at the left to 1 at the right; a clip of two channels ignores it
        bool operator==(const Tone&) const = default;
    };

    // A sound that is heard until it ends or is stopped; what has ended may be changed and stopped too.
    using Voice = uint32_t;
    Voice Play(const Ref<SoundClip>& clip, double fromSeconds, const Tone& tone);
    void Change(Voice voice, const Tone& tone);
    void Stop(Voice voice);

private:
    struct Card;
    std::unique_ptr<Card> _card; // null: silent
};

}
