#pragma once

#include "engine/base/Text.h"
#include "world/Cell.h"

#include <glm/vec3.hpp>

namespace engine {
struct Colour;
}

// A cell is one unit of the scene. Its X is the scene's x, its Y the scene's z, and its Z the height y.
namespace world {

// Returns the cell's corner.
inline glm::vec3 ToWorldPos(Cell cell) { return {cell.X(), cell.Z(), cell.Y()}; }

// Returns a point just above the ground in the middle of the cell, whatever its level is.
inline glm::vec3 CenterWorldPos(Cell cell) { return {cell.X() + 0.5, 0.25, cell.Y() + 0.5}; }

// Returns the same point along the axes of cells: column, row, height.
inline glm::vec3 CenterPos(Cell cell) { return {cell.X() + 0.5, cell.Y() + 0.5, 0.25}; }

// Each coordinate is cut off towards zero.
inline Cell FromWorldToCell(const glm::vec3& point)
{
    return Cell::GetCell(engine::ToInt32(point.x), engine::ToInt32(point.z), engine::ToInt32(point.y));
}

// The park begins behind this row. A rectangle of the paths that begins in it counts as in the park already.
constexpr int kParkBorderRow = 20;
inline bool InPark(Cell cell) { return cell.Y() > kParkBorderRow; }

// Outlines the cell for developers during this frame; `xed` adds both diagonals.
void DrawGizmo(Cell cell, const engine::Colour& colour, bool xed = false);

}
