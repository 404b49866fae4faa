/*
 * Keeps a scene object, the root, for each entity of the current park on its layer, and hangs the
 * entity's models below it. Messages from the bus drive it: added entities queue until the next
 * Update, which makes and places their roots and then applies the models. A model whose prefab is
 * still loading waits in a map until the prefab repository reports it. A new state or shape
 * rebuilds the models, while a turn only changes the transform of the root and the offsets below
 * it. The animations of entities other than agents are stepped here too, in FixedUpdate.
 */
#include "park_view/entities/EntityRenderComponent.h"

#include "core/Initializer.h"
#include "engine/base/Log.h"
#include "park/InstanceManager.h"
#include "park/agents/AnimationModule.h"
#include "park/entities/GameObjectDefinition.h"
#include "park_view/entities/GameObjectOffset.h"
#include "park_view/entities/MeshRenderModule.h"
#include "resources/PrefabRepository.h"
#include "world/EntityMessages.h"
#include "world/GameEntity.h"
#include "world/GameEntityComponent.h"
#include "world/GameEntityEditorComponent.h"

#include <algorithm>

namespace park_view {

using world::GameEntity;

namespace {

// The offsets depend on the entity's rotation, so this has to run after each turn and for each new
// model.
void AdjustOffsets(const engine::Object& root, const GameEntity& entity)
{
    for (GameObjectOffset* const offset : root.GetAllBelow<GameObjectOffset>())
        offset->AdjustOffset(entity.Spatial->Rotation());
}

// Each of these types stands for one model. A component of another type is skipped.
bool IsOfKnownType(const park::GameObjectComponentRef& component)
{
    constexpr std::string_view kTypes[] = {"object", "animatedobject", "agent", "avatar"};
    return std::ranges::count(kTypes, component.type) > 0;
}

}

const engine::Table EntityRenderComponent::kTable =
    engine::Describe<EntityRenderComponent, engine::Component>("EntityRenderComponent",
        {{"Layer", &EntityRenderComponent::_layerName},
            {"OutlinesCells", &EntityRenderComponent::_outlinesCells}});

// Empty for an entity of another layer or one still queued. The message handlers rely on this to
// pass over entities that have no root here.
engine::Handle<engine::Object> EntityRenderComponent::GetGameObjectByEntity(const GameEntity& entity) const
{
    const auto found = _objectsByEntity.find(entity.GetInstanceId());
    return found == _objectsByEntity.end() ? nullptr : found->second;
}

void EntityRenderComponent::Created()
{
    const auto listen = [this](engine::Subscription token) { _tokens.push_back(std::move(token)); };
    const auto remove = [this](const world::Entities& entities) {
        for (const auto& entity : entities) {
            if (entity)
                RemoveGameEntity(*entity);
        }
    };
    const auto recreate = [this](auto& message) { RecreateVisuals(*message.Entity); };
    listen(
        _eventBus->Subscribe<world::EntitiesAddedMessage>([this](auto& message) { Add(message.Entities); }));
    listen(_eventBus->Subscribe<world::EntitiesRemovedMessage>(
        [=](auto& message) { remove(message.Entities); }));
    // Moves are followed only during placement; in other states this message leaves the root where
    // it is.
    listen(_eventBus->Subscribe<world::EntityMovedMessage>([this](auto& message) {
        if (message.Entity->CurrentState() == world::GameEntityState::Placing)
            UpdateTransformOfEntity(*message.Entity);
    }));
    listen(_eventBus->Subscribe<world::EntityRotatedMessage>(
        [this](auto& message) { UpdateTransformOfEntity(*message.Entity); }));
    listen(_eventBus->Subscribe<world::EntityStateChangedMessage>(recreate));
    listen(_eventBus->Subscribe<world::EntityDeformedMessage>(recreate));
    listen(_eventBus->Subscribe<resources::ResourceMessage>([this](auto& message) {
        if (message.IsFrom(*_prefabRepo.Service()))
            OnPrefabLoaded(message.SpriteName);
    }));
    // Removing the entities one by one lets their modules hear that the models go. The roots left
    // after that, whose entities the main park doesn't hold, are destroyed together, and the map
    // is emptied so that it keeps none of them.
    listen(_eventBus->Subscribe<park::ParkSwitchingMessage>([this, remove](auto&) {
        remove(world::Entities(_instanceManager->Main().EntityManager->GetEntities()));
        GetObject().DestroyChildren();
        _objectsByEntity.clear();
    }));
    // The entities of the new park take the same way through the queue as newly added ones.
    listen(_eventBus->Subscribe<park::ParkSwitchedMessage>(
        [this](auto&) { Add(_instanceManager->Current().EntityManager->GetEntities()); }));
    listen(_eventBus->Subscribe<core::DeInitializeApplicationMessage>([this](auto&) {
        _toAdd.clear();
        _gameObjectsWaitingForPrefab.clear();
    }));
}

void EntityRenderComponent::FixedUpdate(float)
{
    // Removed entities leave empty handles in the list, which are swept out here, before the loop,
    // and not during it.
    std::erase_if(
        _animatedObjects, [](const auto& animations) { return !animations || !animations->Owner(); });
    // A step may add and remove entities.
    for (size_t i = 0; i < _animatedObjects.size(); ++i) {
        // The handle is copied because a step that adds an entity may make the vector reallocate.
        if (const auto animations = _animatedObjects[i]; animations && animations->Owner())
            animations->Step();
    }
}

void EntityRenderComponent::Update(float)
{
    // The queue is swapped out first, so entities added while these are built wait for the next
    // Update. An entity queued twice still gets one root, as the second turn finds it.
    for (const auto& entity : std::exchange(_toAdd, {})) {
        if (entity && !GetGameObjectByEntity(*entity))
            engine::Guard([&] { AddGameEntity(*entity); });
    }
}

// Takes only entities of this layer that belong to the current park. Their animations are listed
// at once, before a root exists.
void EntityRenderComponent::Add(const world::Entities& entities)
{
    const world::IEntityManager* const current = _instanceManager->Current().EntityManager.get();
    for (const auto& entity : entities) {
        if (!entity || entity->Renderer()->Layer != _layerName || &entity->EntityManager() != current)
            continue;
        _toAdd.push_back(entity);
        const auto animations = entity->GetModule<park::AnimationModule>();
        // An animation listed twice would be stepped twice in each FixedUpdate and run at double
        // speed.
        if (animations && !entity->HasModule<park::AgentModule>()
            && !std::ranges::count(_animatedObjects, animations))
            _animatedObjects.push_back(animations);
    }
}

void EntityRenderComponent::AddGameEntity(GameEntity& entity)
{
    engine::Object& root = GetObject().AddChild(entity.Renderer()->SpriteName);
    // ApplyPrefab finds the entity through this component, so it must be set before any model is
    // applied.
    root.AddComponent<world::GameEntityComponent>().SetGameEntity(&entity);
    if (_outlinesCells)
        root.AddComponent<world::GameEntityEditorComponent>().SetSubject(&entity);
    // The two calls below look the root up in this map and would return without doing anything if
    // it weren't entered yet.
    _objectsByEntity[entity.GetInstanceId()] = &root;
    UpdateTransformOfEntity(entity);
    RecreateVisuals(entity);
}

// Also works for an entity that is still queued or was never shown here, since each step then
// finds nothing to do.
void EntityRenderComponent::RemoveGameEntity(GameEntity& entity)
{
    std::erase(_toAdd, engine::Handle(&entity));
    // Emptied, not erased, because this may run inside a step, and erasing would shift the indexes
    // of the loop in FixedUpdate.
    std::ranges::replace(
        _animatedObjects, entity.GetModule<park::AnimationModule>(), engine::Handle<park::AnimationModule>());
    if (const auto root = GetGameObjectByEntity(entity)) {
        RemoveVisuals(entity, *root);
        root->Destroy();
    }
    _objectsByEntity.erase(entity.GetInstanceId());
}

void EntityRenderComponent::UpdateTransformOfEntity(const GameEntity& entity) const
{
    const auto root = GetGameObjectByEntity(entity);
    if (!root)
        return;
    const world::ISpatialModule& place = *entity.Spatial;
    // Entities have their height in Z, the scene has it in Y. An entity at X 3, Y 5, Z 1 is placed
    // at (3, 1, 5), and its rotation turns it about the vertical axis.
    root->Transform().SetLocalPosition({place.X(), place.Z(), place.Y()});
    root->Transform().SetLocalScale(glm::vec3(place.Scale));
    root->Transform().SetLocalAngles({0, place.Rotation(), 0});
    AdjustOffsets(*root, entity);
}

void EntityRenderComponent::RecreateVisuals(GameEntity& entity)
{
    const auto root = GetGameObjectByEntity(entity);
    const auto definition = entity.GetModule<park::GameObjectDefinition>();
    if (!root || !definition)
        return;
    RemoveVisuals(entity, *root);
    // If no component is meant for the current state, those without a state are used. All
    // components that match are applied, so a root can carry several models.
    std::string state = entity.Renderer()->State();
    if (!std::ranges::count(definition->Components, state, &park::GameObjectComponentRef::state))
        state.clear();
    for (const park::GameObjectComponentRef& component : definition->Components) {
        if (component.state == state && IsOfKnownType(component))
            TryToApplyPrefab(*root, component);
    }
}

void EntityRenderComponent::RemoveVisuals(GameEntity& entity, engine::Object& root)
{
    // This comes before the early return, since a root without a model may still be waiting for
    // one. A prefab that arrived later would otherwise add a model of the old state.
    std::erase_if(
        _gameObjectsWaitingForPrefab, [&](const auto& entry) { return entry.second.Get() == &root; });
    if (!ModelOf(entity))
        return;
    // Heard once for all models of the entity, whereas OnRendererInit comes once for each model.
    entity.ForEachModule<IRenderListenerModule>([](auto& listener) { listener.OnRendererDeInit(); });
    // Hidden at once, its components no longer look for an entity that is about to go.
    for (const auto& model : root.Children())
        model->SetActive(false);
    root.DestroyChildren();
    // Must be reset, as ApplyPrefab tells by it whether the next model is the first.
    engine::RefCast<MeshRenderModule>(entity.Renderer())->PrefabInstance = nullptr;
}

void EntityRenderComponent::TryToApplyPrefab(
    engine::Object& root, const park::GameObjectComponentRef& component)
{
    if (_prefabRepo->Contains(component.skin)) {
        ApplyPrefab(root, component.skin);
        return;
    }
    if (!component.resourcePack.empty()) {
        // Entered before the load is asked for, so that a prefab which arrives during that call
        // finds its root.
        _gameObjectsWaitingForPrefab.emplace(component.skin, &root);
        _resourceManager->LoadResource(component.resourcePack);
    }
    const auto pack = _resourceManager->GetResourceDefinition(component.resourcePack);
    const bool isOnItsWay = pack && pack->state == resources::ResourceState::Loading;
    // A component without a pack has nothing to wait for and comes straight here. The set lets
    // each skin be reported only once, however many entities use it.
    if (!isOnItsWay && !_prefabRepo->Contains(component.skin) && _missingModels.insert(component.skin).second)
        engine::Log(engine::LogKind::Warning, "the model " + component.skin + " is missing");
}

void EntityRenderComponent::OnPrefabLoaded(const std::string& name)
{
    // Several roots may wait for one name. Each entry is taken out before its prefab is applied,
    // and the search starts afresh, so changes to the map meanwhile do no harm. An entry whose
    // root is gone is just dropped.
    while (_gameObjectsWaitingForPrefab.contains(name)) {
        const auto first = _gameObjectsWaitingForPrefab.lower_bound(name);
        if (const auto root = _gameObjectsWaitingForPrefab.extract(first).mapped())
            ApplyPrefab(*root, name);
    }
}

void EntityRenderComponent::ApplyPrefab(engine::Object& root, const std::string& name)
{
    GameEntity& entity = *root.Get<world::GameEntityComponent>()->GameEntity();
    // Hidden until it has been customized and entered as the entity's model, so its components
    // don't become active before that.
    engine::Object& instance = engine::Instantiate(*_prefabRepo->GetEntry(name), root, engine::Start::Hidden);
    CustomizePrefab(instance, entity);
    // Has to be asked before the next line sets the model. With several models, PrefabInstance
    // ends up as the last one applied.
    const bool isFirstModel = !ModelOf(entity);
    engine::RefCast<MeshRenderModule>(entity.Renderer())->PrefabInstance = &instance;
    instance.SetActive(true);
    AdjustOffsets(instance, entity);
    // Parts of the model that are switched off are bound as well, so that they know their entity
    // when they are shown.
    for (IEntityView* const view : instance.GetAllBelow<IEntityView>(engine::Inactive::Include))
        view->BindEntity(entity);
    OnPrefabApplied(instance);
    // Only the first model starts the animation; a second one would start it over.
    if (const auto animations = entity.GetModule<park::AnimationModule>(); animations && isFirstModel)
        animations->StartRenderState(animation::Begin::InTurn);
    entity.ForEachModule<IRenderListenerModule>([](auto& listener) { listener.OnRendererInit(); });
}

}
