#pragma once

#include "core/MessageBus.h"
#include "engine/base/Handle.h"
#include "model/core/MongoId.h"
#include "world/Cell.h"

namespace engine {
class Object;
}

namespace products {
struct VOUserProduct;
}

namespace world {
class GameEntity;
}

namespace park {

struct VOPark;
struct VOParkObjectTemplate;

struct GameEntityMessage : core::MessageBase {
    engine::Handle<world::GameEntity> GameEntity;
};

// The club has the object from now on.
struct GameEntityBuiltMessage : GameEntityMessage { };

// A move was committed.
struct GameEntityMovedMessage : GameEntityMessage {
    world::Cell Old, New;
};

// These two come in this order while the entity is still whole: before and after its unit is back in the
// warehouse.
struct EntityRemovingMessage : core::MessageBase {
    engine::Handle<world::GameEntity> Entity;
};

struct GameEntityRemovedMessage : GameEntityMessage {
    engine::Ref<VOParkObjectTemplate> Template;
    engine::Ref<products::VOUserProduct> UserProduct;
};

// Nobody publishes these two: the grounds have one level and one size.
struct LevelLoadedMessage : core::MessageBase {
    engine::Handle<engine::Object> Level;
};

struct ParkExtendedMessage : core::MessageBase {
    engine::Ref<VOPark> Park;
    core::MongoId ExtensionId;
};

}
