#pragma once

#include "engine/base/Enum.h"
#include "engine/canvas/Label.h"
#include "feedback/PriceDisplayConfig.h"

namespace ui {

NAMED_ENUM(LevelLockState, Locked, Unlockable, Unlocked)

// The badge of something that needs a level and then a price. What a prefab leaves out is not shown.
class LevelLockComponent final : public engine::Component {
public:
    void Refresh(int level, LevelLockState state, const std::optional<economy::VOPrice>& price);

    static const engine::Table kTable;

private:
    engine::Handle<engine::Object> _lockedState, _unlockableState, _unlockedState;
    engine::Handle<engine::Label> _level;
    engine::Handle<feedback::PriceDisplayConfig> _price;
};

}
