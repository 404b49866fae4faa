#pragma once

#include "core/Services.h"
#include "engine/base/Handle.h"
#include "engine/base/Ref.h"

#include <memory>
#include <span>
#include <string>

namespace engine {
struct SoundClip;
}
namespace resources {
class IResourceManager;
}

namespace feedback {

class FadingAudioSource;
class SoundRepository;

// A scene component that plays one clip at a time.
class IAudioSource {
public:
    virtual ~IAudioSource() = default;
    virtual bool IsPlaying() const = 0;
    virtual void PlaySound(const engine::Ref<engine::SoundClip>& sound, bool loop) = 0;
    virtual void StopSound() = 0;
    virtual std::string ClipName() const = 0; // Empty before the first clip.
};

struct PlayOptions {
    float MaxDelay = 0.5f; // A sound that cannot start within so many seconds is dropped.
    engine::Handle<IAudioSource> Source{}; // Without one, the first idle default source plays it.
    bool IgnoreAlreadyPlaying = false; // The sound may replace what its source is playing.
    bool Loop = false;
};

// Plays the sounds of the interface and of the match by name. A sound starts in the next frame.
class ISoundManager : public core::IService {
public:
    static constexpr const char* SNAPSHOT_DEFAULT = "Standard";
    static constexpr const char* SNAPSHOT_MEDIUM = "Medium";
    static constexpr const char* SNAPSHOT_MAXIMUM = "Maximum";

    virtual void PlaySound(const std::string& name, const PlayOptions& options = {}) = 0;
    void PlayRandomSound(std::span<const char* const> names, const PlayOptions& options = {});
    // Stops the source if it plays that sound. Without a source it stops the first default one that does.
    virtual void StopSound(const std::string& name, engine::Handle<IAudioSource> source = {}) = 0;
    virtual void RegisterDefaultAudioSource(engine::Handle<IAudioSource> source) = 0;

    // Volumes are the mixer's, in decibels: 0 is full, -80 is silent.
    float SFXVolume() const;
    void SetSFXVolume(float decibels);
    float MasterVolume() const;
    void SetMasterVolume(float decibels);
    // Lets the crowd swell or calm down within half a second.
    void TransitionToSnapshot(const std::string& snapshot);
};

// Plays one piece of music and one ambient loop. A new one fades in when the old one has faded out.
class IMusicManager : public core::IService {
public:
    enum class Fade { Out, In };

    // Both return the name of what played before, which is empty when nothing did. The speed is the share of
    // the full volume that a second adds or takes.
    virtual std::string SetSoundLoop(const std::string& name, float fadeSpeed, bool loop = true) = 0;
    virtual std::string SetAtmoLoop(const std::string& name, float fadeSpeed) = 0;
    virtual void StopMusicLoop() = 0;
    virtual void StopAmbientLoop() = 0;
    virtual std::string GetCurrentSoundLoop() const = 0; // It may still wait for the one before it to fade.

    virtual float MusicVolume() const = 0; // In decibels.
    virtual void SetMusicVolume(float decibels) = 0;
    // Lowers the music by a third of the way to silence, or brings it back to the volume that was set.
    virtual void FadeVolume(Fade direction, float seconds) = 0;

    virtual void SetSources(FadingAudioSource& music, FadingAudioSource& ambient) = 0;
};

std::unique_ptr<ISoundManager> MakeSoundManager(
    core::Service<SoundRepository>, core::Service<resources::IResourceManager>);
std::unique_ptr<IMusicManager> MakeMusicManager(core::Service<ISoundManager>);

}
