#pragma once

#include "core/MessageBus.h"
#include "engine/base/Handle.h"
#include "model/park/VOPark.h"
#include "net/ZeJsonCall.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace core {
class ICoroutineStarter;
}
namespace world {
class IEntityManager;
}

namespace park {

// The server's service "park".
struct ParkService : net::BaseService {
    explicit ParkService(core::Service<net::IRemoteServices> remoting)
        : BaseService(remoting, "park")
    {
    }

    // It takes the owner's id as a text.
    net::ZeJsonCall<GetCompleteParkOfUserResponse> getCompleteParkOfUser{*this, "getCompleteParkOfUser"};
};

// Each load publishes ParkReceivedMessage when the reply is there, core::ParkMessage when the grounds stand a
// frame later, and CompleteParkHandledMessage when that frame has been drawn.
struct ParkReceivedMessage : core::MessageBase {
    engine::Ref<VOPark> Park;
};
struct CompleteParkHandledMessage : core::MessageBase { };

// One level of a club's grounds.
struct LevelInfo {
    std::string Name;
    int PosX = 0, PosY = 0, PosZ = 0;
    bool Cache = false, ForceShadow = false;
};

// Loads the grounds of one instance from the server.
class IParkManager : public engine::Living {
public:
    static constexpr const char* MAIN_MAP_NAME = "Village";

    // What a club has built lies where the pitch is, so it becomes entities only in a scene that sets this
    // before the load.
    bool SpawnsStoredObjects = false;

    std::vector<LevelInfo> Levels() const { return {{MAIN_MAP_NAME}}; }

    // Calls back when the grounds stand, which is at once when they are loaded already.
    virtual void Load(const std::string& userId, std::function<void()> callback) = 0;
    virtual void DeInitialize() = 0; // Removes all entities and ends a load that is under way.
    virtual bool IsInitialized() const = 0;
    virtual engine::Ref<VOPark> ParkData() const = 0; // It is empty until the reply is there.
};

// The entity manager must outlive the park manager.
std::unique_ptr<IParkManager> MakeParkManager(core::Service<core::IMessageBus>, core::Service<ParkService>,
    core::Service<core::ICoroutineStarter>, world::IEntityManager& entityManager);

}
