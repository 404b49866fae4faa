#include "ui/widgets/LevelLockComponent.h"

#include "engine/scene/Object.h"

namespace ui {

const engine::Table LevelLockComponent::kTable =
    engine::Describe<LevelLockComponent, engine::Component>("LevelLockComponent",
        {
            {"LockedState", &LevelLockComponent::_lockedState},
            {"UnlockableState", &LevelLockComponent::_unlockableState},
            {"UnlockedState", &LevelLockComponent::_unlockedState},
            {"Level", &LevelLockComponent::_level},
            {"Price", &LevelLockComponent::_price},
        });

void LevelLockComponent::Refresh(
    int level, LevelLockState state, const std::optional<economy::VOPrice>& price)
{
    if (_level)
        _level->SetText(state == LevelLockState::Unlocked ? "" : std::to_string(level));
    if (_price)
        _price->SetPrice(state == LevelLockState::Locked ? std::nullopt : price);
    const auto show = [state](const engine::Handle<engine::Object>& badge, LevelLockState when) {
        if (badge)
            badge->SetActive(state == when);
    };
    show(_lockedState, LevelLockState::Locked);
    show(_unlockableState, LevelLockState::Unlockable);
    show(_unlockedState, LevelLockState::Unlocked);
}

}
