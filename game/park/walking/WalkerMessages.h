#pragma once

#include "core/MessageBus.h"
#include "engine/base/Handle.h"

#include <string>

namespace world {
class GameEntity;
}

// Records for guided walks. Nothing makes or publishes them yet.
namespace park {

// A text that is to be spoken so far along a way.
struct DialogueWaypoint {
    float DistanceLocation = 0;
    std::string DialogueLoca;
    bool Visited = false;
};

struct WaypointReachedMessage : core::MessageBase {
    engine::Handle<world::GameEntity> Entity;
    std::string WaypointIdentifier;
};

struct EntityFleeingChangedMessage : core::MessageBase {
    engine::Handle<world::GameEntity> Entity;
    bool Fleeing = false;
};

}
