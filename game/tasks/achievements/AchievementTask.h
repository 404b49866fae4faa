#pragma once

#include "model/tasks/VOAchievement.h"
#include "triggers/Condition.h"

#include <algorithm>
#include <string>
#include <vector>

namespace tasks {

// One achievement while the game runs, with conditions that follow the club. Levels count from 0. The
// achievement manager owns it; its template has at least one level.
class AchievementTask {
public:
    using ConditionRef = engine::Ref<triggers::Condition>;

    AchievementTask(engine::Ref<const VOAchievement> achievement, int finishedLevels);
    AchievementTask(const AchievementTask&) = delete;

    engine::Event<> OnProgressed; // A level is finished, and the task has moved on.

    const VOAchievement& Template() const { return *_template; }
    int FinishedLevels() const { return _finishedLevels; }
    bool Fulfilled() const { return _finishedLevels == _template->LevelCount(); }
    // Returns the level that the club works on. It stays the last one when that is finished.
    int NextAchievementLevel() const { return std::min(_finishedLevels, _template->LevelCount() - 1); }
    bool HasNextLevel() const { return NextAchievementLevel() + 1 < _template->LevelCount(); }

    // The conditions of a finished level stand at their targets.
    const std::vector<ConditionRef>& ConditionsByLevel(int level) const;
    ConditionRef FirstCondition(int level) const; // It is empty for a level without any.

    std::string GetTitleForAchievmentLevel(int level) const;
    std::string CurrentLevelTitle() const { return GetTitleForAchievmentLevel(NextAchievementLevel()); }
    std::string GetCurrentTaskIcon() const; // Returns the name of a sprite, or nothing.

    void Progress(int finishedLevels); // Moves to where the record stands.
    void Deactivate();

private:
    void ActivateConditions();

    const engine::Ref<const VOAchievement> _template;
    std::vector<std::vector<ConditionRef>> _conditionsByLevel;
    int _finishedLevels;
};

using AchievementRef = engine::Ref<AchievementTask>;

// One level of one achievement.
struct AchievementLevelData {
    AchievementRef Achievement;
    int Level = 0;

    const VOAchievementLevel& Template() const { return Achievement->Template().Level(Level); }
    std::string Title() const { return Achievement->GetTitleForAchievmentLevel(Level); }
    std::string CupIcon() const; // Levels beyond the fifth have its cup too.
};

}
