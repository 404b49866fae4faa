/*
 * Rounds an object's world position to the grid, with steps of one unit across the ground and half
 * a unit in height.
 */
#include "devtools/editor/SnappableObject.h"

#include "engine/base/Text.h"
#include "engine/scene/Transform.h"

namespace devtools {

const engine::Table AbstarctSnappableObject::kTable =
    engine::Describe<AbstarctSnappableObject, engine::Component>(
        "AbstarctSnappableObject", {}, {{"Snap", &AbstarctSnappableObject::Snap}});

const engine::Table SnappableObject::kTable =
    engine::Describe<SnappableObject, AbstarctSnappableObject>("SnappableObject");

void SnappableObject::Snap()
{
    using engine::RoundHalfToEven;
    const glm::vec3 place = Transform().Position();
    // Doubling before rounding gives the half steps: (2.5, 1.3, 3.5) becomes (2, 1.5, 4).
    Transform().SetPosition(
        glm::vec3(RoundHalfToEven(place.x), RoundHalfToEven(place.y * 2) / 2, RoundHalfToEven(place.z)));
}

}
