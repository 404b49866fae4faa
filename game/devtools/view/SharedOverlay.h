#pragma once

#include "engine/overlay/Overlay.h"

#include <functional>
#include <memory>

namespace devtools {

// One tool's share in the program's only engine::Overlay. The overlay is made when the first tool shows
// itself, is switched on while any of them is shown, and goes with the last share.
class SharedOverlay {
public:
    using KeyUser = std::function<bool(const engine::KeyPress&)>; // Returns whether it has used the key.

    explicit SharedOverlay(std::function<void()> draw, KeyUser useKey = {});
    ~SharedOverlay() { Show(false); }

    // While the tool is shown, it draws in each frame and hears the keys before the game does.
    void Show(bool isShown);
    bool IsShown() const { return static_cast<bool>(_drawing); }

private:
    std::function<void()> _draw;
    KeyUser _useKey;
    std::shared_ptr<engine::Overlay> _overlay;
    engine::Subscription _drawing, _keys;
};

}
