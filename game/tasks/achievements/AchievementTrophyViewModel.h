#pragma once

#include "engine/canvas/Image.h"
#include "tasks/achievements/AchievementTask.h"

namespace tasks {

struct AchievementLevelInfo {
    AchievementLevelData Level;
    bool Fulfilled = false;
};

// The cup of one level, lit or dark, as styles/AchievementCup. Its tooltip tells what the level brings.
class AchievementTrophyViewModel final : public engine::Component {
public:
    const AchievementLevelInfo& LevelInfo() const { return _levelInfo; }
    void Show(const AchievementLevelInfo& levelInfo);

    static const engine::Table kTable;

private:
    engine::Handle<engine::Image> _activeState, _inactiveState;
    AchievementLevelInfo _levelInfo;
};

}
