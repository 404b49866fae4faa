#include "park/entities/GameEntityTypeVel.h"

namespace park {

const GameEntityTypeVel GameEntityTypeVel::ANIMALS("animals");
const GameEntityTypeVel GameEntityTypeVel::BUILDINGS("buildings");
const GameEntityTypeVel GameEntityTypeVel::DECORATIONS("decorations");
const GameEntityTypeVel GameEntityTypeVel::ENCLOSURES("enclosures");
const GameEntityTypeVel GameEntityTypeVel::ENCLOSURE_OBJECTS("enclosure_objects");
const GameEntityTypeVel GameEntityTypeVel::ENCLOSURE_DECO("enclosure_deco");
const GameEntityTypeVel GameEntityTypeVel::GROUNDS("grounds");
const GameEntityTypeVel GameEntityTypeVel::EMPLOYEES("employees");
const GameEntityTypeVel GameEntityTypeVel::WASTE("waste");

}
