/*
 * Provides the two entity managers, one that keeps quiet and one derived from it that also
 * publishes what is added and removed. Both leave storage and indexing to an EntityCollection and
 * keep static entities in a separate list. Simple questions return the collection's live lists,
 * while combined or filtered ones build a new list. On removal an entity leaves the indices first,
 * then loses its manager, and is disposed last.
 */
#include "world/EntityManager.h"

#include "world/EntityCollection.h"
#include "world/EntityMessages.h"

#include <algorithm>
#include <iterator>

namespace world {
namespace {

template <class Wanted>
Entities Filtered(const Entities& entities, Wanted isWanted)
{
    Entities found;
    std::ranges::copy_if(entities, std::back_inserter(found), isWanted);
    return found;
}

class SilentEntityManager : public IEntityManager {
public:
    explicit SilentEntityManager(core::Service<core::IMessageBus> messageBus)
        : _entities(*messageBus)
    {
    }

    // Single calls go through the virtual batch methods, so the derived manager announces them as
    // well without overriding these. The layer is read here, before the entity is added, hence the
    // need for a renderer.
    void AddEntity(const engine::Ref<GameEntity>& ent) final { AddEntities({ent}, ent->Renderer()->Layer); }
    void RemoveEntity(engine::Handle<GameEntity> entity) final { RemoveEntities({entity}); }

    void AddEntities(const std::vector<engine::Ref<GameEntity>>& entities, const std::string&) override
    {
        for (const auto& entity : entities) {
            // The entity's modules hear of the manager before the entity is filed. What they
            // change about its layer or cells is thus filed correctly, but they do not find it in
            // the lists yet.
            entity->SetEntityManager(this);
            _entities.Add(entity);
        }
    }

    // Taken by value, because a caller may pass a live list such as GetEntities(), which shrinks
    // while this loop runs.
    void RemoveEntities(Entities entities) override
    {
        for (const auto& entity : entities) {
            if (!entity)
                continue; // gone with one before it
            // Holds the entity for the rest of the round, as the collection gives up its own Ref.
            // It is empty for an entity that was never added, which is still detached and disposed
            // below.
            const engine::Ref<GameEntity> kept = _entities.Remove(entity);
            entity->SetEntityManager(nullptr);
            // Asked again because listeners told of the lost manager may have disposed the entity
            // already.
            if (entity)
                entity->Dispose();
        }
    }

    const Entities& GetEntities() const override { return _entities.All(); }

    const Entities& GetEntitiesOfType(GameEntityType type) const override
    {
        return _entities.GetEntitiesOfTypeName(type.TypeString());
    }

    const Entities& GetEntitiesOfRendererLayer(const std::string& layer) const override
    {
        return _entities.GetEntitiesOfRendererLayer(layer);
    }

    const Entities& GetEntitiesAt(Cell cell) const override
    {
        return _entities.GetEntitiesOccupying(cell.X(), cell.Y());
    }

    Entities GetEntitiesOfTypes(const std::vector<GameEntityType>& types) const override
    {
        // Follows the order of the types, not the order of adding. A type named twice brings its
        // entities twice.
        Entities all;
        for (const GameEntityType type : types)
            std::ranges::copy(GetEntitiesOfType(type), std::back_inserter(all));
        return all;
    }

    Entities GetLayerEntitiesAt(Cell cell, const std::string& layerName) const override
    {
        // Compares the layer that the renderer has now, whereas GetEntitiesOfRendererLayer goes by
        // the one last filed.
        return Filtered(
            GetEntitiesAt(cell), [&](const auto& entity) { return entity->Renderer()->Layer == layerName; });
    }

    Entities GetNonGroundEntitiesAt(Cell cell, Agents agents) const override
    {
        Entities found = GetLayerEntitiesAt(cell, LAYER_GAME_OBJECT);
        // Agents are sought through their whole layer, since the cell index knows covered cells
        // and not anchors. One anchored at (2, 3) that also covers (3, 3) is found for the first
        // cell and not for the second.
        if (agents == Agents::Include)
            std::ranges::copy_if(GetEntitiesOfRendererLayer(LAYER_AGENT), std::back_inserter(found),
                [&](const auto& agent) { return agent->Spatial->Cell() == cell; });
        return found;
    }

    Entities GetNonGroundEntitiesAtOfTypes(Cell cell, const std::vector<GameEntityType>& types) const override
    {
        // The types alone decide here; the layer is not looked at. An entity without a provider
        // never matches.
        return Filtered(GetEntitiesAt(cell), [&](const auto& entity) {
            const auto provider = entity->template GetModule<ITemplateNameProviderModule>();
            return provider && std::ranges::find(types, provider->GameEntityType()) != types.end();
        });
    }

    engine::Handle<GameEntity> GetGroundEntity(Cell cell) const override
    {
        engine::Handle<GameEntity> ground;
        for (const auto& entity : GetEntitiesAt(cell)) {
            // The cell index also brings tiles that merely reach this cell. A tile anchored at (0,
            // 0) that covers (1, 1) is passed over when (1, 1) is asked for.
            if (entity->Renderer()->Layer != LAYER_GROUND || entity->Spatial->Cell() != cell)
                continue;
            // The loop goes on after the first match just to notice a second.
            if (ground)
                throw engine::Error("two ground tiles at " + cell.ToString());
            ground = entity;
        }
        return ground;
    }

    GameEntityType GetGameEntityType(engine::Handle<GameEntity> entity) const override
    {
        return _entities.GetTypeOfEntity(entity);
    }

    void AddStaticEntity(const engine::Ref<GameEntity>& entity) override
    {
        _staticEntities.push_back(entity);
    }

    void RemoveStaticEntity(engine::Handle<GameEntity> entity) override
    {
        // Compares by address through the projection. Erasing gives up the Ref but neither
        // disposes the entity nor changes its manager.
        const auto found = std::ranges::find(_staticEntities, entity.Get(), &engine::Ref<GameEntity>::Get);
        if (found != _staticEntities.end())
            _staticEntities.erase(found);
    }

    const std::vector<engine::Ref<GameEntity>>& GetStaticEntities() const override { return _staticEntities; }

    void Dispose() override { _entities.Dispose(); }

private:
    EntityCollection _entities;
    std::vector<engine::Ref<GameEntity>> _staticEntities;
};

class EntityManager final : public SilentEntityManager {
public:
    explicit EntityManager(core::Service<core::IMessageBus> messageBus)
        : SilentEntityManager(messageBus)
        , _messageBus(messageBus)
    {
    }

    void AddEntities(const std::vector<engine::Ref<GameEntity>>& entities, const std::string& layer) override
    {
        // Added first, so that whoever receives the message can already find the entities. The
        // batch makes one message, with the layer as the caller gave it.
        SilentEntityManager::AddEntities(entities, layer);
        Entities added;
        for (const auto& entity : entities)
            added.push_back(entity.Get());
        _messageBus->Publish(EntitiesAddedMessage{this, added, layer});
    }

    void RemoveEntities(Entities entities) override
    {
        // Published before anything is taken out, with a copy of the list. Entities that a
        // receiver disposes read null afterwards and are skipped by the base method.
        _messageBus->Publish(EntitiesRemovedMessage{this, entities});
        SilentEntityManager::RemoveEntities(std::move(entities));
    }

private:
    core::Service<core::IMessageBus> _messageBus;
};

}

std::unique_ptr<IEntityManager> MakeEntityManager(core::Service<core::IMessageBus> messageBus)
{
    return std::make_unique<EntityManager>(messageBus);
}

std::unique_ptr<IEntityManager> MakeSilentEntityManager(core::Service<core::IMessageBus> messageBus)
{
    return std::make_unique<SilentEntityManager>(messageBus);
}

}
