#pragma once

#include "core/Services.h"

#include <functional>
#include <optional>
#include <string>

namespace tasks {

// An achievement as the platform knows it.
struct PlatformAchievement {
    std::string Id;
    std::string Name; // in the player's language
    int CurrentSteps = 0;
    int TotalSteps = 0; // With 0 it has no steps, and is only unlocked.
    bool IsUnlocked = false;

    bool IsIncremental() const { return TotalSteps > 0; }
};

struct PlatformUser {
    std::string Name, Id;
};

// A service outside the game that signs the player in and keeps a list of his achievements. Any operation may
// throw. What it has unlocked cannot be locked again.
class IGamesPlatform : public core::IService {
public:
    enum class PopupPosition { Top, Bottom };

    virtual void Initialize() = 0;
    virtual void SetDebugLogging(bool isOn) = 0;
    virtual void Activate() = 0; // Only then may the player sign in.
    virtual void SignIn(std::function<void(bool hasSucceeded)> answered) = 0; // It answers later, once.
    virtual std::optional<PlatformUser> LocalUser() const = 0; // Returns nothing until he is signed in.
    virtual void SetPopupPosition(PopupPosition position) = 0;

    virtual std::optional<PlatformAchievement> GetAchievement(const std::string& id) const = 0;
    virtual void IncrementAchievement(const std::string& id, int steps) = 0; // The last step unlocks it.
    virtual void ReportProgress(const std::string& id, double percent) = 0; // 100 unlocks it.
    virtual void ShowAchievementsUI() = 0;
};

}
