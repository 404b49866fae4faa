#include "park/building/EntityPlacementModule.h"

#include "core/Localization.h"
#include "park_view/placing/RotateAndPlaceInputMode.h"
#include "world/GameEntity.h"

namespace park {

void EntityPlacementModule::StartPlacementMode()
{
    const core::EnsuredService<world::IInputManager> input;
    const engine::Handle<world::GameEntity> owner = Owner();
    input->StopInputMode(world::InputModeStop::Cancel);
    if (!owner)
        return; // It was new, and has gone with the mode that was placing it.
    if (_rotatable)
        input->StartInputMode(
            engine::MakeRef<park_view::RotateAndPlaceInputMode>(*owner, park_view::MoveSettings()));
    else
        input->StartInputMode(engine::MakeRef<park_view::MoveEntityInputMode>(
            *owner, park_view::MoveSettings{.StepSize = _stepSize}));
}

std::vector<park_view::ContextMenuButtonConfig> EntityPlacementModule::GetButtonConfig()
{
    const auto move = [self = engine::Handle(this)] {
        if (self)
            self->StartPlacementMode();
    };
    return {{.Icon = "icon_drehen_verschieben",
        .ClickDelegate = move,
        .Priority = park_view::ContextMenuButtonPriority::Highest,
        .ToolTip = core::Loca::Get("move_entity")}};
}

}
