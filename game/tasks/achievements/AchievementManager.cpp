#include "tasks/achievements/AchievementManager.h"

#include "core/InitializableService.h"
#include "engine/base/Log.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/sound/Sounds.h"
#include "model/tasks/AchievementRules.h"
#include "net/Changes.h"
#include "net/ClubChangedMessage.h"

#include <utility>

namespace tasks {
namespace {

using NewsType = AchievementLevelNewsMessage::NewsType;

class AchievementManager final : public IAchievementManager, public core::InitializableService {
public:
    AchievementManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : _bus(bus)
        , _changes(changes)
    {
    }

    int PriorityNum() const override { return 8; }

    const std::vector<AchievementRef>& AllActiveAchievements() const override { return _activeAchievements; }
    bool AreAchievementsBuilt() const override { return _activated; }

    std::vector<AchievementRef> GetActiveAchievements(AchievementCategory category) const override
    {
        std::vector<AchievementRef> tasks = _activeAchievements;
        std::erase_if(
            tasks, [category](const AchievementRef& task) { return task->Template().Category != category; });
        return tasks;
    }

    std::vector<engine::Ref<VOUserAchievementProgress>> GetFinishedAchievements() const override
    {
        return _changes->Club().User->AchievementProgress;
    }

    const std::vector<engine::Ref<VOAchievement>>& AchievementTemplates() const override
    {
        return _changes->Club().Templates->Achievements->Achievements;
    }

    const VOAchievement& GetAchievement(const core::MongoId& id) const override
    {
        return *core::FindById(AchievementTemplates(), id);
    }

    const VOUserAchievementProgress& GetUserAchievementProgress(const core::MongoId& id) const override
    {
        return *core::FindById(GetFinishedAchievements(), id);
    }

    int NewLevelCount() const override { return _newLevelCount; }

private:
    void InitializeSelf() override
    {
        On<core::AllInitializedMessage>([this](auto&) { Build(); });
        On<net::ClubChangedMessage>([this](auto&) { FinishEarnedLevels(); });
        On<AchievementLevelFinishedMessage>([this](auto& message) { OnLevelFinished(message); });
        On<AchievementLevelNewsMessage>([this](auto& message) {
            _newLevelCount = message.Type == NewsType::Visited ? 0 : _newLevelCount + 1;
        });
        IsInitializedSelf = true;
    }

    void DeInitializeSelf() override
    {
        for (const AchievementRef& task : std::exchange(_activeAchievements, {}))
            task->Deactivate();
        _activated = false;
    }

    // An older club may have earned many cups. They get one sound together, and no popups.
    void Build()
    {
        if (_activated)
            return;
        for (const engine::Ref<VOAchievement>& achievement : AchievementTemplates()) {
            if (achievement->LevelCount() > 0) {
                _activeAchievements.push_back(engine::MakeRef<AchievementTask>(
                    achievement, FinishedLevels(_changes->Club(), *achievement)));
            }
        }
        const int countBefore = _newLevelCount;
        FinishEarnedLevels();
        if (_newLevelCount > countBefore)
            feedback::Sounds::PlaySound(feedback::Sounds::ACHIEVEMENT_UNLOCKED);
        _activated = true;
        _bus->Publish(AchievementsBuiltMessage{this});
    }

    // Finishing is a change too, and its reward may earn any other level. The outermost call finds those.
    void FinishEarnedLevels()
    {
        if (std::exchange(_isFinishing, true))
            return;
        engine::Guard([this] {
            while (const AchievementRef task = FindEarned())
                _changes->Make(AchievementFinishedCommand{
                    .AchievementId = task->Template().Id, .Level = task->FinishedLevels()});
        });
        _isFinishing = false;
    }

    // It also brings the achievements that it passes up to the record.
    AchievementRef FindEarned() const
    {
        const model::Club& club = _changes->Club();
        for (const AchievementRef& task : _activeAchievements) {
            task->Progress(FinishedLevels(club, task->Template()));
            if (IsNextLevelEarned(club, task->Template()))
                return task;
        }
        return {};
    }

    void OnLevelFinished(const AchievementLevelFinishedMessage& message)
    {
        for (const AchievementRef& task : _activeAchievements) {
            if (task->Template().Id != message.AchievementId)
                continue;
            task->Progress(message.Level + 1);
            _bus->Publish(AchievementLevelNewsMessage{this, NewsType::Unlocked});
            if (_activated)
                Celebrate({task, message.Level});
            task->OnProgressed();
        }
    }

    void Celebrate(const AchievementLevelData& level)
    {
        feedback::Sounds::PlaySound(feedback::Sounds::ACHIEVEMENT_UNLOCKED);
        const auto data = engine::MakeRef<AchievementUnlockedNotificationData>();
        data->Unlocked = level;
        _bus->Publish(feedback::ShowPopupMessage(this, {"AchievementUnlockedNotification", {}, data}));
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    std::vector<AchievementRef> _activeAchievements;
    int _newLevelCount = 0;
    bool _activated = false, _isFinishing = false;
};

}

bool AchievementUnlockedNotificationData::Equals(const BaseNotificationData& other) const
{
    const auto* const same = dynamic_cast<const AchievementUnlockedNotificationData*>(&other);
    return same && same->Unlocked.Achievement == Unlocked.Achievement
        && same->Unlocked.Level == Unlocked.Level;
}

std::unique_ptr<IAchievementManager> MakeAchievementManager(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<AchievementManager>(bus, changes);
}

}
