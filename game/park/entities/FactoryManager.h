#pragma once

#include "park/entities/IZeGameEntityFactory.h"
#include "resources/XmlHelper.h"

#include <memory>
#include <string>
#include <typeindex>
#include <vector>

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

    // The factories of what a club stores. The second function returns an empty one for a type without.
    const std::vector<core::Service<IZeGameEntityFactory>>& Factories() const { return _storing; }
    core::Service<IZeGameEntityFactory> GetFactoryByEntityType(world::GameEntityType type) const;
    IZeGameEntityFactory& GetFactoryByDataType(std::type_index dataType) const; // Throws when there is none.

    // These ask the factory of the record's class. The last two add what it has made to the current grounds.
    engine::Ref<world::GameEntity> CreateEntity(const engine::Ref<VOParkObject>& data) const;
    engine::Ref<world::GameEntity> CreateNewEntity(
        const std::string& templateId, std::type_index dataType) const;
    engine::Ref<world::GameEntity> CreateEntityAndAdd(const engine::Ref<VOParkObject>& data) const;
    engine::Ref<world::GameEntity> CreateNewEntityAndAdd(
        const std::string& templateId, std::type_index dataType) const;

protected:
    void AddStoring(
        core::Service<IZeGameEntityFactory> factory, world::GameEntityType type, std::type_index dataType);

    std::map<std::string, core::Service<GameObjectDefinitionRepository>> _factories;

private:
    std::vector<core::Service<IZeGameEntityFactory>> _storing;
    std::map<std::string, core::Service<IZeGameEntityFactory>> _factoriesByGameEntityType;
    std::map<std::type_index, core::Service<IZeGameEntityFactory>> _factoriesByDataType;
};

std::unique_ptr<IFactoryManager> MakeFactoryManager();

}
