#pragma once

#include "engine/base/Handle.h"
#include "world/Cell.h"

#include <glm/vec3.hpp>

#include <functional>
#include <vector>

namespace world {
class GameEntity;
}

namespace park {

class IAgentController;

// A place on the paths where an agent can do something. A spot must also be an engine::Living, as a scene
// component is, because all but its owner know it by Handle.
class IActionSpot {
public:
    virtual ~IActionSpot() = default;

    virtual glm::vec3 WorldPos() const = 0;
    virtual glm::vec3 OwnerPos() const = 0; // Returns the point that the agent looks at.
    virtual glm::vec3 CalcInteractionPos(IAgentController& controller, world::GameEntity& entity) const = 0;
    virtual world::Cell Cell() const = 0;
    virtual float Chance() const = 0; // Returns how likely an agent who passes by uses it, from 0 to 1.
    virtual bool MayInteract(const world::GameEntity& entity) const = 0;

    virtual bool Occupied() const = 0;
    virtual void Occupy() = 0;
    virtual void UnOccupy() = 0;
    virtual void ExecuteAction(world::GameEntity& entity, std::function<void()> onDone) = 0;

    bool IsFreeFor(const world::GameEntity& entity) const { return !Occupied() && MayInteract(entity); }
};

using ActionSpotList = std::vector<engine::Handle<IActionSpot>>;

// A module that gives its entity spots, and files them with the path manager while the entity is placed.
class IActionSpotProviderModule {
public:
    virtual ~IActionSpotProviderModule() = default;
    virtual const ActionSpotList* ActionSpots() const = 0; // Returns null while they are not known yet.
    virtual void OccupyAllActionSpots(bool enabled) = 0;
};

}
