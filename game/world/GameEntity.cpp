#include "world/GameEntity.h"

#include "world/EntityManager.h"
#include "world/KeepForThisFrame.h"

namespace world {
namespace {

// Stands in while an entity belongs to nobody.
class NullEntityManager final : public IEntityManager {
public:
    // Calls have no effect here. In particular, an entity passed to RemoveEntity is not disposed,
    // as it would be by a real manager.
    void AddEntity(const engine::Ref<GameEntity>&) override { }
    void AddEntities(const std::vector<engine::Ref<GameEntity>>&, const std::string&) override { }
    void RemoveEntity(engine::Handle<GameEntity>) override { }
    void RemoveEntities(Entities) override { }
    const Entities& GetEntities() const override { return _none; }
    const Entities& GetEntitiesOfType(GameEntityType) const override { return _none; }
    const Entities& GetEntitiesOfRendererLayer(const std::string&) const override { return _none; }
    const Entities& GetEntitiesAt(Cell) const override { return _none; }
    Entities GetEntitiesOfTypes(const std::vector<GameEntityType>&) const override { return {}; }
    Entities GetLayerEntitiesAt(Cell, const std::string&) const override { return {}; }
    Entities GetNonGroundEntitiesAt(Cell, Agents) const override { return {}; }
    Entities GetNonGroundEntitiesAtOfTypes(Cell, const std::vector<GameEntityType>&) const override
    {
        return {};
    }
    engine::Handle<GameEntity> GetGroundEntity(Cell) const override { return {}; }
    GameEntityType GetGameEntityType(engine::Handle<GameEntity>) const override { return {}; }
    void AddStaticEntity(const engine::Ref<GameEntity>&) override { }
    void RemoveStaticEntity(engine::Handle<GameEntity>) override { }
    const std::vector<engine::Ref<GameEntity>>& GetStaticEntities() const override { return _noStatic; }
    void Dispose() override { }

private:
    // Members, because answers given by reference need a list that outlives the call.
    const Entities _none;
    const std::vector<engine::Ref<GameEntity>> _noStatic;
};

}

void GameEntity::SetRenderer(const engine::Ref<IRenderModule>& renderer)
{
    _renderer = renderer;
    if (_renderer)
        _renderer->Owner = this;
}

IEntityManager& GameEntity::EntityManager() const
{
    // Made on first use and never deleted, so the reference stays valid even for entities that go
    // while the program ends.
    static auto& nobody = *new NullEntityManager;
    return _entityManager ? *_entityManager : nobody;
}

void GameEntity::SetEntityManager(engine::Handle<IEntityManager> manager)
{
    IEntityManager& old = EntityManager();
    _entityManager = manager;
    ForEachModule<IGameEntityManagerListener>([&](auto& listener) { listener.OnNewEntityManager(old); });
}

void GameEntity::SetCurrentState(GameEntityState state)
{
    const GameEntityState old = std::exchange(_currentState, state);
    // A listener may change it again: the later ones see the newer state.
    ForEachModule<IGameEntityStateListener>(
        [&](auto& listener) { listener.OnEntityStateChanged(old, _currentState); });
}

void GameEntity::AddModule(const engine::Ref<Module>& module)
{
    // The owner is set before the module joins the list, so an override of SetOwner that looks for
    // modules finds only earlier ones.
    if (const auto owned = engine::RefCast<IGameEntityModule>(module))
        owned->SetOwner(this);
    _modules.push_back(module);
    // A remembered answer may be a null that the new module would now fill.
    _found.clear();
}

// GetModule calls this once for each class it is asked for and keeps the number, which is the
// index into _found in every entity: 0 for the first class, 1 for the next.
size_t GameEntity::NewKind()
{
    static size_t kinds = 0;
    return kinds++;
}

void GameEntity::Release(const std::vector<engine::Ref<Module>>& modules)
{
    // All modules are disposed before the first loses its owner, so each can still reach the
    // entity and its neighbours from its Dispose.
    for (const auto& module : modules) {
        KeepForThisFrame(module);
        module->Dispose();
    }
    for (const auto& module : modules) {
        if (const auto owned = engine::RefCast<IGameEntityModule>(module))
            owned->SetOwner(nullptr);
    }
}

void GameEntity::Dispose()
{
    // Set before the modules are told, so a module that disposes its entity again returns here,
    // and a running ForEachModule calls no further ones.
    if (std::exchange(_disposed, true))
        return;
    KeepForThisFrame(weak_from_this().lock());
    KeepForThisFrame(Spatial);
    KeepForThisFrame(_renderer);
    // Works on a copy, since a module may change the list while it is disposed. Spatial, renderer
    // and manager remain set until this is done.
    Release(std::vector(_modules));
    _modules.clear();
    _found.clear();
    _entityManager = nullptr;
    Spatial = nullptr;
    _renderer = nullptr;
    _currentState = GameEntityState::Undefined;
    EndLife();
}

}
