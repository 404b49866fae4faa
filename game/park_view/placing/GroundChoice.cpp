#include "park_view/placing/GroundChoice.h"

#include "park/building/ParkObjectDataProvider.h"
#include "park/entities/GameEntityTypeVel.h"
#include "park_view/placing/PlacingMessages.h"
#include "world/GameEntity.h"

namespace park_view {

bool GroundChoice::IsGround(const engine::Handle<world::GameEntity>& entity)
{
    return entity && entity->EntityManager().GetGameEntityType(entity) == park::GameEntityTypeVel::GROUNDS;
}

void GroundChoice::Toggle(world::GameEntity& tile)
{
    if (std::erase(_toRemove, engine::Handle(&tile)) > 0) {
        _bus->Publish(HideInvalidCellsMessage{this, tile.Spatial->OccupiedCells()});
        return;
    }
    _toRemove.push_back(&tile);
    _bus->Publish(ShowInvalidCellsMessage{this, tile.Spatial->OccupiedCells(), false});
}

void GroundChoice::ShowMarks() const
{
    world::CellSet cells;
    for (const auto& tile : _toRemove) {
        if (tile)
            cells.Merge(tile->Spatial->OccupiedCells());
    }
    _bus->Publish(ShowInvalidCellsMessage{this, cells, true});
}

void GroundChoice::HideMarks() const { _bus->Publish(ShowInvalidCellsMessage{this, {}, true}); }

void GroundChoice::RemoveAll()
{
    for (const auto& tile : std::exchange(_toRemove, {})) {
        if (tile)
            tile->GetModule<park::IGameEntityDataProvider>()->CommitEntityRemoval();
    }
}

}
