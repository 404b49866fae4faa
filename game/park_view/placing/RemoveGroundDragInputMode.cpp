/*
 * Toggles ground tiles while a held pointer passes over them. Start toggles the tile on which the
 * drag began, later cell changes toggle the tiles that follow, and letting go commits. CleanUp
 * then passes the choice to a fresh RemoveGroundsInputMode or, after a cancel, asks the panel to
 * close. `_lastEntity` ties the steps together, so that moving about within one tile does not flip
 * it again.
 */
#include "park_view/placing/RemoveGroundDragInputMode.h"

#include "engine/canvas/Pointers.h"
#include "feedback/hints/HintMessages.h"
#include "park/InstanceManager.h"
#include "park_view/placing/PlacingMessages.h"
#include "park_view/placing/RemoveGroundsInputMode.h"
#include "world/GameEntity.h"

#include <algorithm>

namespace park_view {

engine::Ref<world::IInputMode> RemoveGroundsDragDropControl::CreateInputMode(
    ui::DragDropManager& manager, core::IMessageBus& bus)
{
    return engine::MakeRef<RemoveGroundDragInputMode>(manager, bus, *this);
}

void RemoveGroundDragInputMode::Start()
{
    DragDropDragMode::Start();
    _started = true;
    _choice.ShowMarks();
    _choice.Toggle(*_lastEntity);
    _messageBus->Publish(feedback::ShowHintMessage{this, feedback::HintConfig::Of(HINT_TYPE)});
}

void RemoveGroundDragInputMode::SetDown(bool down, world::Cell, engine::Handle<world::GameEntity>)
{
    if (!down)
        _manager->InputManager().StopInputMode(world::InputModeStop::Commit);
}

void RemoveGroundDragInputMode::OnCurrentCellSet(world::Cell cell, bool)
{
    if (!_started)
        return; // The cell that a mode is told before its start is an old one.
    engine::PointerEvent pointer = engine::Pointers::Current().Main();
    OnDrag(pointer);
    OnCellChanged(cell);
}

void RemoveGroundDragInputMode::OnCellChanged(world::Cell cell)
{
    const core::EnsuredService<park::IInstanceManager> instances;
    const world::Entities& entities = instances->Current().EntityManager->GetEntitiesAt(cell);
    const auto tile = std::ranges::find_if(entities, GroundChoice::IsGround);
    // A cell without ground leaves `_lastEntity` as it was, so leaving tile A for bare cells and
    // coming back changes nothing. The path A, B, A does toggle A twice.
    if (tile == entities.end() || *tile == _lastEntity)
        return;
    _lastEntity = *tile;
    _choice.Toggle(*_lastEntity);
}

void RemoveGroundDragInputMode::CleanUp()
{
    DragDropDragMode::CleanUp();
    _messageBus->Publish(feedback::HideHintMessage{this, HINT_TYPE});
    // The marks go before the next mode starts, since its Start shows them itself.
    _choice.HideMarks();
    if (_isCommitted)
        _manager->InputManager().StartInputMode(engine::MakeRef<RemoveGroundsInputMode>(_choice));
    else
        _messageBus->Publish(ToggleRemoveGroundsUIMessage{this, false});
}

}
