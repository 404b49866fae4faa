#pragma once

#include <memory>

namespace engine {

// What the renderer keeps on the graphics card for the object that holds this slot; it goes when the object
// goes. A copy of the object starts without.
class GpuSlot {
public:
    GpuSlot() = default;
    GpuSlot(const GpuSlot&) { }
    GpuSlot& operator=(const GpuSlot&) { return *this; }

    std::shared_ptr<void> Content;
};

}
