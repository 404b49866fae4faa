#pragma once

#include "park_view/placing/GroundChoice.h"
#include "ui/drag/DragDropInputMode.h"
#include "ui/drag/DragDropManager.h"

namespace park_view {

// Starts the drag that chooses tiles, with the choice so far and the tile on which the drag has begun.
class RemoveGroundsDragDropControl final : public ui::DragDropControle {
public:
    RemoveGroundsDragDropControl(GroundChoice choice, engine::Handle<world::GameEntity> first)
        : Choice(std::move(choice))
        , First(first)
    {
    }

    GroundChoice Choice;
    engine::Handle<world::GameEntity> First;

    engine::Ref<world::IInputMode> CreateInputMode(
        ui::DragDropManager& manager, core::IMessageBus& bus) override;
};

// Toggles each tile that the drag passes, and at its end hands the choice to a new RemoveGroundsInputMode. A
// cancelled drag drops the choice and closes the panel. The gesture has begun in the world and stays there,
// so the mode hears of it as cells and not from the drag manager.
class RemoveGroundDragInputMode final : public ui::DragDropDragMode {
public:
    static constexpr const char* HINT_TYPE = "hint_remove_grounds_drag_mode";

    RemoveGroundDragInputMode(
        ui::DragDropManager& manager, core::IMessageBus& bus, const RemoveGroundsDragDropControl& control)
        : DragDropDragMode(manager, bus, control)
        , _choice(control.Choice)
        , _lastEntity(control.First)
    {
    }

    void Start() override;
    void SetDown(bool down, world::Cell, engine::Handle<world::GameEntity>) override;

private:
    void OnCurrentCellSet(world::Cell cell, bool) override;
    void OnCellChanged(world::Cell cell);
    void CommitInternal() override { _isCommitted = true; } // Nothing is dropped.
    void CleanUp() override;

    GroundChoice _choice;
    engine::Handle<world::GameEntity> _lastEntity; // the tile that this drag has toggled last
    bool _started = false, _isCommitted = false;
};

}
