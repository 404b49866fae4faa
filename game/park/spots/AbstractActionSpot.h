#pragma once

#include "park/paths/IActionSpot.h"
#include "world/CellExtensions.h"

namespace park {

// Base of the spots that are one cell beside an object. An ActionSpotProviderModule owns them.
class AbstractActionSpot : public engine::Living, public IActionSpot {
public:
    glm::vec3 WorldPos() const final { return world::ToWorldPos(_cell); }
    glm::vec3 OwnerPos() const final { return _ownerPos; }
    glm::vec3 CalcInteractionPos(IAgentController&, world::GameEntity&) const override { return WorldPos(); }
    world::Cell Cell() const final { return _cell; }
    float Chance() const override { return 0.2f; }

    bool Occupied() const final { return _occupied; }
    void Occupy() final { _occupied = true; }
    void UnOccupy() final { _occupied = false; }

protected:
    AbstractActionSpot(world::Cell cell, const glm::vec3& ownerPos)
        : _cell(cell)
        , _ownerPos(ownerPos)
    {
    }

private:
    world::Cell _cell;
    glm::vec3 _ownerPos;
    bool _occupied = false;
};

}
