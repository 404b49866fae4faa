#include "park/entities/FactoryManager.h"

#include "match/pieces/MatchFactories.h"
#include "model/park/VOParkObject.h"
#include "park/InstanceManager.h"
#include "park/building/DecorationFactory.h"
#include "park/building/GroundFactory.h"
#include "park/entities/GameEntityTypeVel.h"
#include "park/visitors/VisitorFactory.h"

namespace park {
namespace {

// What a definition in the manifest can name as its type.
constexpr const char* GAME_OBJECT_TYPE_DECORATION = "decoration";
constexpr const char* GAME_OBJECT_TYPE_SIMPLE_OBJECT = "simpleobject";
constexpr const char* GAME_OBJECT_TYPE_PLAYER = "player";
constexpr const char* GAME_OBJECT_TYPE_BALL = "ball";
constexpr const char* GAME_OBJECT_TYPE_GOAL = "goal";
constexpr const char* GAME_OBJECT_TYPE_VISITOR = "visitor";

template <class Factory>
std::unique_ptr<Factory> MakeFactory(core::Service<core::IMessageBus> bus)
{
    return std::make_unique<Factory>(bus);
}

engine::Ref<world::GameEntity> Added(const engine::Ref<world::GameEntity>& entity)
{
    if (entity)
        core::EnsuredService<IInstanceManager>()->Current().EntityManager->AddEntity(entity);
    return entity;
}

class FactoryManager final : public IFactoryManager {
public:
    // The container builds and owns the factories.
    explicit FactoryManager(core::ServiceManager& services)
    {
        const core::Service<IZeGameEntityFactory> decorations = services.BuildInstance(MakeDecorationFactory);
        AddStoring(services.BuildInstance(MakeGroundFactory), GameEntityTypeVel::GROUNDS, typeid(VOGround));
        AddStoring(decorations, GameEntityTypeVel::DECORATIONS, typeid(VODecoration));
        _factories[GAME_OBJECT_TYPE_DECORATION] = decorations;
        _factories[GAME_OBJECT_TYPE_SIMPLE_OBJECT] = services.BuildInstance(MakeFactory<SimpleEntityFactory>);
        _factories[GAME_OBJECT_TYPE_PLAYER] = services.BuildInstance(MakeFactory<match::PlayerFactory>);
        _factories[GAME_OBJECT_TYPE_BALL] = services.BuildInstance(MakeFactory<match::BallFactory>);
        _factories[GAME_OBJECT_TYPE_GOAL] = services.BuildInstance(MakeFactory<match::GoalFactory>);
        _factories[GAME_OBJECT_TYPE_VISITOR] = services.BuildInstance(MakeFactory<VisitorFactory>);
    }
};

}

void IFactoryManager::Load(const resources::IGraphSerializer& element)
{
    for (const resources::IGraphSerializer& node : element.GetChildNodes("gameobject")) {
        const auto definition = GameObjectDefinition::Read(node);
        ConditionallyAddGameObjectDefinition(definition->type, node.GetAttribute("id"), definition);
    }
}

void IFactoryManager::ConditionallyAddGameObjectDefinition(
    const std::string& type, const std::string& id, const engine::Ref<GameObjectDefinition>& definition)
{
    const auto found = _factories.find(type);
    if (found == _factories.end())
        throw engine::Error("Could not add game object definition for type '" + type + "'");
    found->second->ConditionallyAddGameObjectDefinition(id, definition);
}

engine::Ref<GameObjectDefinition> IFactoryManager::GetGameObjectDefinition(
    const std::string& type, const std::string& id) const
{
    return _factories.at(type)->GetGameObjectDefinition(id);
}

void IFactoryManager::AddStoring(
    core::Service<IZeGameEntityFactory> factory, world::GameEntityType type, std::type_index dataType)
{
    _storing.push_back(factory);
    _factoriesByGameEntityType[type.TypeString()] = factory;
    _factoriesByDataType[dataType] = factory;
}

core::Service<IZeGameEntityFactory> IFactoryManager::GetFactoryByEntityType(world::GameEntityType type) const
{
    const auto found = _factoriesByGameEntityType.find(type.TypeString());
    return found == _factoriesByGameEntityType.end() ? nullptr : found->second;
}

IZeGameEntityFactory& IFactoryManager::GetFactoryByDataType(std::type_index dataType) const
{
    return *_factoriesByDataType.at(dataType);
}

engine::Ref<world::GameEntity> IFactoryManager::CreateEntity(const engine::Ref<VOParkObject>& data) const
{
    const VOParkObject& record = *data;
    return GetFactoryByDataType(typeid(record)).CreateEntity(data);
}

engine::Ref<world::GameEntity> IFactoryManager::CreateNewEntity(
    const std::string& templateId, std::type_index dataType) const
{
    return GetFactoryByDataType(dataType).CreateNewEntityByTemplateId(templateId);
}

engine::Ref<world::GameEntity> IFactoryManager::CreateEntityAndAdd(
    const engine::Ref<VOParkObject>& data) const
{
    return Added(CreateEntity(data));
}

engine::Ref<world::GameEntity> IFactoryManager::CreateNewEntityAndAdd(
    const std::string& templateId, std::type_index dataType) const
{
    return Added(CreateNewEntity(templateId, dataType));
}

std::unique_ptr<IFactoryManager> MakeFactoryManager()
{
    return std::make_unique<FactoryManager>(*core::ServiceLocator::Instance());
}

}
