#pragma once

#include "engine/base/Values.h"

namespace club {

// A colour of the kit, the emblem or a footballer; each channel from 0 to 255.
struct VOColour {
    int R = 0;
    int G = 0;
    int B = 0;

    static const engine::Table kTable;
};

}
