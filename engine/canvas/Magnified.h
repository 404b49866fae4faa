#pragma once

#include "engine/scene/ActiveList.h"

namespace engine {

// Says that what lies below it is shown larger than it is laid out, so that its letters and corners are made
// for that size and stay sharp.
//     Card scale="2 2 1" + Magnified Times=2
class Magnified final : public ActiveList<Magnified> {
public:
    float Times = 2;

    static float Of(const Object& object); // Returns 1 for an object that lies below none.

    static const Table kTable;
};

}
