/*
 * Keeps one rectangle in the path network for a tile, from construction until Dispose, and moves
 * it once the tile has settled in a new cell.
 */
#include "park/paths/NavRectEntityModule.h"

#include "world/GameEntity.h"

namespace park {

NavRectEntityModule::NavRectEntityModule(PathManager& pathManager, const world::GameEntity& owner)
    : _pathManager(&pathManager)
{
    const world::Cell cell = owner.Spatial->Cell();
    const world::Rectangle2D& bounds = owner.Spatial->OccupiedCells().Bounds();
    _rect = engine::MakeRef<NavRect>(cell.X(), cell.Y(), bounds.Width, bounds.Height, true);
    pathManager.AddNavRect(_rect);
}

void NavRectEntityModule::OnEntityStateChanged(world::GameEntityState, world::GameEntityState newState)
{
    const world::Cell cell = Owner()->Spatial->Cell();
    const bool hasMoved = cell.X() != _rect->Area().X || cell.Y() != _rect->Area().Y;
    // MoveTo tells the listeners of the network, so a tile that settles where it was must not get
    // here.
    if (newState == world::GameEntityState::Default && hasMoved)
        _rect->MoveTo(cell.X(), cell.Y());
}

void NavRectEntityModule::Dispose()
{
    // The member is emptied first, so the module lets go of the rectangle even when the manager is
    // already gone.
    if (const auto rect = std::exchange(_rect, nullptr); _pathManager)
        _pathManager->RemoveNavRect(rect);
}

}
