#include "park/entities/EntityFactory.h"

#include "park_view/entities/MeshRenderModule.h"
#include "world/SpatialModule.h"

namespace park {

void GameObjectDefinitionRepository::ConditionallyAddGameObjectDefinition(
    const std::string& id, engine::Ref<GameObjectDefinition> definition)
{
    _gameObjectDefinitions[id] = std::move(definition);
}

const engine::Ref<GameObjectDefinition>& GameObjectDefinitionRepository::GetGameObjectDefinition(
    const std::string& id) const
{
    const auto found = _gameObjectDefinitions.find(id);
    if (found == _gameObjectDefinitions.end())
        throw engine::Error("the manifest defines no game object '" + id + "'");
    return found->second;
}

engine::Ref<GameObjectDefinition> GameObjectDefinitionRepository::FindGameObjectDefinition(
    const std::string& id) const
{
    return _gameObjectDefinitions.contains(id) ? GetGameObjectDefinition(id) : nullptr;
}

engine::Ref<world::GameEntity> GameObjectDefinitionRepository::CreateBareEntity(
    const std::string& id, const std::string& layerName) const
{
    const engine::Ref<GameObjectDefinition>& definition = GetGameObjectDefinition(id);
    const auto entity = engine::MakeRef<world::GameEntity>();
    const auto renderer = engine::MakeRef<park_view::MeshRenderModule>(_messageBus);
    renderer->SpriteName = id;
    renderer->Layer = layerName;
    entity->SetRenderer(renderer);
    entity->Spatial = engine::MakeRef<world::SpatialModule>(*entity);
    entity->Spatial->Init(0, 0, definition->occupation.value_or(world::CellSet()), 0);
    entity->AddModule(definition);
    return entity;
}

engine::Ref<world::GameEntity> SimpleEntityFactory::CreateEntity(
    const std::string& id, const std::string& layerName) const
{
    const engine::Ref<world::GameEntity> entity = CreateBareEntity(id, layerName);
    entity->SetCurrentState(world::GameEntityState::Default);
    return entity;
}

}
