#include "park/InstanceManager.h"

#include "app/account/UserManager.h"
#include "core/ApplicationMessages.h"
#include "core/CoroutineStarter.h"
#include "core/Initializer.h"
#include "feedback/effects/ScrollingMessages.h"
#include "model/friends/FriendsSwitch.h"
#include "park/ParkManager.h"
#include "park/paths/PathManager.h"
#include "park_view/camera/CameraMessages.h"
#include "resources/ResourceManager.h"
#include "ui/LoadingScreenMessages.h"
#include "ui/Navigator.h"

#include <array>

namespace park {
namespace {

constexpr double kSecondsToCoverScreen = 0.5;

class InstanceManager final : public IInstanceManager, public core::IInitializable {
public:
    InstanceManager(core::Service<core::IMessageBus> bus, core::Service<ParkService> parkService,
        core::Service<resources::IResourceManager> resources, core::Service<core::ICoroutineStarter> starter)
        : _messageBus(bus)
        , _parkService(parkService)
        , _resources(resources)
        , _starter(starter)
        , _own(CreateInstance(InstanceType::Main))
    {
        _tokens[0] = bus->Subscribe<core::SwitchToFriendParkMessage>(
            [this](auto& message) { StartSwitching(message.UserId.Value(), message.Callback); });
        _tokens[1] =
            bus->Subscribe<core::SwitchToOwnParkMessage>([this](auto& message) { ComeHome(message); });
    }

    Instance& Main() override { return *_own; }
    Instance& Current() override { return _friend ? *_friend : *_own; }
    bool Switching() const override { return _switching; }

    int PriorityNum() const override { return 4; }
    bool IsInitialized() const override { return _own->ParkManager->IsInitialized(); }
    void Initialize() override { _routine = _starter->StartCoroutine(InitializeMainPark()); }

    void DeInitialize() override
    {
        _routine.Stop();
        _showingFriends.Stop();
        _switching = false;
        _own->PathManager->Unload();
        _own->ParkManager->DeInitialize();
        LeaveFriend();
    }

private:
    std::unique_ptr<Instance> CreateInstance(InstanceType type) const
    {
        auto instance = std::make_unique<Instance>();
        instance->Type = type;
        instance->PathManager = std::make_unique<PathManager>(*_messageBus);
        instance->EntityManager = type == InstanceType::Main ? world::MakeEntityManager(_messageBus)
                                                             : world::MakeSilentEntityManager(_messageBus);
        instance->ParkManager =
            MakeParkManager(_messageBus, _parkService, _starter, *instance->EntityManager);
        return instance;
    }

    std::string OwnId() const { return _userManager->User()->Id.Value(); }

    engine::Routine InitializeMainPark()
    {
        co_await engine::Until([this] { return _resources->IsPreloadDone(); });
        _own->ParkManager->Load(
            OwnId(), [this] { _messageBus->Publish(ui::HideLoadingScreenMessage{this}); });
    }

    void LeaveFriend()
    {
        if (!_friend)
            return;
        _friend->PathManager->DeInitialize();
        _friend->ParkManager->DeInitialize();
        _friend = nullptr;
    }

    void ComeHome(const core::SwitchToOwnParkMessage& message)
    {
        StartSwitching(OwnId(), [this, message] {
            if (message.Callback)
                message.Callback();
            if (friends::IsSwitchedOn)
                _showingFriends = _starter->StartCoroutine(WaitAndShowFriends(message.FriendsWindowDelay));
        });
    }

    engine::Routine WaitAndShowFriends(float seconds)
    {
        co_await engine::Seconds(seconds);
        _messageBus->Publish(ui::Navigate{this, "FriendsWindow", ui::NavigateAction::Show});
    }

    void StartSwitching(const std::string& userId, const std::function<void()>& callback)
    {
        if (std::exchange(_switching, true))
            return;
        _messageBus->Publish(ui::ShowLoadingScreenMessage{this});
        _messageBus->Publish(ParkSwitchStartedMessage{this});
        _routine = _starter->StartCoroutine(Switch(userId, callback));
    }

    engine::Routine Switch(std::string userId, std::function<void()> callback)
    {
        co_await engine::Seconds(kSecondsToCoverScreen);
        LeaveFriend();
        _messageBus->Publish(ParkSwitchingMessage{this});
        if (userId != OwnId())
            _friend = CreateInstance(InstanceType::Friend);
        Current().ParkManager->SpawnsStoredObjects = _own->ParkManager->SpawnsStoredObjects;
        Current().ParkManager->Load(userId, [this, callback] { OnSwitched(callback); });
    }

    void OnSwitched(const std::function<void()>& callback)
    {
        if (callback)
            callback();
        _messageBus->Publish(ParkSwitchedMessage{this, IsOwn()});
        _messageBus->Publish(feedback::ChangeScrollingTextsVisibilityMessage{this, IsOwn()});
        _switching = false;
        _messageBus->Publish(park_view::ResetCameraMessage{this});
        _messageBus->Publish(ui::HideLoadingScreenMessage{this});
    }

    core::Service<core::IMessageBus> _messageBus;
    core::Service<ParkService> _parkService;
    core::Service<resources::IResourceManager> _resources;
    core::Service<core::ICoroutineStarter> _starter;
    core::EnsuredService<app::IUserManager> _userManager;

    std::unique_ptr<Instance> _own, _friend;
    std::array<engine::Subscription, 2> _tokens;
    engine::RoutineHandle _routine, _showingFriends;
    bool _switching = false;
};

}

Instance::~Instance() { PathManager->DeInitialize(); } // Entities that go tell no listener of the paths.

std::unique_ptr<IInstanceManager> MakeInstanceManager(core::Service<core::IMessageBus> bus,
    core::Service<ParkService> parkService, core::Service<resources::IResourceManager> resources,
    core::Service<core::ICoroutineStarter> starter)
{
    return std::make_unique<InstanceManager>(bus, parkService, resources, starter);
}

}
