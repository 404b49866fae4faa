#pragma once

#include "core/Initializer.h"
#include "model/park/VOParkObject.h"
#include "net/Changes.h"
#include "park/InstanceManager.h"
#include "park/entities/IZeGameEntityFactory.h"
#include "park/entities/SoundModule.h"
#include "park/entities/TemplateRepository.h"
#include "park_view/entities/EntityInteractionModule.h"
#include "park_view/entities/MeshRenderModule.h"
#include "world/EntityMessages.h"
#include "world/SpatialModule.h"

namespace park {

// Makes entities from templates of type TTemplate and records of type TData. It looks its services up when it
// first needs them, because a match without a game has the factories too.
template <class TTemplate, class TData>
class GenericFactory : public IZeGameEntityFactory {
public:
    engine::Ref<world::GameEntity> CreateEntity(const engine::Ref<VOParkObject>& data) final
    {
        const engine::Ref<TData> record = engine::RefCast<TData>(data);
        if (!record)
            throw engine::InvalidCast("the record belongs to another factory");
        return Create(TemplateOf(record->TemplateId()), record);
    }

    engine::Ref<world::GameEntity> CreateNewEntityByTemplateId(const std::string& templateId) final
    {
        const engine::Ref<TTemplate> kind = TemplateOf(templateId);
        const auto data = engine::MakeRef<TData>();
        data->Id = core::MongoId::CreateNew();
        data->Scale = 1;
        ModifyData(*kind, *data);
        return Create(kind, data);
    }

    engine::Ref<VOParkObjectTemplate> GetTemplate(const std::string& templateId) final
    {
        return Templates().GetTemplate(templateId);
    }

    engine::Ref<VOParkObjectTemplate> GetTemplateByType(const std::string& objectType) final
    {
        return Templates().GetTemplateByType(objectType);
    }

    std::vector<engine::Ref<VOParkObjectTemplate>> GetTemplates() final
    {
        const auto& templates = Templates().GetTemplates();
        return {templates.begin(), templates.end()};
    }

protected:
    using Prototypes = std::vector<engine::Ref<TTemplate>> GetGamePrototypesResponse::*;

    GenericFactory(core::Service<core::IMessageBus> messageBus, Prototypes prototypes,
        std::string resourcePrefix, std::string layerName = world::LAYER_GAME_OBJECT)
        : IZeGameEntityFactory(messageBus)
        , _prototypes(prototypes)
        , _resourcePrefix(std::move(resourcePrefix))
        , _layerName(std::move(layerName))
        , _restart(messageBus->Subscribe<core::DeInitializeApplicationMessage>(
              [this](auto&) { _templates.ClearTemplates(); }))
    {
    }

    virtual void ModifyData(const TTemplate& kind, TData& data) = 0; // Names the template in a new record.

    // Returns the cells that the object covers while it is not turned, or none when it cannot be made.
    virtual std::optional<world::CellSet> CellsOf(const TTemplate& kind) const
    {
        const engine::Ref<GameObjectDefinition> definition = FindGameObjectDefinition(kind.Id.Value());
        return definition ? std::optional(definition->occupation.value_or(world::CellSet())) : std::nullopt;
    }

    // The entity has its place by now, and its definition if the manifest has one.
    virtual void AddModules(
        world::GameEntity& entity, const engine::Ref<TTemplate>&, const engine::Ref<TData>&)
    {
        entity.AddModule(engine::MakeRef<world::SpatialStatePublisherModule>(_messageBus));
        entity.AddModule(engine::MakeRef<SoundModule>(_soundManager.Service()));
        entity.AddModule(
            engine::MakeRef<park_view::EntityInteractionModule>(_messageBus, _instanceManager.Service()));
    }

    core::EnsuredService<IInstanceManager> _instanceManager;
    core::EnsuredService<net::IChanges> _changes;

private:
    const TemplateRepository<TTemplate>& Templates()
    {
        _templates.SetTemplates((*_changes->Club().Templates->Prototypes).*_prototypes);
        return _templates;
    }

    engine::Ref<TTemplate> TemplateOf(const std::string& templateId)
    {
        const engine::Ref<TTemplate> kind = Templates().GetTemplate(templateId);
        if (!kind)
            throw engine::Error("No template found for template id " + templateId);
        return kind;
    }

    engine::Ref<world::GameEntity> Create(const engine::Ref<TTemplate>& kind, const engine::Ref<TData>& data)
    {
        const std::optional<world::CellSet> cells = CellsOf(*kind);
        if (!cells)
            return {};

        const auto entity = engine::MakeRef<world::GameEntity>();
        entity->SetRenderer(engine::MakeRef<park_view::MeshRenderModule>(_messageBus));
        entity->Renderer()->SpriteName = _resourcePrefix + "." + kind->Id.Value();
        entity->Renderer()->Layer = _layerName;
        entity->Spatial = engine::MakeRef<world::SpatialModule>(*entity);
        entity->Spatial->Init(static_cast<float>(data->cell_x), static_cast<float>(data->cell_y), *cells,
            static_cast<float>(data->cell_z));
        entity->Spatial->Scale = data->Scale;
        entity->Spatial->SetRotation(data->Rotation);
        if (const engine::Ref<GameObjectDefinition> definition = FindGameObjectDefinition(kind->Id.Value()))
            entity->AddModule(definition);
        AddModules(*entity, kind, data);
        entity->SetCurrentState(world::GameEntityState::Default);
        return entity;
    }

    Prototypes _prototypes; // its list among the club's templates
    std::string _resourcePrefix, _layerName;
    TemplateRepository<TTemplate> _templates;
    core::EnsuredService<feedback::ISoundManager> _soundManager;
    engine::Subscription _restart;
};

}
