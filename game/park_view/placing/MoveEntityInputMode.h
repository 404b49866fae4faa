#pragma once

#include "core/MessageBus.h"
#include "engine/scene/Routine.h"
#include "park/building/IPlacableModule.h"
#include "world/InputManager.h"

#include <deque>
#include <optional>
#include <vector>

namespace park_view {

// Marks a mode that waits for a button to commit it.
class ICommittableInputMode {
public:
    virtual ~ICommittableInputMode() = default;
};

struct MoveSettings {
    bool Drag = false; // The entity follows the pointer from the start, until that lets go.
    bool DiscardFirstInvalidMsg = true; // The start does not say why the entity does not fit.
    int StepSize = 1; // the grid on which it moves, in cells
    bool ShouldZoom = true, ShouldRevert = true; // They count only while the player's setting allows zooming.
};

// Moves one entity by drags, taps and arrows, and marks which of its cells fit. The entity is in the state
// Placing from the making of the mode to its end. A commit where it does not fit says why and acts as a
// cancel. The mode cancels itself when the entity is removed or the player leaves the grounds.
class MoveEntityInputMode : public world::InputMode, public ICommittableInputMode {
public:
    static constexpr const char* HINT_TYPE = "hint_move";

    MoveEntityInputMode(world::GameEntity& entity, const MoveSettings& settings);
    ~MoveEntityInputMode() override { StopListening(); }

    const engine::Handle<world::GameEntity>& Entity() const { return _entity; }
    bool Fits() const
    {
        return _invalidReasons && _invalidReasons->empty();
    } // It is false before the first check.

    // Returns the directions of ShowMoveArrowsMessage in which no placed object stands beside the entity.
    int GetNotBlockedDirections() const;

    // All modes share the last two cells that were noted. A refused tap first tries to go on in their
    // direction.
    void EnqueueLastCell() const;
    static void ResetPrevCells() { _prevCells.clear(); }

    void Start() override;
    void SetDown(bool down, world::Cell cell, engine::Handle<world::GameEntity> entity) override;
    void OnClicked(world::Cell cell) override;
    bool IsHotZone(world::Cell cell) const override;
    bool ShouldScrollAtBorder() const override { return true; }

protected:
    void CommitInternal() final;
    void CancelInternal() final;
    void CleanUp() final;
    void OnCurrentCellSet(world::Cell cell, bool changed) override;

    // The two ends of a move whose entity is still there.
    virtual void Keep();
    virtual void Revert();

    void MoveTo(world::Cell target);
    void Renew(); // Checks the place and marks it.
    void ShowMessages(world::Cell cell);

    engine::Handle<world::GameEntity> _entity;
    engine::Handle<park::IPlacableModule> _placableModule;
    core::EnsuredService<core::IMessageBus> _bus;

private:
    engine::Routine MarkAfterThisFrame();
    engine::Routine TellModuleSoon();
    void Listen();
    void StopListening();
    void ZoomIn();
    void RenewInvalidCells();
    world::Cell Snapped(world::Cell cell) const;
    world::Cell DetermineNextCell() const;
    bool IsFree(world::Cell corner) const;

    static inline std::deque<world::Cell> _prevCells; // the older one first

    MoveSettings _settings;
    core::EnsuredService<world::IInputManager> _inputManager;
    world::Cell _startCell;
    world::Cell _referenceCell; // where the pointer holds the entity; none while it does not
    std::optional<std::vector<park::NotPlacableReason>> _invalidReasons; // of the last check
    float _zoomFactor = 0; // from 0, which is off, to 1
    bool _revertsZoom = false;
    bool _started = false;
    engine::RoutineHandle _marking, _telling;
    std::vector<engine::Subscription> _tokens;
};

}
