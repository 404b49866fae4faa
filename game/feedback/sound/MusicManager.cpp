#include "engine/movement/Tween.h"
#include "engine/sound/SoundMixer.h"
#include "feedback/sound/AudioSources.h"

#include <cmath>

namespace feedback {
namespace {

constexpr const char* kMusicVolume = "MusicVolume";
constexpr float kSilence = 80; // Decibels below the full volume.
// Music is often asked for in the long frame that loads a screen, and it must not be lost for that.
constexpr float kLoopDelay = 10;

class MusicManager final : public IMusicManager {
public:
    explicit MusicManager(core::Service<ISoundManager> sounds)
        : _sounds(sounds)
    {
    }

    std::string SetSoundLoop(const std::string& name, float fadeSpeed, bool loop) override
    {
        _currentLoop = name;
        return SetLoop(_loopSource, name, fadeSpeed, loop);
    }

    std::string SetAtmoLoop(const std::string& name, float fadeSpeed) override
    {
        return SetLoop(_atmoLoopSource, name, fadeSpeed, true);
    }

    void StopMusicLoop() override
    {
        _currentLoop.clear();
        if (_loopSource)
            _loopSource->StopSound();
    }

    void StopAmbientLoop() override
    {
        if (_atmoLoopSource)
            _atmoLoopSource->StopSound();
    }

    std::string GetCurrentSoundLoop() const override { return _currentLoop; }

    float MusicVolume() const override { return engine::SoundMixer::Main().Get(kMusicVolume); }

    void SetMusicVolume(float decibels) override
    {
        _currentFade.Cancel();
        _loopDefaultVolume = decibels;
        engine::SoundMixer::Main().Set(kMusicVolume, decibels);
    }

    void FadeVolume(Fade direction, float seconds) override
    {
        const float lowered = direction == Fade::Out ? (kSilence - std::abs(_loopDefaultVolume)) / 3 : 0;
        _currentFade.Cancel();
        _currentFade =
            engine::Tween::Value(_loopSource->GetObject(), MusicVolume(), _loopDefaultVolume - lowered,
                seconds, [](float decibels) { engine::SoundMixer::Main().Set(kMusicVolume, decibels); });
    }

    void SetSources(FadingAudioSource& music, FadingAudioSource& ambient) override
    {
        _loopSource = &music;
        _atmoLoopSource = &ambient;
    }

private:
    std::string SetLoop(
        engine::Handle<FadingAudioSource> source, const std::string& name, float fadeSpeed, bool loop)
    {
        if (!source)
            return {};
        source->FadeSpeed = fadeSpeed;
        _sounds->PlaySound(
            name, {.MaxDelay = kLoopDelay, .Source = source, .IgnoreAlreadyPlaying = true, .Loop = loop});
        return source->ClipName();
    }

    core::Service<ISoundManager> _sounds;
    engine::Handle<FadingAudioSource> _loopSource, _atmoLoopSource;
    std::string _currentLoop;
    float _loopDefaultVolume = 0;
    engine::Tween _currentFade;
};

}

std::unique_ptr<IMusicManager> MakeMusicManager(core::Service<ISoundManager> sounds)
{
    return std::make_unique<MusicManager>(sounds);
}

}
