#pragma once

#include <cstdint>

namespace engine {

// Names what a picture, a mesh or a list holds at the moment. No number is given twice in a run, so where the
// version is the same, the content is the same, whichever object holds it.
inline uint64_t NewVersion()
{
    static uint64_t last = 0;
    return ++last;
}

}
