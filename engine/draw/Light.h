#pragma once

#include "engine/base/Colour.h"
#include "engine/scene/Listed.h"

namespace engine {

// Warm light from one side, as floodlights give it, and soft light from everywhere.
struct Lighting {
    Colour Key{1.f, 0.95f, 0.84f, 1};
    Colour Above{0.50f, 0.56f, 0.70f, 1}, Around{0.42f, 0.46f, 0.58f, 1}, Below{0.30f, 0.38f, 0.34f, 1};
};

// Shines along its object's forward axis. The first active one lights the world.
class Light : public Listed<Light>, public Lighting {
public:
    static const Table kTable;
};

// A round soft shadow on the ground below its object, smaller and fainter the higher that is.
class ContactShadow : public Listed<ContactShadow> {
public:
    float Radius = 0.5f;
    float Strength = 0.45f;
    float Ground = 0.01f; // height of the surface it falls on

    static const Table kTable;
};

}
