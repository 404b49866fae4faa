#pragma once

#include "model/park/NotPlacableReason.h"
#include "world/CellSet.h"

#include <vector>

namespace park {

// What the move mode asks of the entity that it moves, and tells it.
class IPlacableModule {
public:
    virtual ~IPlacableModule() = default;

    // Returns those of its cells that keep it from being put down where it is now, and fills the reasons.
    virtual world::CellSet GetInvalidCells(std::vector<NotPlacableReason>& reasons) const = 0;
    virtual bool IsCellBlocked(world::Cell cell) const = 0; // by anything but itself
    virtual bool AdjustZoomToBounds() const = 0; // Returns whether the view closes in while it is moved.

    virtual void HighlightEntities() = 0; // Points at the entities that matter for this move.
    virtual void ShowRotationEfect(float rotation) = 0; // It has just been turned to this rotation.
    virtual void PlacementStarted() = 0; // Is called soon after the start, and whenever the pointer lets go.
    virtual void PlacementCommit() = 0;
    virtual void PlacementCanceled() = 0; // The entity may go.
};

}
