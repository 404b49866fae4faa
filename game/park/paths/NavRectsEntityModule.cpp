/*
 * Turns the walkable cells of an object into single-cell rectangles and swaps them for new ones
 * when its state or construction changes. A removed rectangle cannot rejoin the network, so each
 * update makes fresh ones.
 */
#include "park/paths/NavRectsEntityModule.h"

#include "world/GameEntity.h"

#include <numbers>

namespace park {

// The walkable cells are turned and shifted as the object's own cells are.
world::CellSet NavRectsEntityModule::PlacedCells() const
{
    const world::ISpatialModule& spatial = *Owner()->Spatial;
    world::CellSet cells = _walkableCells;
    if (spatial.Rotation() != 0) {
        const double radians = spatial.Rotation() * std::numbers::pi / 180;
        // The corner is that of the whole turned footprint, not of the walkable cells, which keeps
        // their offset within the object. If it is (-1, 0), they shift by (1, 0).
        const world::Cell corner = spatial.LocalCells().RotatedAround(0, 0, radians).GetTopLeftCell();
        cells = cells.RotatedAround(0, 0, radians).Translated(-corner.X(), -corner.Y(), 0);
    }
    return cells.Translated(spatial.Cell().X(), spatial.Cell().Y(), 0);
}

void NavRectsEntityModule::UpdateNavRects()
{
    if (Owner()->CurrentState() != world::GameEntityState::Default)
        return;
    // This must empty the list first, since registering appends to it and then adds all of it to
    // the manager.
    RemoveNavRects();
    RegisterNavRects();
}

void NavRectsEntityModule::RegisterNavRects()
{
    for (const world::Cell cell : PlacedCells())
        _rects.push_back(engine::MakeRef<NavRect>(cell.X(), cell.Y(), 1, 1, false));
    // The entrance is named first, because the listeners look for it.
    if (_role == Role::Entrance && !_rects.empty())
        _pathManager->ParkEntrance = _rects.front().Get();
    _pathManager->AddNavRects(_rects);
}

void NavRectsEntityModule::RemoveNavRects()
{
    if (!_rects.empty() && _pathManager)
        _pathManager->RemoveNavRects(std::exchange(_rects, {}));
}

}
