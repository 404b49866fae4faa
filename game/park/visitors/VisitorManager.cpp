#include "park/visitors/VisitorManager.h"

#include "core/InitializableService.h"
#include "geometry/Rnd.h"
#include "model/triggers/UnlockRules.h"
#include "park/InstanceManager.h"
#include "park/entities/FactoryManager.h"
#include "park/visitors/VisitorFactory.h"
#include "park/walking/StayOnPathBehaviour.h"

#include <array>

namespace park {
namespace {

constexpr std::array VISITOR_TYPES{"visitor_woman", "visitor_man", "visitor_boy", "visitor_girl"};

class VisitorManager final : public IVisitorManager, public core::InitializableService {
public:
    VisitorManager(core::Service<core::IMessageBus> bus, core::Service<IInstanceManager> instanceManager,
        core::Service<IFactoryManager> factoryManager)
        : _bus(bus)
        , _instanceManager(instanceManager)
        , _factoryManager(factoryManager)
    {
    }

    int CalcMaxVisitors() const override { return 0; }

    void SpawnEntranceVisitor(float payedTicketPrice, engine::Handle<world::GameEntity> ticketOffice) override
    {
        _pendingEntranceVisitors.push_back({payedTicketPrice, ticketOffice});
    }

    void DebugSpawnVisitor(int count) override
    {
        for (int i = 0; i < std::min(count, kMostAtOnce); ++i)
            SpawnVisitor();
    }

    world::Entities Visitors() const override
    {
        world::Entities visitors =
            _instanceManager->Current().EntityManager->GetEntitiesOfRendererLayer(world::LAYER_AGENT);
        std::erase_if(visitors, [](const engine::Handle<world::GameEntity>& agent) {
            return agent->GetModule<GameObjectDefinition>()->type != "visitor";
        });
        return visitors;
    }

private:
    void InitializeSelf() override
    {
        On<triggers::UnlockedObjectMessage>([this](auto&) { SpawnInitialVisitors(); });
        _pendingEntranceVisitors.clear();
        IsInitializedSelf = true;
    }

    void SpawnInitialVisitors()
    {
        for (int i = 0; i < CurrentVisitors(); ++i)
            SpawnVisitor();
        _bus->Publish(InitialVisitorsSpawnedMessage{this});
    }

    void SpawnVisitor()
    {
        const Instance& instance = _instanceManager->Current();
        const engine::Handle<NavRect> rect =
            geometry::Rnd::Draw(instance.PathManager->GetNavRectsInPark(true));
        if (!rect)
            return;
        const engine::Ref<world::GameEntity> visitor = CreateVisitorEntity();
        visitor->Spatial->MoveTo(RandomCellOf(*rect, 1));
        instance.EntityManager->AddEntity(visitor);
    }

    engine::Ref<world::GameEntity> CreateVisitorEntity() const
    {
        return _factoryManager->GetFactory<VisitorFactory>()->CreateEntity(
            geometry::Rnd::Draw(VISITOR_TYPES), {});
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<IInstanceManager> _instanceManager;
    core::Service<IFactoryManager> _factoryManager;
    std::vector<EntranceVisitorData> _pendingEntranceVisitors;
};

}

std::unique_ptr<IVisitorManager> MakeVisitorManager(core::Service<core::IMessageBus> bus,
    core::Service<IInstanceManager> instanceManager, core::Service<IFactoryManager> factoryManager)
{
    return std::make_unique<VisitorManager>(bus, instanceManager, factoryManager);
}

}
