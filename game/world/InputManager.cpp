/*
 * Hands pointer input to the one current mode and runs the change from one mode to the next. A
 * start takes the current mode out, cancels it and begins the new one or the default; a stop ends
 * the mode and falls back to the default only if nothing else has begun meanwhile. Modes may call
 * back into the manager from their own last step. For that reason the current mode is cleared
 * before it is ended, and two flags tell nested calls what is under way.
 */
#include "world/InputManager.h"

#include "engine/base/Log.h"
#include "world/KeepForThisFrame.h"

#include <utility>

namespace world {
namespace {

// Serves until the world's pointer component makes itself the default.
class IdleInputMode final : public engine::Living, public IInputMode {
public:
    void Start() override { }
    void Commit() override { }
    void Cancel() override { }
    void SetCurrentCell(Cell) override { }
    void SetDown(bool, Cell, engine::Handle<GameEntity>) override { }
    void OnClicked(Cell) override { }
    void OnEntitySelected(engine::Handle<GameEntity>) override { }
    void OnEntityHeldDown(engine::Handle<GameEntity>) override { }
    bool IsHotZone(Cell) const override { return true; }
    bool ShouldScrollAtBorder() const override { return false; }
};

class InputManager final : public IInputManager {
public:
    InputManager()
    {
        // The idle mode takes no start position, so Begin does not touch WorldView, which is still
        // empty here.
        DefaultInputMode = &_idleMode;
        StartInputMode(nullptr);
    }

    void StartInputMode(engine::Ref<IInputMode> inputMode) override
    {
        // Say A is current and C is to start. A's Cancel may start B, which is then cancelled too
        // with this flag set; whatever B asks for returns here, so the chain ends and C begins.
        if (_refusesSuccessors)
            return;
        // A mode that is cancelled may start a successor. That one is cancelled as well, and gets none.
        if (const auto current = TakeCurrent())
            End(current, InputModeStop::Cancel);
        if (const auto successor = TakeCurrent()) {
            const Mark refusal(_refusesSuccessors);
            End(successor, InputModeStop::Cancel);
        }

        // Held before Begin runs, because Begin stores only a handle and the mode has to outlive
        // its own Start.
        _started = inputMode;
        if (inputMode)
            Begin(inputMode.Get());
        else
            Begin(DefaultInputMode ? DefaultInputMode : engine::Handle<IInputMode>(&_idleMode));
    }

    void StopInputMode(InputModeStop stop) override
    {
        if (const auto current = TakeCurrent())
            End(current, stop);
        // A stop called from a mode's own last step finds no current mode and must not begin the
        // default: the outer call does that, or begins its own mode, once the step is over. A
        // successor started in that step is already current and is left alone.
        if (!_currentInputMode && !_isEnding)
            StartInputMode(nullptr);
    }

    engine::Handle<IInputMode> GetCurrentInputMode() const override { return _currentInputMode; }
    bool IsDefaultInputMode() const override
    {
        // The first test keeps two empty handles from counting as the default mode.
        return _currentInputMode && _currentInputMode == DefaultInputMode;
    }

    void InjectCurrentCell(Cell cell) override
    {
        // Kept even when no mode is current, so that Begin can pass it to the next one.
        _currentCell = cell;
        if (_currentInputMode)
            _currentInputMode->SetCurrentCell(cell);
    }
    void InjectDown(Cell cell, engine::Handle<GameEntity> gameEntity) override
    {
        _currentEntity = gameEntity;
        if (_currentInputMode)
            _currentInputMode->SetDown(true, cell, gameEntity);
    }
    void InjectUp(Cell cell) override
    {
        // The up reports the entity that the pointer went down on, whatever lies under it now. The
        // exchange also forgets it, so a second up without a down carries none.
        const auto entity = std::exchange(_currentEntity, nullptr);
        if (_currentInputMode)
            _currentInputMode->SetDown(false, cell, entity);
    }
    void InjectClicked(Cell cell) override
    {
        if (_currentInputMode)
            _currentInputMode->OnClicked(cell);
    }
    void InjectDoubleClick(Cell) override { }
    void InjectEntitySelected(engine::Handle<GameEntity> gameEntity) override
    {
        if (_currentInputMode)
            _currentInputMode->OnEntitySelected(gameEntity);
    }
    void InjectEntityHeldDown(engine::Handle<GameEntity> gameEntity) override
    {
        if (_currentInputMode)
            _currentInputMode->OnEntityHeldDown(gameEntity);
    }

    bool Handles(Cell cell) const override { return _currentInputMode && _currentInputMode->IsHotZone(cell); }
    bool SchouldScrollAtBorder() const override
    {
        return _currentInputMode && _currentInputMode->ShouldScrollAtBorder();
    }
    Cell CurrentCell() const override { return _currentCell; }

private:
    // Set as long as it lives, whatever is thrown meanwhile.
    class Mark {
    public:
        explicit Mark(bool& flag)
            : _flag(flag)
            , _before(std::exchange(flag, true))
        {
        }
        // Puts back the former value, not simply false: when one End runs inside another,
        // _isEnding must stay set for the outer one.
        ~Mark() { _flag = _before; }

    private:
        bool& _flag;
        bool _before;
    };

    void End(engine::Handle<IInputMode> mode, InputModeStop stop)
    {
        const Mark ending(_isEnding);
        // A mode that fails to end must not keep its successor from starting.
        engine::Guard([&] {
            if (stop == InputModeStop::Commit)
                mode->Commit();
            else
                mode->Cancel();
        });
    }

    // The mode may be at work further up the stack: often it is the one that asks for its end.
    engine::Handle<IInputMode> TakeCurrent()
    {
        KeepForThisFrame(std::exchange(_started, nullptr));
        return std::exchange(_currentInputMode, nullptr);
    }

    // The mode gets the pointer's cell before Start, so it can rely on it there. The start
    // position follows Start, and listeners hear of the change last.
    void Begin(engine::Handle<IInputMode> mode)
    {
        _currentInputMode = mode;
        mode->SetCurrentCell(_currentCell);
        mode->Start();
        if (const auto positioned = engine::HandleCast<IStartPositionInputMode>(mode))
            positioned->SetStartPosition(WorldView->GetCurrentWorldViewCell());
        OnInputModeChanged();
    }

    IdleInputMode _idleMode;
    engine::Ref<IInputMode> _started; // keeps the current mode alive, unless that is the default
    engine::Handle<IInputMode> _currentInputMode;
    Cell _currentCell;
    engine::Handle<GameEntity> _currentEntity; // where the pointer went down
    bool _isEnding = false; // a mode is in its last step
    bool _refusesSuccessors = false;
};

}

std::unique_ptr<IInputManager> MakeInputManager() { return std::make_unique<InputManager>(); }

}
