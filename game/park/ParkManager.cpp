#include "park/ParkManager.h"

#include "core/CoroutineStarter.h"
#include "core/Logger.h"
#include "core/ParkMessage.h"
#include "core/TerminateGameMessage.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "park/entities/FactoryManager.h"
#include "world/EntityManager.h"

#include <utility>
#include <vector>

namespace park {
namespace {

constexpr double MAX_BLOCKING_TIME = 0.05; // seconds of real time for which spawning may hold up a frame

class ParkManager final : public IParkManager {
public:
    ParkManager(core::Service<core::IMessageBus> bus, core::Service<ParkService> parkService,
        core::Service<core::ICoroutineStarter> starter, world::IEntityManager& entityManager)
        : _bus(bus)
        , _parkService(parkService)
        , _starter(starter)
        , _entityManager(&entityManager)
    {
    }
    ~ParkManager() override { _handling.Stop(); }

    void Load(const std::string& userId, std::function<void()> callback) override
    {
        if (_isInitialized) {
            callback();
            return;
        }
        _callbacks.push_back(std::move(callback));
        if (_callbacks.size() > 1)
            return;
        const auto onReply = [self = engine::Handle(this), load = _load](auto& response) {
            if (self && self->_load == load)
                self->OnReply(response.park);
        };
        _parkService->getCompleteParkOfUser.Call(onReply, nullptr, userId);
    }

    void DeInitialize() override
    {
        ++_load;
        _handling.Stop();
        _entityManager->RemoveEntities(_entityManager->GetEntities());
        _isInitialized = false;
        _callbacks.clear();
        _parkData = nullptr;
    }

    bool IsInitialized() const override { return _isInitialized; }
    engine::Ref<VOPark> ParkData() const override { return _parkData; }

private:
    void OnReply(const engine::Ref<VOPark>& park)
    {
        if (!park) {
            _bus->Publish(core::TerminateGameMessage{this, core::TerminateError::CriticalCommunicationFault,
                net::WebError{"The server sent no club grounds."}});
            return;
        }
        _parkData = park;
        _handling = _starter->StartCoroutine(HandleCompleteParkRoutine());
        _bus->Publish(ParkReceivedMessage{this, park});
    }

    engine::Routine HandleCompleteParkRoutine()
    {
        co_await engine::NextFrame();
        if (SpawnsStoredObjects) {
            const auto packages = _parkData->GetAllObjectsPackageWise();
            for (const auto& package : packages)
                co_await SpawnObjects(package);
        }
        OnCompleteParkHandled();
        co_await engine::EndOfFrame();
        _bus->Publish(CompleteParkHandledMessage{this});
    }

    engine::Routine SpawnObjects(std::vector<engine::Ref<VOParkObject>> package)
    {
        core::Logger::ResetTime(); // A TimeLog in what follows tells how long the spawning has taken.
        std::vector<engine::Ref<world::GameEntity>> slice;
        double sliceBegan = engine::Clock::Current().Seconds();
        for (const engine::Ref<VOParkObject>& object : package) {
            if (engine::Clock::Current().Seconds() - sliceBegan > MAX_BLOCKING_TIME) {
                _entityManager->AddEntities(std::exchange(slice, {}), world::LAYER_GAME_OBJECT);
                co_await engine::EndOfFrame();
                sliceBegan = engine::Clock::Current().Seconds();
            }
            if (const engine::Ref<world::GameEntity> entity = Spawn(object))
                slice.push_back(entity);
        }
        _entityManager->AddEntities(slice, world::LAYER_GAME_OBJECT);
        co_await engine::NextFrame();
    }

    // Returns an empty Ref for an object whose template or definition is gone.
    engine::Ref<world::GameEntity> Spawn(const engine::Ref<VOParkObject>& object) const
    {
        const VOParkObject& record = *object;
        IZeGameEntityFactory& factory = _factoryManager->GetFactoryByDataType(typeid(record));
        const auto entity = factory.GetTemplate(record.TemplateId()) ? factory.CreateEntity(object) : nullptr;
        if (!entity)
            engine::Log(engine::LogKind::Warning, "the grounds leave out an unknown " + record.TemplateId());
        return entity;
    }

    void OnCompleteParkHandled()
    {
        _bus->Publish(core::ParkMessage{this, _parkData});
        _isInitialized = true;
        for (const auto& callback : std::exchange(_callbacks, {}))
            callback();
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<ParkService> _parkService;
    core::Service<core::ICoroutineStarter> _starter;
    core::EnsuredService<IFactoryManager> _factoryManager;
    engine::Handle<world::IEntityManager> _entityManager;

    std::vector<std::function<void()>> _callbacks; // of the load that is under way
    engine::RoutineHandle _handling;
    engine::Ref<VOPark> _parkData;
    int _load = 0; // The reply to an earlier load is ignored.
    bool _isInitialized = false;
};

}

std::unique_ptr<IParkManager> MakeParkManager(core::Service<core::IMessageBus> bus,
    core::Service<ParkService> parkService, core::Service<core::ICoroutineStarter> starter,
    world::IEntityManager& entityManager)
{
    return std::make_unique<ParkManager>(bus, parkService, starter, entityManager);
}

}
