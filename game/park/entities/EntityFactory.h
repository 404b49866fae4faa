#pragma once

#include "core/MessageBus.h"
#include "park/entities/GameObjectDefinition.h"
#include "world/EntityManager.h"
#include "world/GameEntity.h"

#include <map>
#include <string>

namespace park {

// Base of the factories. It keeps the manifest's definitions of one type by their ids.
class GameObjectDefinitionRepository : public core::IService {
public:
    // Replaces an earlier definition with that id.
    void ConditionallyAddGameObjectDefinition(
        const std::string& id, engine::Ref<GameObjectDefinition> definition);
    // Throws when there is none.
    const engine::Ref<GameObjectDefinition>& GetGameObjectDefinition(const std::string& id) const;

protected:
    explicit GameObjectDefinitionRepository(core::Service<core::IMessageBus> messageBus)
        : _messageBus(messageBus)
    {
    }

    // Returns an empty Ref when there is none.
    engine::Ref<GameObjectDefinition> FindGameObjectDefinition(const std::string& id) const;

    // Returns an entity at 0, 0, 0 that has its render module, its spatial module and its definition.
    engine::Ref<world::GameEntity> CreateBareEntity(
        const std::string& id, const std::string& layerName) const;

    core::Service<core::IMessageBus> _messageBus;

private:
    std::map<std::string, engine::Ref<GameObjectDefinition>> _gameObjectDefinitions;
};

// Makes entities from a definition and a record of type T. The caller adds them to an entity manager.
template <class T>
class DataEntityFactory : public GameObjectDefinitionRepository {
public:
    engine::Ref<world::GameEntity> CreateEntity(const std::string& id, const T& data)
    {
        const engine::Ref<world::GameEntity> entity = CreateBareEntity(id, _layerName);
        AddModules(*entity, data);
        ModifyEntity(*entity, data);
        return entity;
    }

protected:
    explicit DataEntityFactory(
        core::Service<core::IMessageBus> messageBus, std::string layerName = world::LAYER_GAME_OBJECT)
        : GameObjectDefinitionRepository(messageBus)
        , _layerName(std::move(layerName))
    {
    }

    virtual void AddModules(world::GameEntity&, const T&) { }
    virtual void ModifyEntity(world::GameEntity&, const T&) { }

private:
    std::string _layerName;
};

// Makes entities that only stand there.
class SimpleEntityFactory final : public GameObjectDefinitionRepository {
public:
    explicit SimpleEntityFactory(core::Service<core::IMessageBus> messageBus)
        : GameObjectDefinitionRepository(messageBus)
    {
    }

    engine::Ref<world::GameEntity> CreateEntity(const std::string& id, const std::string& layerName) const;
};

}
