#include "core/Initializer.h"

#include "core/Logger.h"
#include "core/Updater.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <string>
#include <vector>

namespace core {
namespace {

constexpr int kFirstPhase = -1;

class ApplicationInitializer final : public IInitializer, public IUpdatable {
public:
    explicit ApplicationInitializer(Service<IMessageBus> bus)
        : _messageBus(bus)
        , _restart(bus->Subscribe<DeInitializeApplicationMessage>([this](auto&) { DeInitializeAll(); }))
    {
    }

    bool AllInitialized() const override { return std::ranges::all_of(_toInitialize, IsReady); }

    void InitializeAll() override
    {
        if (std::exchange(_ready, true))
            return;
        StartRun();
    }

    void RegisterInitializable(IInitializable& initializable) override
    {
        if (initializable.PriorityNum() < (_isInitializing ? _currentPriority : kFirstPhase))
            Logger::Log(NameOf(initializable) + " is in a phase that does not come", LogLevel::Error);
        _toInitialize.push_back(initializable);
        if (_ready)
            StartRun();
    }

    void SetUpdater(Service<IUpdater> updater) override { _updater = updater; }
    bool OnFixedUpdate(float) override { return true; }

    bool TimedUpdate(float) override
    {
        const int run = _run;
        StartPhase();
        AnnounceFinished();
        if (run != _run)
            return _isInitializing; // Somebody has stopped this run, and may have begun the next.
        if (_initializing.empty() && _currentPriority < _maxPriority) {
            ++_currentPriority;
            Logger::Log("[Initialize Next] phase: " + std::to_string(_currentPriority), LogLevel::Log);
        }
        if (!AllInitialized())
            return true;
        _isInitializing = false;
        _messageBus->Publish(AllInitializedMessage{this});
        return _isInitializing;
    }

private:
    static bool IsReady(const Service<IInitializable>& service) { return service->IsInitialized(); }
    static std::string NameOf(const IInitializable& service) { return engine::TypeName(typeid(service)); }

    void StartRun()
    {
        if (std::exchange(_isInitializing, true))
            return;
        Logger::Log("StartInitialize", LogLevel::Log);
        _currentPriority = kFirstPhase;
        _maxPriority = 0;
        _updater->RemoveUpdatable(*this); // It is still there when this is called from within its own step.
        _updater->AddUpdatable(*this);
    }

    void StartPhase()
    {
        const int run = _run;
        for (size_t i = 0; i < _toInitialize.size(); ++i) {
            const Service<IInitializable> service = _toInitialize[i];
            _maxPriority = std::max(_maxPriority, service->PriorityNum());
            if (service->IsInitialized() || service->PriorityNum() != _currentPriority
                || std::ranges::count(_initializing, service))
                continue;
            Logger::Log("[Initialize Next] " + NameOf(*service), LogLevel::Log);
            _initializing.push_back(service);
            service->Initialize();
            if (run != _run)
                return; // a fatal error has stopped them all
        }
    }

    // Hearing of one may finish another that waited for it.
    void AnnounceFinished()
    {
        const auto next = [this] { return std::ranges::find_if(_initializing, IsReady); };
        for (auto finished = next(); finished != _initializing.end(); finished = next()) {
            const Service<IInitializable> service = *finished;
            _initializing.erase(finished);
            _messageBus->Publish(InitializedMessage{this, service});
        }
    }

    void DeInitializeAll()
    {
        ++_run;
        _updater->RemoveUpdatable(*this);
        for (size_t i = 0; i < _toInitialize.size(); ++i)
            engine::Guard([&] { _toInitialize[i]->DeInitialize(); });
        _initializing.clear();
        _ready = false;
        _isInitializing = false;
    }

    Service<IMessageBus> _messageBus;
    Service<IUpdater> _updater;
    std::vector<Service<IInitializable>> _toInitialize; // all services, in the order in which they were built
    std::vector<Service<IInitializable>> _initializing; // started and not yet announced
    bool _ready = false; // InitializeAll was called
    bool _isInitializing = false; // a run is in progress
    int _run = 0; // counts how often all services were stopped
    int _currentPriority = kFirstPhase;
    int _maxPriority = 0;
    engine::Subscription _restart;
};

}

std::unique_ptr<IInitializer> MakeApplicationInitializer(Service<IMessageBus> bus)
{
    return std::make_unique<ApplicationInitializer>(bus);
}

}
