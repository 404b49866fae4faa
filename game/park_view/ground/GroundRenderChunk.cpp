/*
 * Holds the material, group and transition code of each cell of one square and counts cells by
 * them.
 */
#include "park_view/ground/GroundRenderChunk.h"

#include <algorithm>

namespace park_view {

bool GroundRenderChunk::Contains(world::Cell cell) const
{
    // With the origin 20 the cells 20 to 39 belong to it.
    return cell.Z() == 0 && cell.X() >= X && cell.X() < X + kSize && cell.Y() >= Y && cell.Y() < Y + kSize;
}

void GroundRenderChunk::ResetMaterialIds() { _cells.fill(Ground()); }

void GroundRenderChunk::SetMaterialId(world::Cell cell, int materialId, int transitionGroupId)
{
    // This also sets the cell's transition code back to 0. The cell must lie inside the chunk.
    _cells[IndexOf(cell.X(), cell.Y())] = {materialId, transitionGroupId};
}

int GroundRenderChunk::GetMaterialCount(int materialId) const
{
    return static_cast<int>(std::ranges::count(_cells, materialId, &Ground::MaterialId));
}

int GroundRenderChunk::GetTransitionIdCount(int materialId) const
{
    return static_cast<int>(std::ranges::count_if(
        _cells, [&](const Ground& cell) { return cell.MaterialId == materialId && cell.TransitionId > 0; }));
}

}
