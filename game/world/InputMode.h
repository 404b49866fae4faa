#pragma once

#include "engine/base/Handle.h"
#include "world/Cell.h"

namespace world {

class GameEntity;

// What touches on the grounds and on the pitch mean for the moment. An implementer is a scene component or
// derives from InputMode.
class IInputMode {
public:
    virtual ~IInputMode() = default;

    virtual void Start() = 0;
    // The two ways to end; either may start a successor.
    virtual void Commit() = 0;
    virtual void Cancel() = 0;

    virtual void SetCurrentCell(Cell cell) = 0; // none until the pointer was on one
    virtual void SetDown(bool down, Cell cell, engine::Handle<GameEntity> entity) = 0; // perhaps on no entity
    virtual void OnClicked(Cell cell) = 0;
    virtual void OnEntitySelected(engine::Handle<GameEntity> entity) = 0;
    virtual void OnEntityHeldDown(engine::Handle<GameEntity> entity) = 0;
    virtual bool IsHotZone(Cell cell) const = 0; // whether it wants the input there
    virtual bool
    ShouldScrollAtBorder() const = 0; // whether the camera moves when the pointer nears the border
};

// A mode that wants to know, when it is started, what the player is looking at.
class IStartPositionInputMode {
public:
    virtual ~IStartPositionInputMode() = default;
    virtual void SetStartPosition(Cell cell) = 0;
};

// Base of the game's own modes.
class InputMode : public engine::Living, public IInputMode {
public:
    void Commit() final
    {
        CommitInternal();
        CleanUp();
    }
    void Cancel() final
    {
        CancelInternal();
        CleanUp();
    }
    void SetCurrentCell(Cell cell) final
    {
        const bool changed = cell != _currentCell;
        _currentCell = cell;
        OnCurrentCellSet(cell, changed);
    }

    void SetDown(bool, Cell, engine::Handle<GameEntity>) override { }
    void OnClicked(Cell) override { }
    void OnEntitySelected(engine::Handle<GameEntity>) override { }
    void OnEntityHeldDown(engine::Handle<GameEntity>) override { }
    bool IsHotZone(Cell) const override { return true; }

protected:
    virtual void CommitInternal() = 0;
    virtual void CancelInternal() = 0;
    virtual void CleanUp() = 0; // after either
    virtual void OnCurrentCellSet(Cell, bool /*changed*/) { }

    Cell _currentCell;
};

}
