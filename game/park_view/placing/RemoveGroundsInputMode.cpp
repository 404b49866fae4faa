/*
 * Lets taps on ground tiles change the choice, and turns a hold on one into a drag. For the drag
 * this mode stops itself and passes its choice on. When the drag does not begin, a new mode of the
 * same kind takes the choice back, so that the player loses nothing.
 */
#include "park_view/placing/RemoveGroundsInputMode.h"

#include "feedback/hints/HintMessages.h"
#include "park_view/placing/PlacingMessages.h"
#include "park_view/placing/RemoveGroundDragInputMode.h"
#include "ui/over_world/WorldGUIUtils.h"
#include "world/GameEntity.h"

namespace park_view {

void RemoveGroundsInputMode::Start()
{
    _choice.ShowMarks();
    _bus->Publish(feedback::ShowHintMessage{this, feedback::HintConfig::Of(HINT_TYPE)});
}

void RemoveGroundsInputMode::OnEntitySelected(engine::Handle<world::GameEntity> entity)
{
    if (GroundChoice::IsGround(entity))
        _choice.Toggle(*entity);
}

// Drags begin only in the default mode, so this one ends first.
void RemoveGroundsInputMode::OnEntityHeldDown(engine::Handle<world::GameEntity> entity)
{
    if (!GroundChoice::IsGround(entity))
        return;
    // This must be set before the stop, because CancelInternal reads it. Otherwise the cancel
    // would publish the message that closes the panel in the middle of the handover.
    _handsOver = true;
    _inputManager->StopInputMode(world::InputModeStop::Cancel);
    const auto control = engine::MakeRef<RemoveGroundsDragDropControl>(_choice, entity);
    if (!core::EnsuredService<ui::DragDropManager>()->DoDragDrop(
            _choice, ui::IconUtils::GetIcon("einsammeln"), control, ui::DragCursorType::Default))
        _inputManager->StartInputMode(engine::MakeRef<RemoveGroundsInputMode>(_choice));
}

void RemoveGroundsInputMode::CancelInternal()
{
    if (!_handsOver)
        _bus->Publish(ToggleRemoveGroundsUIMessage{this, false});
}

void RemoveGroundsInputMode::CleanUp()
{
    _bus->Publish(feedback::HideHintMessage{this, HINT_TYPE});
    _choice.HideMarks();
}

}
