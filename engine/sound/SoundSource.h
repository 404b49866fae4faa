#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundMixer.h"
#include "engine/sound/SoundPlace.h"

#include <glm/vec3.hpp>
#include <optional>

namespace engine {

// Plays one clip at a time. It goes by the clock, whether it is heard or not: a clip ends after its length
// also where there is no sound device. Silent while its object is hidden or it is disabled.
class SoundSource : public Component {
public:
    Asset<SoundClip> Clip; // a change is heard from the next Play on
    SoundGroup Group = SoundGroup::SFX;
    bool Loop = false;
    float Volume = 1; // 0 to 1
    float Pitch = 1; // 2: twice as fast and an octave higher
    SoundPlace Place; // Its object says where that is.

    void Play(); // from the start
    void Stop();
    void FadeOut(); // Stops it as well, but what is heard dies away within a third of a second.
    bool IsPlaying() const { return _playing && (_tone.Loops || Position() < _playing->Length()); }

    const SoundDevice::Tone& Heard() const { return _tone; } // Returns how it sounds while it plays.
    double Time() const; // seconds into the clip, 0 when nothing plays
    void SetTime(double seconds);

    void LateUpdate(float) override;
    void Disabled() override;

    static const Table kTable;

private:
    double Position() const; // seconds of the clip since its start, all rounds of a loop
    std::optional<glm::vec3>
    FromListener() const; // in the listener's space; nothing for a sound without a place
    SoundDevice::Tone CurrentTone() const;
    void Begin(double seconds);
    void EndFading();

    Ref<SoundClip> _playing;
    SoundDevice::Voice _voice = 0;
    SoundDevice::Tone _tone;
    SoundDevice::Voice _fading = 0; // what FadeOut has left, at this volume
    SoundDevice::Tone _fadingTone;
    std::optional<float> _distance; // from the listener, in the last frame
    float _speedAway = 0;
    double _from = 0, _since = 0; // where in the clip it was at that time of the clock
};

}
