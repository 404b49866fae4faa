#pragma once

#include "feedback/sound/SoundManager.h"

#include <string>
#include <utility>
#include <vector>

namespace test {

// Notes the sounds that are asked for.
struct HeardSounds final : feedback::ISoundManager {
    void PlaySound(const std::string& name, const feedback::PlayOptions&) override { Played.push_back(name); }
    void StopSound(const std::string&, engine::Handle<feedback::IAudioSource>) override { }
    void RegisterDefaultAudioSource(engine::Handle<feedback::IAudioSource>) override { }

    std::vector<std::string> Played;
};

// Notes the loops that should play.
struct HeardMusic final : feedback::IMusicManager {
    std::string SetSoundLoop(const std::string& name, float, bool) override
    {
        return std::exchange(Playing, name);
    }
    std::string SetAtmoLoop(const std::string& name, float) override { return std::exchange(Ambience, name); }
    void StopMusicLoop() override { Playing.clear(); }
    void StopAmbientLoop() override { Ambience.clear(); }
    std::string GetCurrentSoundLoop() const override { return Playing; }
    float MusicVolume() const override { return Volume; }
    void SetMusicVolume(float decibels) override { Volume = decibels; }
    void FadeVolume(Fade, float) override { }
    void SetSources(feedback::FadingAudioSource&, feedback::FadingAudioSource&) override { }

    std::string Playing, Ambience;
    float Volume = 0;
};

}
