#pragma once

#include "core/MessageBus.h"
#include "engine/scene/Component.h"
#include "world/EntityManager.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace engine {
class Prefab;
}
namespace park {
class AnimationModule;
class IInstanceManager;
struct GameObjectComponentRef;
}
namespace resources {
class IResourceManager;
class PrefabRepository;
}

namespace park_view {

// Draws the entities of one render layer of the current grounds. In the frame after an entity was added it
// gets a root object below this one, at the entity's place, and below that the models of its definition. Both
// go with the entity. The root object does not follow what the physics moves: a component of the model does
// that. It steps the animations of those entities that are no agents.
class EntityRenderComponent : public engine::Component {
public:
    // Returns the entity's root object, or null while it has none.
    engine::Handle<engine::Object> GetGameObjectByEntity(const world::GameEntity& entity) const;

    void Created() override;
    void FixedUpdate(float seconds) override;
    void Update(float seconds) override;

    static const engine::Table kTable;

protected:
    // Prepares a new model for its entity, before it is shown.
    virtual void CustomizePrefab(engine::Object& /* instance */, world::GameEntity&) { }
    // Is called when the model is shown and its components know their entity.
    virtual void OnPrefabApplied(engine::Object& /* instance */) { }

    std::string _layerName = world::LAYER_GAME_OBJECT;
    core::EnsuredService<park::IInstanceManager> _instanceManager;

private:
    void Add(const world::Entities& entities);
    void AddGameEntity(world::GameEntity& entity);
    void RemoveGameEntity(world::GameEntity& entity);
    void UpdateTransformOfEntity(const world::GameEntity& entity) const;
    void RecreateVisuals(world::GameEntity& entity);
    void RemoveVisuals(world::GameEntity& entity, engine::Object& root);
    void TryToApplyPrefab(engine::Object& root, const park::GameObjectComponentRef& component);
    void OnPrefabLoaded(const std::string& name);
    void ApplyPrefab(engine::Object& root, const std::string& name);

    world::Entities _toAdd;
    std::vector<engine::Handle<park::AnimationModule>> _animatedObjects;
    std::map<uint64_t, engine::Handle<engine::Object>> _objectsByEntity; // by the entity's instance id
    std::multimap<std::string, engine::Handle<engine::Object>> _gameObjectsWaitingForPrefab; // by its name
    std::set<std::string> _missingModels; // The log has told of these.

    core::EnsuredService<core::IMessageBus> _eventBus;
    core::EnsuredService<resources::IResourceManager> _resourceManager;
    core::EnsuredService<resources::PrefabRepository> _prefabRepo;
    std::vector<engine::Subscription> _tokens;
    bool _outlinesCells = false; // for developers, while their overlay is shown
};

}
