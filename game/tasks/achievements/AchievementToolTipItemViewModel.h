#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tasks/achievements/AchievementTask.h"
#include "ui/lists/ListProvider.h"

namespace tasks {

// One level as a row with its cup, its progress and its rewards, as styles/AchievementLevelRow.
class AchievementToolTipItemViewModel final : public engine::Component {
public:
    void Show(const AchievementLevelData& level);

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _title, _progressText;
    engine::Handle<ui::ListConfig> _actionConfig;
    engine::Handle<engine::Object> _checkIcon;
    engine::Handle<engine::Image> _trophyIcon;
};

}
