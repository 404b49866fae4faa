#pragma once

#include "core/MessageBus.h"
#include "engine/base/Handle.h"
#include "engine/base/Ref.h"
#include "world/Cell.h"
#include "world/GameEntityType.h"

#include <memory>
#include <string>
#include <vector>

namespace world {

class GameEntity;

using Entities = std::vector<engine::Handle<GameEntity>>;

// Render layers.
inline const std::string LAYER_GAME_OBJECT =
    "GameObject"; // what stands on the grounds, the ball and the goals
inline const std::string LAYER_GROUND = "Ground";
inline const std::string LAYER_AGENT = "Agent"; // whoever walks: visitors, advisors, footballers

enum class Agents { Include, Ignore };

// The entities of one world, and the questions that the game asks about them. Answers given by reference are
// the live lists: copy them before doing anything that adds, moves or removes an entity.
class IEntityManager : public engine::Living {
public:
    // An entity needs its spatial and its render module by now.
    virtual void AddEntity(const engine::Ref<GameEntity>& ent) = 0;
    virtual void AddEntities(
        const std::vector<engine::Ref<GameEntity>>& entities, const std::string& layer) = 0;
    // They are disposed, also those that were never added.
    virtual void RemoveEntity(engine::Handle<GameEntity> entity) = 0;
    virtual void RemoveEntities(Entities entities) = 0;

    virtual const Entities& GetEntities() const = 0; // in the order in which they were added
    virtual const Entities& GetEntitiesOfType(GameEntityType type) const = 0;
    virtual const Entities& GetEntitiesOfRendererLayer(const std::string& layer) const = 0;
    virtual const Entities& GetEntitiesAt(Cell cell) const = 0; // on any level
    virtual Entities GetEntitiesOfTypes(const std::vector<GameEntityType>& types) const = 0;
    virtual Entities GetLayerEntitiesAt(Cell cell, const std::string& layerName) const = 0;
    // Agents count where their anchor is.
    virtual Entities GetNonGroundEntitiesAt(Cell cell, Agents agents) const = 0;
    virtual Entities GetNonGroundEntitiesAtOfTypes(
        Cell cell, const std::vector<GameEntityType>& types) const = 0;
    // The ground tile that is anchored there; null when there is none, and an error when there are two.
    virtual engine::Handle<GameEntity> GetGroundEntity(Cell cell) const = 0;
    // None for an entity that is not here.
    virtual GameEntityType GetGameEntityType(engine::Handle<GameEntity> entity) const = 0;

    // Kept in a list of their own, without any of the above.
    virtual void AddStaticEntity(const engine::Ref<GameEntity>& entity) = 0;
    virtual void RemoveStaticEntity(engine::Handle<GameEntity> entity) = 0;
    virtual const std::vector<engine::Ref<GameEntity>>& GetStaticEntities() const = 0;

    // Disposes its entities, but not the static ones.
    virtual void Dispose() = 0;
};

// Tells the bus of what it adds and removes.
std::unique_ptr<IEntityManager> MakeEntityManager(core::Service<core::IMessageBus> messageBus);
// Does not, as for the grounds of a friend.
std::unique_ptr<IEntityManager> MakeSilentEntityManager(core::Service<core::IMessageBus> messageBus);

}
