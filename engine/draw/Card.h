#pragma once

#include <memory>

namespace engine {

// What the renderer keeps on the graphics card for the object that holds this slot; it goes when the object
// goes. A copy of the object starts without.
class CardSlot {
public:
    CardSlot() = default;
    CardSlot(const CardSlot&) { }
    CardSlot& operator=(const CardSlot&) { return *this; }

    std::shared_ptr<void> Content;
};

}
