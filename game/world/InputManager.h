#pragma once

#include "core/Services.h"
#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "world/InputMode.h"

#include <memory>

namespace world {

NAMED_ENUM(InputModeStop, Cancel, Commit)

class IWorldPositionProvider {
public:
    virtual ~IWorldPositionProvider() = default;
    virtual Cell GetCurrentWorldViewCell() const = 0; // in the middle of the view
};

// Gives the pointer to one input mode at a time; the default mode has it while no other wants it.
class IInputManager : public core::IService {
public:
    // Cancels the current mode. An empty one starts the default mode.
    virtual void StartInputMode(engine::Ref<IInputMode> inputMode) = 0;
    // Back to the default mode, unless the ending mode starts a successor.
    virtual void StopInputMode(InputModeStop stop) = 0;
    virtual engine::Handle<IInputMode> GetCurrentInputMode() const = 0; // null only while one ends
    virtual bool IsDefaultInputMode() const = 0;

    // What the pointer does; told to the current mode.
    virtual void InjectCurrentCell(Cell cell) = 0;
    virtual void InjectDown(Cell cell, engine::Handle<GameEntity> gameEntity) = 0;
    virtual void InjectUp(Cell cell) = 0;
    virtual void InjectClicked(Cell cell) = 0;
    virtual void InjectDoubleClick(Cell cell) = 0; // no mode cares
    virtual void InjectEntitySelected(engine::Handle<GameEntity> gameEntity) = 0;
    virtual void InjectEntityHeldDown(engine::Handle<GameEntity> gameEntity) = 0;

    virtual bool Handles(Cell cell) const = 0;
    virtual bool SchouldScrollAtBorder() const = 0;
    virtual Cell CurrentCell() const = 0; // none until the pointer was on one

    engine::Handle<IInputMode> DefaultInputMode; // takes the pointer the next time a mode ends
    engine::Handle<IWorldPositionProvider> WorldView;
    engine::Event<> OnInputModeChanged; // after each start

    // Where on the ground the touch is that is being handled: world x and z. For the modes to share.
    float HandledTouchX = 0;
    float HandledTouchY = 0;
};

std::unique_ptr<IInputManager> MakeInputManager();

}
