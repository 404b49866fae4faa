/*
 * Plays a clip by reckoning its position from the clock, and tells the device only what changes.
 * Begin notes a position, the time and the tone, and the present position follows from these at
 * the tone's pitch. LateUpdate measures the distance to the listener, works out the tone anew and,
 * where it differs, starts the reckoning afresh from the position reached. A sound that FadeOut
 * has let go runs on as a second voice with its own tone, beside whatever is played next.
 */
#include "engine/sound/SoundSource.h"

#include "engine/base/Clock.h"
#include "engine/scene/Object.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {
namespace {

constexpr float kFadeSeconds = 0.3f; // from the full volume

}

const Table SoundSource::kTable = Describe<SoundSource, Component>("SoundSource",
    {
        {"Clip", &SoundSource::Clip},
        {"Group", &SoundSource::Group},
        {"Loop", &SoundSource::Loop},
        {"Volume", &SoundSource::Volume},
        {"Pitch", &SoundSource::Pitch},
        {"Place", &SoundSource::Place},
    },
    {
        {"Play", &SoundSource::Play},
        {"Stop", &SoundSource::Stop},
    });

void SoundSource::Play()
{
    Stop();
    // Not IsActiveAndEnabled: a neighbour may start it while the object is being shown.
    if (!Clip.Get() || !IsEnabled() || !GetObject().IsActive())
        return;
    _playing = Clip.Get();
    Begin(0);
}

void SoundSource::Stop()
{
    if (SoundDevice* device = SoundDevice::Find(); device && _playing)
        device->Stop(_voice);
    _playing = nullptr;
}

void SoundSource::FadeOut()
{
    // There is room for one fading voice, so an earlier one that still dies away is cut off here.
    EndFading();
    if (_playing) {
        _fading = _voice;
        _fadingTone = _tone;
    }
    _playing = nullptr;
}

void SoundSource::EndFading()
{
    if (SoundDevice* device = SoundDevice::Find(); device && _fading)
        device->Stop(_fading);
    _fading = 0;
}

void SoundSource::Disabled()
{
    Stop();
    EndFading();
}

double SoundSource::Time() const { return IsPlaying() ? std::fmod(Position(), _playing->Length()) : 0; }

void SoundSource::SetTime(double seconds)
{
    if (!IsPlaying())
        return;
    if (SoundDevice* device = SoundDevice::Find())
        device->Stop(_voice);
    Begin(std::clamp(seconds, 0.0, _playing->Length()));
}

void SoundSource::LateUpdate(float seconds)
{
    if (_fading) {
        // The rate is fixed, so a sound at gain 0.5 is gone after 0.15 seconds.
        _fadingTone.Gain -= seconds / kFadeSeconds;
        if (SoundDevice* device = SoundDevice::Find(); device && _fadingTone.Gain > 0)
            device->Change(_fading, _fadingTone);
        else
            EndFading();
    }

    const std::optional<glm::vec3> place = FromListener();
    const std::optional<float> before =
        std::exchange(_distance, place ? std::optional(glm::length(*place)) : std::nullopt);
    // Needs a distance from two calls in a row: in the first one with a place the speed is 0. It
    // must be set before CurrentTone, which takes the pitch from it.
    _speedAway = before && _distance && seconds > 0 ? (*_distance - *before) / seconds : 0;
    if (!IsPlaying())
        return;
    const SoundDevice::Tone tone = CurrentTone();
    if (tone == _tone)
        return;
    // The position is taken with the old time and tone before both are replaced. Two seconds
    // played at pitch 1 would otherwise count as four once the pitch is 2. Time also drops the
    // finished rounds, so a loop that is switched off still plays its present round to the end.
    _from = Time();
    _since = Clock::Current().Seconds();
    _tone = tone;
    if (SoundDevice* device = SoundDevice::Find())
        device->Change(_voice, tone);
}

double SoundSource::Position() const { return _from + (Clock::Current().Seconds() - _since) * _tone.Pitch; }

std::optional<glm::vec3> SoundSource::FromListener() const
{
    if (Place.SpatialBlend <= 0 || SoundListener::All().empty())
        return std::nullopt;
    const engine::Transform& ears = SoundListener::All().back()->Transform();
    return glm::inverse(ears.Rotation()) * (Transform().Position() - ears.Position());
}

SoundDevice::Tone SoundSource::CurrentTone() const
{
    SoundDevice::Tone tone{std::clamp(Volume, 0.f, 1.f) * SoundMixer::Main().Gain(Group), Pitch, Loop};
    if (const std::optional<glm::vec3> place = FromListener()) {
        const float distance = glm::length(*place);
        tone.Gain *= Place.GainAt(distance);
        tone.Pitch *= Place.PitchAt(_speedAway);
        // A source 3 to the right and 4 ahead is at distance 5 and gets a pan of 0.6 when wholly
        // spatial.
        tone.Pan = distance > 0 ? std::clamp(place->x / distance * Place.SpatialBlend, -1.f, 1.f) : 0;
    }
    tone.Pitch = std::clamp(tone.Pitch, 0.1f, 10.f);
    return tone;
}

void SoundSource::Begin(double seconds)
{
    _from = seconds;
    _since = Clock::Current().Seconds();
    _tone = CurrentTone();
    SoundDevice* device = SoundDevice::Find();
    _voice = device && IsPlaying() ? device->Play(_playing, seconds, _tone) : 0; // set to its end: silent
}

}
