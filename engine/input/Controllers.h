#pragma once

#include "engine/base/Event.h"

#include <algorithm>
#include <vector>

namespace engine {

// The buttons of all game controllers, by the numbers that the devices give them. The window fills it with
// the rest of the input; tests fill it by hand.
struct Controllers {
    std::vector<int> WentDown; // in this frame

    bool WentDownButton(int button) const { return std::ranges::find(WentDown, button) != WentDown.end(); }

    static Controllers& Current();
    // Controllers are heard only while somebody holds this, and only where there is a window.
    [[nodiscard]] static Subscription Listen();
};

}
