#pragma once

#include "core/MessageBus.h"
#include "tasks/achievements/GamesPlatform.h"
#include "ui/BaseWindow.h"

#include <memory>
#include <vector>

namespace tasks {

// What the screen of the local platform lists. Before the sign-in that is nothing.
struct PlatformAchievementsWindowAction : ui::BaseWindowAction {
    std::vector<PlatformAchievement> Achievements;
};

// A desktop has no games platform, so this one stands in. Its achievements are those of
// content/platform_achievements.json, and their state is a file in the data folder that outlives a deleted
// club.
std::unique_ptr<IGamesPlatform> MakeLocalGamesPlatform(core::Service<core::IMessageBus>);

}
