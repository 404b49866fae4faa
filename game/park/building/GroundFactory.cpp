#include "park/building/GroundFactory.h"

#include "park/building/EntityPlacementModule.h"
#include "park/building/ParkObjectDataProvider.h"
#include "park/building/PlacableModule.h"
#include "park/building/ShopEntityModule.h"
#include "park/entities/GameEntityTypeVel.h"
#include "park/entities/GenericFactory.h"
#include "park/paths/NavRectEntityModule.h"
#include "world/CellExtensions.h"
#include "world/MinorModules.h"

namespace park {
namespace {

class GroundDataProvider final : public ParkObjectDataProvider {
public:
    GroundDataProvider(const engine::Ref<VOGroundTemplate>& kind, const engine::Ref<VOGround>& data,
        core::Service<net::IChanges> changes, core::Service<core::IMessageBus> bus)
        : ParkObjectDataProvider(kind, data, GameEntityTypeVel::GROUNDS, changes, bus)
    {
    }

    bool AvoidContextMenuWhenHandled() const override
    {
        return Owner()->Spatial->Cell().Y() < world::kParkBorderRow;
    }

private:
    void Make(const CreateEntityFromInventoryCommand& fields) override
    {
        _changes->Make(CreateGroundCommand{fields});
    }
    void Make(const UpdateEntityCommand& fields) override { _changes->Make(UpdateGroundCommand{fields}); }
    void Make(const RemoveEntityCommand& fields) override { _changes->Make(RemoveGroundCommand{fields}); }
};

class GroundFactory final : public GenericFactory<VOGroundTemplate, VOGround> {
public:
    explicit GroundFactory(core::Service<core::IMessageBus> bus)
        : GenericFactory(bus, &GetGamePrototypesResponse::Grounds, "ground", world::LAYER_GROUND)
    {
    }

private:
    void ModifyData(const VOGroundTemplate& kind, VOGround& data) override { data.ground_id = kind.Id; }

    std::optional<world::CellSet> CellsOf(const VOGroundTemplate&) const override
    {
        return world::CellSet(0, 0, kTileSize, kTileSize, 0, 1);
    }

    void AddModules(world::GameEntity& entity, const engine::Ref<VOGroundTemplate>& kind,
        const engine::Ref<VOGround>& data) override
    {
        using engine::MakeRef;

        const auto ground = MakeRef<world::GroundModule>();
        ground->MaterialName = "grounds." + kind->Id.Value();
        ground->TransitionMaterialName = "transitions." + kind->Id.Value();

        entity.AddModule(MakeRef<GroundDataProvider>(kind, data, _changes.Service(), _messageBus));
        entity.AddModule(ground);
        entity.AddModule(MakeRef<world::SpatialStatePublisherModule>(_messageBus));
        entity.AddModule(MakeRef<EntityPlacementModule>(false, kTileSize));
        entity.AddModule(
            MakeRef<park_view::EntityInteractionModule>(_messageBus, _instanceManager.Service()));
        entity.AddModule(MakeRef<NavRectEntityModule>(*_instanceManager->Current().PathManager, entity));
        entity.AddModule(MakeRef<ShopEntityModule>(_changes.Service()));
        entity.AddModule(MakeRef<PlacableModule>(_changes.Service(), _messageBus));
    }
};

}

std::unique_ptr<IZeGameEntityFactory> MakeGroundFactory(core::Service<core::IMessageBus> bus)
{
    return std::make_unique<GroundFactory>(bus);
}

}
