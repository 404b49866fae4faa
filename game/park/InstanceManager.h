#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "engine/base/Enum.h"
#include "model/park/ParkSwitchedMessage.h"
#include "world/EntityManager.h"

#include <memory>

namespace core {
class ICoroutineStarter;
}
namespace resources {
class IResourceManager;
}

namespace park {

class IParkManager;
class PathManager;
struct ParkService;

NAMED_ENUM(InstanceType, Main, Friend)

// One world with its entities: the player's own club grounds, where his matches take place too, or a
// friend's.
struct Instance {
    ~Instance();

    InstanceType Type;
    std::unique_ptr<park::PathManager> PathManager; // It stands first, so that it outlives the entities.
    std::unique_ptr<world::IEntityManager> EntityManager;
    std::unique_ptr<IParkManager> ParkManager;

    bool IsOwn() const { return Type != InstanceType::Friend; }
};

// The loading screen comes up; half a second later the old grounds go; ParkSwitchedMessage follows.
struct ParkSwitchStartedMessage : core::MessageBase { };
struct ParkSwitchingMessage : core::MessageBase { };

// Owns the instances. The player's own lives for the whole run, a friend's until the next switch.
class IInstanceManager : public core::IService {
public:
    virtual Instance& Main() = 0;
    virtual Instance& Current() = 0; // The one that the player sees.
    bool IsOwn() { return Current().IsOwn(); }
    virtual bool Switching() const = 0; // Returns whether he is on the way from one to the other.
};

std::unique_ptr<IInstanceManager> MakeInstanceManager(core::Service<core::IMessageBus>,
    core::Service<ParkService>, core::Service<resources::IResourceManager>,
    core::Service<core::ICoroutineStarter>);

}
