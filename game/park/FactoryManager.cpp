#include "park/FactoryManager.h"

namespace park {
namespace {

std::unique_ptr<SimpleEntityFactory> MakeSimpleEntityFactory(core::Service<core::IMessageBus> bus)
{
    return std::make_unique<SimpleEntityFactory>(bus);
}

class FactoryManager final : public IFactoryManager {
public:
    // The container builds and owns the factories.
    explicit FactoryManager(core::ServiceManager& services)
    {
        _factories["simpleobject"] = services.BuildInstance(MakeSimpleEntityFactory);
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
