#pragma once

#include "core/MessageBus.h"
#include "world/EntityManager.h"
#include "world/EntityMessages.h"
#include "world/GameEntity.h"
#include "world/MinorModules.h"
#include "world/SpatialModule.h"

#include <string>

namespace world {

struct TestType : GameEntityType {
    explicit TestType(const std::string& name)
        : GameEntityType(name)
    {
    }
};

class TypeModule final : public IGameEntityModule, public ITemplateNameProviderModule {
public:
    explicit TypeModule(world::GameEntityType type)
        : _type(type)
    {
    }
    std::string TemplateName() const override { return _type.TypeString(); }
    world::GameEntityType GameEntityType() const override { return _type; }

private:
    world::GameEntityType _type;
};

// An entity as the factories of the game make them; a type is optional.
inline engine::Ref<GameEntity> MakeEntity(core::IMessageBus& bus, const std::string& layer, Cell cell,
    const CellSet& shape = CellSet(0, 0, 1, 1, 0, 1), GameEntityType type = {})
{
    const auto entity = engine::MakeRef<GameEntity>();
    entity->SetRenderer(engine::MakeRef<SpriteRenderModule>());
    entity->Renderer()->Layer = layer;
    entity->Spatial = engine::MakeRef<SpatialModule>(*entity);
    entity->Spatial->Init(
        static_cast<float>(cell.X()), static_cast<float>(cell.Y()), shape, static_cast<float>(cell.Z()));
    entity->AddModule(engine::MakeRef<SpatialStatePublisherModule>(bus));
    if (type)
        entity->AddModule(engine::MakeRef<TypeModule>(type));
    entity->SetCurrentState(GameEntityState::Default);
    return entity;
}

}
