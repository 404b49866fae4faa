#include "feedback/sound/SoundManager.h"

#include "core/Logger.h"
#include "core/Updater.h"
#include "engine/scene/Runtime.h"
#include "engine/sound/SoundMixer.h"
#include "feedback/sound/SoundRepository.h"
#include "feedback/sound/Sounds.h"
#include "geometry/Rnd.h"

#include <deque>
#include <random>
#include <set>
#include <vector>

namespace feedback {
namespace {

constexpr float kSnapshotSeconds = 0.5f;

double Now() { return engine::Runtime::Current().Time().SinceStart; }

class SoundManager final : public ISoundManager, public core::IUpdatable {
public:
    SoundManager(
        core::Service<SoundRepository> repository, core::Service<resources::IResourceManager> resources)
        : _soundRepository(repository)
        , _resourceManager(resources)
    {
    }

    void PlaySound(const std::string& name, const PlayOptions& options) override
    {
        if (options.MaxDelay < 0)
            throw engine::ArgumentError("maxDelay");
        if (name.empty())
            return; // A control without a sound is silent.
        if (!_soundRepository->Contains(name) && _requestedSounds.insert(name).second)
            Load(name);
        _playQueue.push_back({Now() + options.MaxDelay, name, options});
    }

    void StopSound(const std::string& name, engine::Handle<IAudioSource> source) override
    {
        // A loop that has not begun yet would never be stopped.
        std::erase_if(_playQueue, [&](const PlayRequest& request) {
            return request.Options.Loop && request.Name == name && request.Options.Source == source;
        });
        for (const auto& candidate : source ? std::vector{source} : _defaultSources) {
            if (candidate && candidate->IsPlaying() && candidate->ClipName() == name)
                return candidate->StopSound();
        }
    }

    void RegisterDefaultAudioSource(engine::Handle<IAudioSource> source) override
    {
        _defaultSources.push_back(source);
    }

    void SetUpdater(core::Service<core::IUpdater> updater) override { updater->AddUpdatable(*this); }
    bool OnFixedUpdate(float) override { return true; }

    // A request that cannot be played is dropped, and those behind it wait for the next frame.
    bool TimedUpdate(float) override
    {
        while (!_playQueue.empty() && _playQueue.front().MaxTime < Now())
            _playQueue.pop_front();
        while (!_playQueue.empty()) {
            const PlayRequest request = std::move(_playQueue.front());
            _playQueue.pop_front();
            if (!Play(request))
                break;
        }
        return true;
    }

private:
    struct PlayRequest {
        double MaxTime; // The latest time at which it may start.
        std::string Name;
        PlayOptions Options;
    };

    // A built-in sound is there at once; one that a manifest names may come later.
    void Load(const std::string& name)
    {
        if (const auto clip = engine::SoundClip::Load(name))
            return _soundRepository->Add(name, clip);
        if (!_resourceManager->GetResourceDefinition(name))
            core::Logger::Log("[Sound] There is no sound \"" + name + "\".", core::LogLevel::Error);
        _resourceManager->LoadResource(name);
    }

    bool Play(const PlayRequest& request)
    {
        if (!_soundRepository->Contains(request.Name))
            return false;
        const engine::Handle<IAudioSource> source =
            request.Options.Source ? request.Options.Source : FindIdleSource();
        if (!source || (source->IsPlaying() && !request.Options.IgnoreAlreadyPlaying))
            return false;
        source->PlaySound(_soundRepository->GetEntry(request.Name), request.Options.Loop);
        return true;
    }

    engine::Handle<IAudioSource> FindIdleSource() const
    {
        for (const auto& source : _defaultSources) {
            if (source && !source->IsPlaying())
                return source;
        }
        return nullptr;
    }

    core::Service<SoundRepository> _soundRepository;
    core::Service<resources::IResourceManager> _resourceManager;
    std::deque<PlayRequest> _playQueue;
    std::set<std::string> _requestedSounds;
    std::vector<engine::Handle<IAudioSource>> _defaultSources;
};

}

void ISoundManager::PlayRandomSound(std::span<const char* const> names, const PlayOptions& options)
{
    if (names.empty())
        throw engine::ArgumentError("names");
    PlaySound(geometry::Rnd::Draw(names), options);
}

float ISoundManager::SFXVolume() const { return engine::SoundMixer::Main().Get("SFXVolume"); }
void ISoundManager::SetSFXVolume(float decibels) { engine::SoundMixer::Main().Set("SFXVolume", decibels); }
float ISoundManager::MasterVolume() const { return engine::SoundMixer::Main().Get("MasterVolume"); }

void ISoundManager::SetMasterVolume(float decibels)
{
    engine::SoundMixer::Main().Set("MasterVolume", decibels);
}

void ISoundManager::TransitionToSnapshot(const std::string& snapshot)
{
    engine::SoundMixer::Main().TransitionTo(snapshot, kSnapshotSeconds);
}

void Sounds::PlaySound(const std::string& name, const PlayOptions& options)
{
    if (const core::EnsuredService<ISoundManager> sounds; sounds.Ensured())
        sounds->PlaySound(name, options);
}

void Sounds::PlayRandomSound(std::span<const char* const> names)
{
    if (const core::EnsuredService<ISoundManager> sounds; sounds.Ensured())
        sounds->PlayRandomSound(names);
}

std::unique_ptr<SoundRepository> MakeSoundRepository(core::Service<core::IMessageBus> bus)
{
    return std::make_unique<SoundRepository>(bus);
}

std::unique_ptr<ISoundManager> MakeSoundManager(
    core::Service<SoundRepository> repository, core::Service<resources::IResourceManager> resources)
{
    return std::make_unique<SoundManager>(repository, resources);
}

}
