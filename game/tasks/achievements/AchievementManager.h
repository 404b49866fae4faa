#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "feedback/popups/NotificationData.h"
#include "model/tasks/VOUserAchievementProgress.h"
#include "tasks/achievements/AchievementTask.h"

#include <memory>

namespace tasks {

struct AchievementLevelNewsMessage : core::MessageBase {
    // Unlocked: a level is finished. Visited: the player has opened the window of the achievements.
    enum class NewsType { Unlocked, Visited };

    NewsType Type;
};

// The achievements exist, and the levels that the club had earned before this start are finished.
struct AchievementsBuiltMessage : core::MessageBase { };

struct AchievementUnlockedNotificationData : feedback::BaseNotificationData {
    AchievementLevelData Unlocked;

    bool Equals(const BaseNotificationData& other) const override;
};

// Finishes each level of an achievement as soon as the record fulfils it. The player does nothing for that.
class IAchievementManager : public core::IService {
public:
    // Returns all of them, the complete ones too, in the order of the templates. There are none until they
    // are built, which is when all services are ready.
    virtual const std::vector<AchievementRef>& AllActiveAchievements() const = 0;
    virtual bool AreAchievementsBuilt() const = 0;
    virtual std::vector<AchievementRef> GetActiveAchievements(AchievementCategory category) const = 0;
    // Returns the record of each achievement that has a finished level.
    virtual std::vector<engine::Ref<VOUserAchievementProgress>> GetFinishedAchievements() const = 0;
    virtual const std::vector<engine::Ref<VOAchievement>>& AchievementTemplates() const = 0;
    // These two throw when nothing has that id.
    virtual const VOAchievement& GetAchievement(const core::MongoId& id) const = 0;
    virtual const VOUserAchievementProgress& GetUserAchievementProgress(const core::MongoId& id) const = 0;

    // Returns how many levels were finished in this run since the player last opened their window.
    virtual int NewLevelCount() const = 0;
};

std::unique_ptr<IAchievementManager> MakeAchievementManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);

}
