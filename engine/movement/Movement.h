#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <memory>
#include <vector>

namespace engine {

struct TweenState;

// What the movement phase carries on: animators and clip players while they are enabled.
class Moving {
public:
    virtual ~Moving() = default;
    virtual void Move(float seconds) = 0;

    bool IsInRealTime = false; // It goes on whatever the time scale is.
};

// Moves everything that moves by itself, once a frame: tweens first, then animators in the order in which
// they were enabled. It sits at the root of the running program and comes with the first that needs it.
class Movement final : public Component {
public:
    static Movement& Current();

    std::vector<std::shared_ptr<TweenState>> Tweens;

    void Join(Moving& moving) { _moving.emplace_back(&moving); }
    void Leave(Moving& moving);

    static const Table kTable;

private:
    void Created() override;
    void Run();

    std::vector<Handle<Moving>> _moving;
    Subscription _phase;
};

}
