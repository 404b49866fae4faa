#pragma once

#include "engine/sound/SoundSource.h"
#include "feedback/sound/SoundManager.h"

#include <map>

namespace feedback {

// Plays clips at once, on the SoundSource of its own object.
class SimpleAudioSource : public engine::Component, public IAudioSource {
public:
    bool IsPlaying() const override { return Source().IsPlaying(); }
    void PlaySound(const engine::Ref<engine::SoundClip>& sound, bool loop) override;
    void StopSound() override { Source().FadeOut(); }
    std::string ClipName() const override;

    static const engine::Table kTable;

protected:
    engine::SoundSource& Source() const;
};

// Lets a new clip wait until the one that plays has faded out, and then fades it in. Of several that come
// meanwhile only the last is heard. A loop that comes back goes on where it was left.
class FadingAudioSource final : public SimpleAudioSource {
public:
    float FadeOutThreshold = 0.05f; // The volume at which fading out ends.
    float FadeSpeed = 0.05f; // Volume a second.
    float MaxVolume = 1;

    void PlaySound(const engine::Ref<engine::SoundClip>& sound, bool loop) override { Fade(sound, 1, loop); }
    void Fade(const engine::Ref<engine::SoundClip>& sound, float volume, bool loop); // in to that volume
    void StopSound() override;
    void Play(); // Fades in what was asked for last, unless something plays.
    void Stop(); // Unlike StopSound, it also keeps back what waits for its turn.
    engine::Ref<engine::SoundClip> Clip() const { return Source().Clip.Get(); }
    bool Loop() const { return Source().Loop; }
    float Volume() const { return Source().Volume; }

    void Created() override { Source().Volume = 0; }
    void Enabled() override { Play(); }
    void Disabled() override { Stop(); }
    void Update(float seconds) override;

    static const engine::Table kTable;

private:
    enum class FadeState { None, FadingOut, FadingIn };

    void FadeToNextClip();
    void KeepPlace();

    FadeState _fadeState = FadeState::None;
    engine::Ref<engine::SoundClip> _nextClip;
    bool _nextClipLoop = false;
    float _nextClipVolume = 1;
    std::map<std::string, double> _places; // the seconds at which each clip was left
};

}
