#pragma once

#include "core/MessageBus.h"
#include "world/EntityManager.h"
#include "world/GameEntity.h"

#include <array>
#include <map>
#include <unordered_map>

namespace world {

// The entities of one world, indexed by type, cell and layer. The indices follow whatever an entity's spatial
// publisher tells of it.
class EntityCollection {
public:
    explicit EntityCollection(core::IMessageBus& messageBus);

    void Add(const engine::Ref<GameEntity>& item); // again: only brings the indices up to date
    engine::Ref<GameEntity> Remove(engine::Handle<GameEntity> item); // empty when it was not here
    bool Contains(engine::Handle<GameEntity> item) const
    {
        return item && _filings.contains(item->GetInstanceId());
    }
    void Clear();
    int Count() const { return static_cast<int>(_entities.size()); }

    // Live lists, as in IEntityManager.
    const Entities& All() const { return _entities; }
    const Entities& GetEntitiesOfTypeName(const std::string& type) const;
    const Entities& GetEntitiesOfRendererLayer(const std::string& layer) const;
    const Entities& GetEntitiesOccupying(int x, int y) const;
    GameEntityType GetTypeOfEntity(engine::Handle<GameEntity> entity) const;

    void Dispose(); // of the entities too

private:
    // What an entity is found by. It is taken out of the indices by this, whatever has become of it since.
    struct Filing {
        engine::Ref<GameEntity> Entity;
        std::string Type;
        std::string Layer;
        std::vector<Cell> Cells;
    };

    static Filing Describe(const engine::Ref<GameEntity>& entity);
    void FileCells(const Filing& filing);
    void TakeOutCells(const Filing& filing);
    void Refile(engine::Handle<GameEntity> entity);

    std::unordered_map<uint64_t, Filing> _filings; // by instance id
    std::unordered_map<uint64_t, Entities> _entitiesByCell; // the levels of a place are one
    std::map<std::string, Entities> _entitiesByType;
    std::map<std::string, Entities> _entitiesByLayer;
    Entities _entities; // in the order in which they were added
    std::array<engine::Subscription, 3> _subscriptions;
};

}
