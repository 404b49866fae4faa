#pragma once

#include "world/GameEntityType.h"

namespace park {

// The kinds of entities on the grounds. Only decorations and grounds have a factory.
class GameEntityTypeVel final : public world::GameEntityType {
public:
    static const GameEntityTypeVel ANIMALS, BUILDINGS, DECORATIONS, ENCLOSURES, ENCLOSURE_OBJECTS,
        ENCLOSURE_DECO, GROUNDS, EMPLOYEES, WASTE;

private:
    explicit GameEntityTypeVel(const std::string& name)
        : GameEntityType(name)
    {
    }
};

}
