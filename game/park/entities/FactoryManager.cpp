#include "park/entities/FactoryManager.h"

#include "match/pieces/MatchFactories.h"
#include "park/visitors/VisitorFactory.h"

namespace park {
namespace {

template <class Factory>
std::unique_ptr<Factory> MakeFactory(core::Service<core::IMessageBus> bus)
{
    return std::make_unique<Factory>(bus);
}

class FactoryManager final : public IFactoryManager {
public:
    // The container builds and owns the factories.
    explicit FactoryManager(core::ServiceManager& services)
    {
        _factories["simpleobject"] = services.BuildInstance(MakeFactory<SimpleEntityFactory>);
        _factories["player"] = services.BuildInstance(MakeFactory<match::PlayerFactory>);
        _factories["ball"] = services.BuildInstance(MakeFactory<match::BallFactory>);
        _factories["goal"] = services.BuildInstance(MakeFactory<match::GoalFactory>);
        _factories["visitor"] = services.BuildInstance(MakeFactory<VisitorFactory>);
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

std::unique_ptr<IFactoryManager> MakeFactoryManager()
{
    return std::make_unique<FactoryManager>(*core::ServiceLocator::Instance());
}

}
