#include "park/ParkManager.h"

#include "app/CoroutineStarter.h"
#include "feedback/TerminateGameMessage.h"
#include "world/EntityManager.h"

#include <utility>
#include <vector>

namespace park {
namespace {

class ParkManager final : public IParkManager {
public:
    ParkManager(core::Service<core::IMessageBus> bus, core::Service<ParkService> parkService,
        core::Service<app::ICoroutineStarter> starter, world::IEntityManager& entityManager)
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
            _bus->Publish(
                feedback::TerminateGameMessage{this, feedback::TerminateError::CriticalCommunicationFault,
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
        OnCompleteParkHandled();
        co_await engine::EndOfFrame();
        _bus->Publish(CompleteParkHandledMessage{this});
    }

    void OnCompleteParkHandled()
    {
        _bus->Publish(ParkMessage{this, _parkData});
        _isInitialized = true;
        for (const auto& callback : std::exchange(_callbacks, {}))
            callback();
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<ParkService> _parkService;
    core::Service<app::ICoroutineStarter> _starter;
    engine::Handle<world::IEntityManager> _entityManager;

    std::vector<std::function<void()>> _callbacks; // of the load that is under way
    engine::RoutineHandle _handling;
    engine::Ref<VOPark> _parkData;
    int _load = 0; // The reply to an earlier load is ignored.
    bool _isInitialized = false;
};

}

std::unique_ptr<IParkManager> MakeParkManager(core::Service<core::IMessageBus> bus,
    core::Service<ParkService> parkService, core::Service<app::ICoroutineStarter> starter,
    world::IEntityManager& entityManager)
{
    return std::make_unique<ParkManager>(bus, parkService, starter, entityManager);
}

}
