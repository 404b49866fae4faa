#pragma once

#include "engine/scene/Component.h"

namespace devtools {

class AbstarctSnappableObject : public engine::Component {
public:
    virtual void Snap() = 0;

    static const engine::Table kTable;
};

// An object of a layout that belongs on the grid of the grounds.
class SnappableObject : public AbstarctSnappableObject {
public:
    // Moves it to the nearest cell, and to the nearest half unit of height. Ties go to the even one.
    void Snap() override;

    static const engine::Table kTable;
};

}
