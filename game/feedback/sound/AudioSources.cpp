#include "feedback/sound/AudioSources.h"

#include "engine/scene/Object.h"
#include "feedback/sound/Sounds.h"

#include <algorithm>
#include <vector>

namespace feedback {

const engine::Table SimpleAudioSource::kTable =
    engine::Describe<SimpleAudioSource, engine::Component>("SimpleAudioSource");

engine::SoundSource& SimpleAudioSource::Source() const
{
    return *engine::Handle(GetObject().Get<engine::SoundSource>());
}

void SimpleAudioSource::PlaySound(const engine::Ref<engine::SoundClip>& sound, bool loop)
{
    Source().Clip = sound;
    Source().Loop = loop;
    Source().Play();
}

std::string SimpleAudioSource::ClipName() const { return Source().Clip ? Source().Clip->Name : ""; }

const engine::Table FadingAudioSource::kTable =
    engine::Describe<FadingAudioSource, SimpleAudioSource>("FadingAudioSource",
        {
            {"FadeOutThreshold", &FadingAudioSource::FadeOutThreshold},
            {"FadeSpeed", &FadingAudioSource::FadeSpeed},
            {"MaxVolume", &FadingAudioSource::MaxVolume},
        });

void FadingAudioSource::Fade(const engine::Ref<engine::SoundClip>& sound, float volume, bool loop)
{
    if (!sound)
        return;
    _nextClip = sound;
    _nextClipLoop = loop;
    _nextClipVolume = std::min(volume, MaxVolume);
    if (IsPlaying())
        _fadeState = FadeState::FadingOut;
    else
        FadeToNextClip();
}

void FadingAudioSource::FadeToNextClip()
{
    KeepPlace();
    _fadeState = FadeState::FadingIn;
    SimpleAudioSource::PlaySound(_nextClip, _nextClipLoop);
    if (_nextClipLoop && _places.contains(_nextClip->Name))
        Source().SetTime(_places[_nextClip->Name]);
}

void FadingAudioSource::StopSound()
{
    KeepPlace();
    SimpleAudioSource::StopSound();
}

void FadingAudioSource::KeepPlace()
{
    if (IsPlaying())
        _places[ClipName()] = Source().Time();
}

void FadingAudioSource::Play()
{
    if (_nextClip && !IsPlaying())
        FadeToNextClip();
}

void FadingAudioSource::Stop()
{
    StopSound();
    _fadeState = FadeState::None;
}

void FadingAudioSource::Update(float seconds)
{
    float& volume = Source().Volume;
    switch (_fadeState) {
    case FadeState::FadingOut:
        if (volume > FadeOutThreshold)
            volume = std::max(volume - FadeSpeed * seconds, 0.f);
        else
            FadeToNextClip();
        break;
    case FadeState::FadingIn:
        volume = std::min(volume + FadeSpeed * seconds, _nextClipVolume);
        if (volume == _nextClipVolume)
            _fadeState = FadeState::None;
        break;
    case FadeState::None:
        break;
    }
}

namespace {

// Hands the sources of the start scene to the two managers.
class SoundConfig final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Created() override
    {
        for (SimpleAudioSource* source : _defaultAudioSources->GetAllBelow<SimpleAudioSource>())
            _sounds->RegisterDefaultAudioSource(source);
        _music->SetSources(*_musicAudioSource, *_ambientLoopAudioSource);
    }

    engine::Handle<engine::Object> _defaultAudioSources; // Their parent.
    engine::Handle<FadingAudioSource> _musicAudioSource, _ambientLoopAudioSource;
    core::EnsuredService<ISoundManager> _sounds;
    core::EnsuredService<IMusicManager> _music;
};

const engine::Table SoundConfig::kTable = engine::Describe<SoundConfig, engine::Component>("SoundConfig",
    {
        {"DefaultAudioSources", &SoundConfig::_defaultAudioSources},
        {"MusicAudioSource", &SoundConfig::_musicAudioSource},
        {"AmbientLoopAudioSource", &SoundConfig::_ambientLoopAudioSource},
    });

// Plays its sound when a control or a clip calls it.
class PlayUISound final : public engine::Component {
public:
    void PlaySound() { Sounds::PlaySound(_sound); }

    static const engine::Table kTable;

private:
    std::string _sound;
};

const engine::Table PlayUISound::kTable = engine::Describe<PlayUISound, engine::Component>(
    "PlayUISound", {{"Sound", &PlayUISound::_sound}}, {{"PlaySound", &PlayUISound::PlaySound}});

}
}
