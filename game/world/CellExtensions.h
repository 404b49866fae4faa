#pragma once

#include "engine/base/Text.h"
#include "world/Cell.h"

#include <glm/vec3.hpp>

// A cell is one unit of the scene. Its X is the scene's x, its Y the scene's z, and its Z the height y.
namespace world {

// Returns the cell's corner.
inline glm::vec3 ToWorldPos(Cell cell) { return {cell.X(), cell.Z(), cell.Y()}; }

// Returns a point just above the ground in the middle of the cell, whatever its level is.
inline glm::vec3 CenterWorldPos(Cell cell) { return {cell.X() + 0.5, 0.25, cell.Y() + 0.5}; }

// Each coordinate is cut off towards zero.
inline Cell FromWorldToCell(const glm::vec3& point)
{
    return Cell::GetCell(engine::ToInt32(point.x), engine::ToInt32(point.z), engine::ToInt32(point.y));
}

}
