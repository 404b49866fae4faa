#pragma once

#include "core/Services.h"

#include <memory>

namespace net {
class IChanges;
}

namespace tasks {

class AchievementTask;
class IAchievementManager;
class IGamesPlatform;

// The bridge that mirrors the achievements with a platform id to the platform. It begins at the first start
// with the level "mobile_achievements_min_level". Whatever the platform does, the game goes on.
class IMobilePlatformManager : public core::IService {
public:
    virtual void ForceAuthenticate() = 0; // Asks again after a sign-in that has failed.
    // Brings one achievement up to date on the platform, after the server has accepted a level of it.
    virtual void ProgressResponseReceived(const AchievementTask& task) = 0;
    virtual void ShowAchievementsUI() = 0;
};

std::unique_ptr<IMobilePlatformManager> MakePlatformGamesManager(
    core::Service<net::IChanges>, core::Service<IAchievementManager>, core::Service<IGamesPlatform>);

// This one is for a platform that needs no setting up and keeps no achievements: it signs in and reports the
// finished levels to the server, and tells the platform nothing.
std::unique_ptr<IMobilePlatformManager> MakeIdlePlatformManager(
    core::Service<net::IChanges>, core::Service<IAchievementManager>, core::Service<IGamesPlatform>);

}
