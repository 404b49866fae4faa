#pragma once

#include "park/entities/EntityFactory.h"
#include "resources/XmlHelper.h"

#include <memory>
#include <string>

namespace park {

// The factories of all entities, by the type of the definitions that they make entities from.
class IFactoryManager : public core::IService, public resources::IGraphLoader {
public:
    // Reads the manifest's section "gameobjects" and hands each definition to its factory.
    void Load(const resources::IGraphSerializer& element) override;

    // Returns the first factory of that class; it is empty when there is none.
    template <class T>
    core::Service<T> GetFactory() const
    {
        for (const auto& [type, factory] : _factories) {
            if (T* const found = dynamic_cast<T*>(factory.Get()))
                return *found;
        }
        return nullptr;
    }

    // Both throw for a type without a factory.
    void ConditionallyAddGameObjectDefinition(
        const std::string& type, const std::string& id, const engine::Ref<GameObjectDefinition>& definition);
    engine::Ref<GameObjectDefinition> GetGameObjectDefinition(
        const std::string& type, const std::string& id) const;

protected:
    std::map<std::string, core::Service<GameObjectDefinitionRepository>> _factories;
};

std::unique_ptr<IFactoryManager> MakeFactoryManager();

}
