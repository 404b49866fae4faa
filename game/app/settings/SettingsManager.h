#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/app/Settings.h"

#include <memory>
#include <string>
#include <vector>

namespace feedback {
class IMusicManager;
class ISoundManager;
}
namespace net {
class IChanges;
}

namespace app {

// The player's settings have arrived or were saved.
struct SettingsChangedMessage : core::MessageBase {
    engine::Ref<app::Settings> Settings;
};

// The device is short of memory.
struct MemoryWarningReceivedMessage : core::MessageBase { };

inline constexpr const char* PLAYER_PREFS_LOW_MEMORY_ACTIVE = "low_memory_active";

// The settings that the server keeps with the club, and the two volumes, which this device keeps.
class ISettingsManager : public core::IService {
public:
    virtual engine::Ref<const app::Settings> Settings() const = 0; // empty before the login
    // Takes a changed copy of the settings and tells the server at once.
    virtual void SaveSettings(const app::Settings& settings) = 0;
    virtual void ChangeFriendFeatureEnabled(bool isEnabled) = 0;
    virtual const std::vector<std::string>&
    GetAvatars() const = 0; // the profile pictures; there are none yet

    // In decibels, 0 being the loudest. A change is heard at once and reaches the disk with the next save.
    virtual float MusicVolume() const = 0;
    virtual void SetMusicVolume(float decibels) = 0;
    virtual float SFXVolume() const = 0;
    virtual void SetSFXVolume(float decibels) = 0;
    // Silences what these settings have switched off, before they are saved. The volumes stay as they are.
    virtual void FollowSwitches(const app::Settings& settings) = 0;
};

std::unique_ptr<ISettingsManager> MakeSettingsManager(core::Service<core::IMessageBus>,
    core::Service<net::IChanges>, core::Service<feedback::ISoundManager>,
    core::Service<feedback::IMusicManager>);

}
