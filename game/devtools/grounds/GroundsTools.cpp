/*
 * Turns requests from a developer's panel into entities and commands of the running park. New
 * objects pass through AddNew, which adds an entity in the Placing state to the main instance, and
 * the caller then finishes it: CommitEntityCreation for the sample, CommitUpdate for a painted
 * tile, or the placement mode for an object that is moved by hand. Stock is read from the club and
 * raised by commands to the change service, so no state is kept here.
 */
#include "devtools/grounds/GroundsTools.h"

#include "devtools/editor/DatabaseComponent.h"
#include "engine/scene/Object.h"
#include "model/park/BuildingRules.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/RewardActions.h"
#include "model/triggers/TriggerRules.h"
#include "net/Changes.h"
#include "park/InstanceManager.h"
#include "park/building/EntityPlacementModule.h"
#include "park/building/ParkObjectDataProvider.h"
#include "park/entities/FactoryManager.h"
#include "park/entities/GameEntityTypeVel.h"
#include "world/InputManager.h"

#include <cmath>

namespace devtools::GroundsTools {
namespace {

using core::EnsuredService;

const model::Club& Club() { return EnsuredService<net::IChanges>()->Club(); }
world::IEntityManager& Entities() { return *EnsuredService<park::IInstanceManager>()->Main().EntityManager; }
void CancelMode() { EnsuredService<world::IInputManager>()->StopInputMode(world::InputModeStop::Cancel); }

// Returns a new entity at that place, which the club does not have yet.
world::GameEntity& AddNew(const std::string& kind, world::Cell cell, float rotation = 0)
{
    // The id alone decides the type. One that is not found among the ground templates is made as a
    // decoration.
    const bool isTile = static_cast<bool>(core::FindById(Club().Templates->Prototypes->Grounds, kind));
    const engine::Ref<world::GameEntity> entity = EnsuredService<park::IFactoryManager>()->CreateNewEntity(
        kind, isTile ? typeid(park::VOGround) : typeid(park::VODecoration));
    entity->SetCurrentState(world::GameEntityState::Placing);
    entity->Spatial->MoveTo(cell);
    entity->Spatial->SetRotation(rotation);
    Entities().AddEntity(entity);
    return *entity;
}

park::IGameEntityDataProvider& ProviderOf(const world::GameEntity& entity)
{
    return *entity.GetModule<park::IGameEntityDataProvider>();
}

}

void BuildSample(const engine::Object& layout)
{
    using park::GameEntityTypeVel;

    // The running mode ends first, as it could still be working on an object that the loop
    // removes.
    CancelMode();
    for (const auto& entity :
        Entities().GetEntitiesOfTypes({GameEntityTypeVel::DECORATIONS, GameEntityTypeVel::GROUNDS}))
        ProviderOf(*entity).CommitEntityRemoval();
    for (const IDatabaseComponent* const component : layout.GetAllBelow<IDatabaseComponent>()) {
        const engine::Ref<DBInfo> info = engine::RefCast<DBInfo>(component->GetDBInfo());
        const world::Cell cell = world::Cell::GetCell(info->cell_x, info->cell_y, info->cell_z);
        // Rounds to quarter turns from 0 to 3. The 4 keeps angles down to -360 from going
        // negative: -90 gives -1 + 4 = 3, thus 270, and 360 gives 8, thus 0.
        const float quarters = std::fmod(std::round(info->rotation / 90) + 4, 4.f);
        ProviderOf(AddNew(info->identifier, cell, 90 * quarters)).CommitEntityCreation();
    }
}

void GrantStock(int amount)
{
    for (const auto& factory : EnsuredService<park::IFactoryManager>()->Factories()) {
        for (const auto& kind : factory->GetTemplates()) {
            const auto action = engine::MakeRef<triggers::AddProductAction>();
            action->ProductId = kind->Id.Value();
            action->Amount = amount;
            EnsuredService<net::IChanges>()->Make(triggers::ExecuteActionCommand{action});
        }
    }
}

int StockOf(const std::string& kind) { return products::GetProductCount(Club(), kind); }

bool LayTile(const std::string& kind, world::Cell cell)
{
    if (StockOf(kind) < 1 || !park::kGrounds.Contains(cell.X(), cell.Y()))
        return false;
    // Every cell of a square leads to the same corner. If the tile size were 4, x = 10 would move
    // by -(10 % 4) to 8.
    const world::Cell corner =
        cell.Translated(-(cell.X() % park::kTileSize), -(cell.Y() % park::kTileSize), 0);
    const park::VOGroundTemplate& tile = *core::FindById(Club().Templates->Prototypes->Grounds, kind);
    // The check comes before AddNew, so a refused tile leaves no entity behind.
    if (!park::CheckPlace(Club(), tile, park::FootprintOf(tile, corner.X(), corner.Y(), 0), {}).Fits())
        return false;
    ProviderOf(AddNew(kind, corner)).CommitUpdate();
    return true;
}

void StartPlacing(const std::string& kind, world::Cell cell)
{
    CancelMode();
    AddNew(kind, cell).GetModule<park::EntityPlacementModule>()->StartPlacementMode();
}

}
