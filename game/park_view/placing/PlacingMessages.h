#pragma once

#include "core/MessageBus.h"
#include "world/CellSet.h"

#include <glm/vec2.hpp>

namespace park_view {

// Each of these two replaces the cells of its kind that are marked.
struct ShowValidCellsMessage : core::MessageBase {
    world::CellSet Cells;
};

struct ShowNeutralCellsMessage : core::MessageBase {
    world::CellSet Cells;
};

struct ShowInvalidCellsMessage : core::MessageBase {
    world::CellSet Cells;
    bool HideOld = false; // Otherwise they join those that are marked already.
};

struct HideInvalidCellsMessage : core::MessageBase {
    world::CellSet Cells;
};

// Says in which directions the arrows may move what covers these cells.
struct ShowMoveArrowsMessage : core::MessageBase {
    enum Direction {
        None = 0,
        East = 1,
        South = 2,
        West = 4,
        North = 8,
        All = 15
    }; // North is the row before.

    world::CellSet Cells;
    int Directions = None;
};

struct MoveArrowClickedMessage : core::MessageBase {
    glm::vec2 Direction{0}; // steps along the columns and the rows
};

// Opens or closes the panel with which tiles are removed.
struct ToggleRemoveGroundsUIMessage : core::MessageBase {
    bool Show = false;
};

}
