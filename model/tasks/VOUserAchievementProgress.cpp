#include "model/tasks/VOUserAchievementProgress.h"

#include "engine/base/Table.h"

namespace tasks {

const engine::Table VOUserAchievementProgress::kTable =
    engine::Describe<VOUserAchievementProgress>("VOUserAchievementProgress",
        {
            {"_id", &VOUserAchievementProgress::Id},
            {"Level", &VOUserAchievementProgress::Level},
        });

}
