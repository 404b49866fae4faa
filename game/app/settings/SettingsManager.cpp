#include "app/settings/SettingsManager.h"

#include "app/account/UserMessages.h"
#include "core/InitializableService.h"
#include "core/Localization.h"
#include "engine/base/Settings.h"
#include "engine/base/Text.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/sound/SoundManager.h"
#include "model/app/AccountChanges.h"
#include "net/Changes.h"

namespace app {
namespace {

constexpr const char* kMusicVolume = "music_volume";
constexpr const char* kSfxVolume = "sfx_volume";
constexpr const char* kShowLowMemoryHint = "show_low_memory_hint";
constexpr float kFirstMusicVolume = -12, kSilent = -80; // decibels

engine::Settings& Stored() { return engine::Settings::Stored(); }

class SettingsManager final : public ISettingsManager, public core::InitializableService {
public:
    SettingsManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes,
        core::Service<feedback::ISoundManager> sounds, core::Service<feedback::IMusicManager> music)
        : _bus(bus)
        , _changes(changes)
        , _sounds(sounds)
        , _music(music)
        , _received(bus->Subscribe<UserDataReceivedMessage>(
              [this](auto& message) { Announce(message.UserData->Settings); }))
    {
        SetMusicVolume(Stored().GetFloat(kMusicVolume, kFirstMusicVolume));
        SetSFXVolume(Stored().GetFloat(kSfxVolume, 0));
    }

    int PriorityNum() const override { return 7; }

    engine::Ref<const app::Settings> Settings() const override { return _settings; }

    void SaveSettings(const app::Settings& settings) override
    {
        _changes->Make(SaveSettingsCommand{settings}, net::IChanges::Send::Now);
        Announce(_settings);
    }

    const std::vector<std::string>& GetAvatars() const override
    {
        static const std::vector<std::string> none;
        return none;
    }

    void ChangeFriendFeatureEnabled(bool isEnabled) override
    {
        app::Settings settings = *_settings;
        settings.AllowFriendRequests = isEnabled;
        SaveSettings(settings);
    }

    float MusicVolume() const override { return _musicVolume; }
    void SetMusicVolume(float decibels) override
    {
        _musicVolume = decibels;
        if (_music)
            _music->SetMusicVolume(_isMusicOn ? decibels : kSilent);
        Stored().SetFloat(kMusicVolume, decibels, engine::Settings::Saving::Later);
    }

    float SFXVolume() const override { return _sfxVolume; }
    void SetSFXVolume(float decibels) override
    {
        _sfxVolume = decibels;
        if (_sounds)
            _sounds->SetSFXVolume(_isSoundOn ? decibels : kSilent);
        Stored().SetFloat(kSfxVolume, decibels, engine::Settings::Saving::Later);
    }

    void FollowSwitches(const app::Settings& settings) override
    {
        _isSoundOn = settings.SoundEnabled;
        _isMusicOn = settings.MusicEnabled;
        SetMusicVolume(_musicVolume);
        SetSFXVolume(_sfxVolume);
    }

private:
    void InitializeSelf() override
    {
        On<MemoryWarningReceivedMessage>([this](auto&) { UseLessMemory(); });
        On<core::AllInitializedMessage>([this](auto&) { ShowLowMemoryHint(); });
        IsInitializedSelf = true;
    }

    void Announce(engine::Ref<app::Settings> settings)
    {
        _settings = settings;
        FollowSwitches(*settings);
        Stored().SetText(PLAYER_PREFS_LOW_MEMORY_ACTIVE, settings->LowMemoryActive ? "True" : "False");
        Stored().Save();
        _bus->Publish(SettingsChangedMessage{this, settings});
    }

    void UseLessMemory()
    {
        if (_settings->LowMemoryActive)
            return;
        Stored().SetText(kShowLowMemoryHint, "True");
        app::Settings settings = *_settings;
        settings.LowMemoryActive = true;
        SaveSettings(settings);
    }

    void ShowLowMemoryHint()
    {
        if (!engine::EqualsIgnoringCase(Stored().GetText(kShowLowMemoryHint), "true"))
            return;
        Stored().SetText(kShowLowMemoryHint, "false");
        _bus->Publish(feedback::ShowErrorMessage(this, core::Loca::Get("low_memory_active_hint_text"),
            core::Loca::Get("low_memory_active_hint_title")));
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::Service<feedback::ISoundManager> _sounds;
    core::Service<feedback::IMusicManager> _music;
    engine::Ref<app::Settings> _settings; // those of the club's record
    float _musicVolume = 0;
    float _sfxVolume = 0;
    bool _isSoundOn = true, _isMusicOn = true;
    engine::Subscription _received;
};

}

std::unique_ptr<ISettingsManager> MakeSettingsManager(core::Service<core::IMessageBus> bus,
    core::Service<net::IChanges> changes, core::Service<feedback::ISoundManager> sounds,
    core::Service<feedback::IMusicManager> music)
{
    return std::make_unique<SettingsManager>(bus, changes, sounds, music);
}

}
