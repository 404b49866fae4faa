#include "park/building/DecorationFactory.h"

#include "park/building/EntityPlacementModule.h"
#include "park/building/ParkObjectDataProvider.h"
#include "park/building/PlacableModule.h"
#include "park/entities/AnimatedObject.h"
#include "park/entities/GameEntityTypeVel.h"
#include "park/entities/GenericFactory.h"
#include "park/paths/NavRectsEntityModule.h"
#include "park/paths/PathNetworkConnectionModule.h"
#include "park/spots/AnimationActionSpot.h"
#include "park/spots/WorldActionSpotProviderModule.h"
#include "world/MinorModules.h"

#include <algorithm>

namespace park {
namespace {

using engine::MakeRef;

class DecorationDataProvider final : public ParkObjectDataProvider, public IPathConnectorData {
public:
    DecorationDataProvider(const engine::Ref<VODecorationTemplate>& kind,
        const engine::Ref<VODecoration>& data, core::Service<net::IChanges> changes,
        core::Service<core::IMessageBus> bus)
        : ParkObjectDataProvider(kind, data, GameEntityTypeVel::DECORATIONS, changes, bus)
        , _decoration(data)
    {
    }

    core::MongoId Id() const override { return _decoration->Id; }
    bool ConnectedToEntrance() const override { return _decoration->ConnectedToEntrance; }

    void SetConnectedToEntrance(bool connected) override
    {
        _changes->Make(PathConnectionChangedCommand{Id(), connected});
        _decoration->ConnectedToEntrance = connected;
    }

private:
    void Make(const CreateEntityFromInventoryCommand& fields) override
    {
        _changes->Make(CreateDecorationCommand{fields});
    }
    void Make(const UpdateEntityCommand& fields) override { _changes->Make(UpdateDecorationCommand{fields}); }
    void Make(const RemoveEntityCommand& fields) override { _changes->Make(RemoveDecorationCommand{fields}); }

    engine::Ref<VODecoration> _decoration;
};

class DecorationFactory final : public GenericFactory<VODecorationTemplate, VODecoration> {
public:
    explicit DecorationFactory(core::Service<core::IMessageBus> bus)
        : GenericFactory(bus, &GetGamePrototypesResponse::Decorations, "decoration")
    {
    }

private:
    void ModifyData(const VODecorationTemplate& kind, VODecoration& data) override
    {
        data.decoration_id = kind.Id;
    }

    void AddModules(world::GameEntity& entity, const engine::Ref<VODecorationTemplate>& kind,
        const engine::Ref<VODecoration>& data) override
    {
        const GameObjectDefinition& definition = *entity.GetModule<GameObjectDefinition>();
        const auto provider = MakeRef<DecorationDataProvider>(kind, data, _changes.Service(), _messageBus);
        GenericFactory::AddModules(entity, kind, data);
        entity.AddModule(provider);
        entity.AddModule(MakeRef<EntityPlacementModule>(kind->Rotatable, 1));
        entity.AddModule(MakeRef<PlacableModule>(_changes.Service(), _messageBus));

        AddAnimatedObjectModules(entity);
        if (!definition.Ground.empty()) {
            const auto ground = MakeRef<world::GroundModule>();
            ground->MaterialName = definition.Ground;
            ground->TransitionMaterialName = definition.GroundBorder;
            entity.AddModule(ground);
        }
        if (definition.WalkableCells)
            AddWalkableCells(entity, definition, *data);
        AddSpots(entity, definition.ActionSpotType);
        if (definition.NeedsPath && _instanceManager->IsOwn())
            AddConnection(entity, provider);
    }

    void AddSpots(world::GameEntity& entity, const std::string& actionSpotType)
    {
        PathManager& paths = *_instanceManager->Current().PathManager;
        if (actionSpotType == "model")
            entity.AddModule(MakeRef<WorldActionSpotProviderModule>(paths));
        else if (!actionSpotType.empty())
            entity.AddModule(MakeRef<AnimationSpotProviderModule>(paths, actionSpotType));
    }

    // A second gate, which is only dragged about and can never be built, must not take the entrance away.
    void AddWalkableCells(
        world::GameEntity& entity, const GameObjectDefinition& definition, const VODecoration& data)
    {
        using Role = NavRectsEntityModule::Role;

        Instance& instance = _instanceManager->Current();
        const auto isOther = [&](const engine::Ref<VODecoration>& stored) {
            return stored->decoration_id == data.decoration_id && stored->Id != data.Id;
        };
        const bool isSecond =
            instance.IsOwn() && std::ranges::any_of(_changes->Club().User->Decorations, isOther);
        const Role role = definition.IsEntrance && !isSecond ? Role::Entrance : Role::Passage;
        entity.AddModule(MakeRef<NavRectsEntityModule>(*instance.PathManager, definition, role));
    }

    void AddConnection(world::GameEntity& entity, const engine::Ref<IPathConnectorData>& connector)
    {
        const auto pins = MakeRef<PinModule>(_messageBus, _instanceManager.Service(), PinPosition::Default);
        const auto move = [](world::GameEntity& owner) {
            owner.GetModule<EntityPlacementModule>()->StartPlacementMode();
        };
        entity.AddModule(pins);
        entity.AddModule(MakeRef<PathNetworkConnectionModule>(
            connector, _messageBus, *_instanceManager->Current().PathManager, *pins, move));
    }
};

}

std::unique_ptr<IZeGameEntityFactory> MakeDecorationFactory(core::Service<core::IMessageBus> bus)
{
    return std::make_unique<DecorationFactory>(bus);
}

}
