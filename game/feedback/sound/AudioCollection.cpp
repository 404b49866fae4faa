#include "core/Collections.h"
#include "core/Logger.h"
#include "engine/scene/Object.h"
#include "engine/sound/SoundSource.h"

#include <algorithm>
#include <random>
#include <vector>

namespace feedback {
namespace {

float Between(float min, float max)
{
    return std::uniform_real_distribution<float>(min, max)(core::CosmeticRandom());
}

struct MinMaxEnabled {
    bool Enabled = false;
    float Min = 0, Max = 0;

    float GetRandomValue() const { return Between(Min, Max); }

    static const engine::Table kTable;
};

const engine::Table MinMaxEnabled::kTable = engine::Describe<MinMaxEnabled>("MinMaxEnabled",
    {{"Enabled", &MinMaxEnabled::Enabled}, {"Min", &MinMaxEnabled::Min}, {"Max", &MinMaxEnabled::Max}});

// While it is enabled, it says how the source is placed in the world.
struct SettingsOverride : engine::SoundPlace {
    SettingsOverride() { SpatialBlend = 0.5f; }

    bool Enabled = false;

    static const engine::Table kTable;
};

const engine::Table SettingsOverride::kTable = engine::Describe<SettingsOverride, engine::SoundPlace>(
    "SettingsOverride", {{"Enabled", &SettingsOverride::Enabled}});

struct AudioCollectionEntry {
    engine::Asset<engine::SoundClip> clip;
    float chance = 0.5f;

    static const engine::Table kTable;
};

const engine::Table AudioCollectionEntry::kTable =
    engine::Describe<AudioCollectionEntry>("AudioCollectionEntry",
        {{"clip", &AudioCollectionEntry::clip}, {"chance", &AudioCollectionEntry::chance}});

// Plays clips of a list one after another by chance, and never the same one twice in a row.
class AudioCollectionSource final : public engine::Component {
public:
    void FixedUpdate(float seconds) override
    {
        if (_source->IsPlaying())
            return;
        _waitTime -= seconds;
        if (_waitTime > 0)
            return;
        DrawBreak();
        _source->Clip = GetClip();
        if (_randomVolume.Enabled)
            _source->Volume = _randomVolume.GetRandomValue();
        if (_randomPitch.Enabled)
            _source->Pitch = _randomPitch.GetRandomValue();
        if (_customSettings.Enabled)
            _source->Place = _customSettings;
        _source->Play();
    }

    static const engine::Table kTable;

private:
    void Created() override
    {
        if (_entries.empty()) {
            core::Logger::Log("No AudioCollection assigned.", core::LogLevel::Warning);
            return SetEnabled(false);
        }
        _source = GetObject().Get<engine::SoundSource>();
        _source->Loop = false;
        DrawBreak();
    }

    void DrawBreak() { _waitTime = _randomBreak.Enabled ? _randomBreak.GetRandomValue() : 0; }

    // Returns an empty clip for silence.
    engine::Ref<engine::SoundClip> GetClip()
    {
        if (_randomSilence.Enabled && Between(0, 1) < _randomSilence.Max)
            return {};
        if (_entries.size() == 1)
            return _entries.front().clip.Get();
        std::vector<float> chances;
        for (const AudioCollectionEntry& entry : _entries)
            chances.push_back(entry.clip.Get() == _source->Clip.Get() ? 0 : entry.chance);
        if (std::ranges::max(chances) <= 0)
            return {};
        std::discrete_distribution<size_t> place(chances.begin(), chances.end());
        return _entries[place(core::CosmeticRandom())].clip.Get();
    }

    std::vector<AudioCollectionEntry> _entries;
    MinMaxEnabled _randomSilence, _randomVolume, _randomPitch, _randomBreak;
    SettingsOverride _customSettings;
    engine::Handle<engine::SoundSource> _source;
    float _waitTime = 0; // Seconds.
};

const engine::Table AudioCollectionSource::kTable =
    engine::Describe<AudioCollectionSource, engine::Component>("AudioCollectionSource",
        {
            {"entries", &AudioCollectionSource::_entries},
            {"RandomSilence", &AudioCollectionSource::_randomSilence},
            {"RandomVolume", &AudioCollectionSource::_randomVolume},
            {"RandomPitch", &AudioCollectionSource::_randomPitch},
            {"CustomSettings", &AudioCollectionSource::_customSettings},
            {"randomBreak", &AudioCollectionSource::_randomBreak},
        });

}
}
