#pragma once

#include "engine/base/Colour.h"
#include "engine/scene/ActiveList.h"

namespace engine {

// Warm light from one side, as floodlights give it, and soft light from everywhere.
struct Lighting {
    Colour Key{0.62f, 0.57f, 0.47f, 1};
    Colour Above{0.52f, 0.55f, 0.62f, 1}, Around{0.56f, 0.58f, 0.66f, 1}, Below{0.34f, 0.39f, 0.42f, 1};
};

// Shines along its object's forward axis. The first active one lights the world.
class Light : public ActiveList<Light>, public Lighting {
public:
    static const Table kTable;
};

// A round soft shadow on the ground below its object, smaller and fainter the higher that is.
class ContactShadow : public ActiveList<ContactShadow> {
public:
    float Radius = 0.5f;
    float Strength = 0.45f;
    float Ground = 0.01f; // height of the surface it falls on

    static const Table kTable;
};

}
