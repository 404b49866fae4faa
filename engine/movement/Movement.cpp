#include "engine/movement/Movement.h"

#include "engine/base/Log.h"
#include "engine/movement/TweenState.h"
#include "engine/scene/Runtime.h"

#include <algorithm>

namespace engine {

const Table Movement::kTable = Describe<Movement, Component>("Movement");

Movement& Movement::Current()
{
    static Handle<Movement> current; // of the last runtime; there is one at a time
    if (!current)
        current = &Runtime::Current().Root().AddComponent<Movement>();
    return *current;
}

void Movement::Created()
{
    _phase = Runtime::Current().OnPhase(Phase::Movement, [this] { Run(); });
}

void Movement::Leave(Moving& moving)
{
    // The place stays while the frame walks over the list.
    std::replace(_moving.begin(), _moving.end(), Handle<Moving>(&moving), Handle<Moving>());
}

void Movement::Run()
{
    const FrameTime time = Runtime::Current().Time();
    // Tweens that these start have their first step in the next frame, animators still in this one.
    for (size_t i = 0, count = Tweens.size(); i < count; ++i)
        Tweens[i]->Advance(Tweens[i]->IsInRealTime ? time.RealSinceStart : time.SinceStart);
    std::erase_if(Tweens, [](const auto& tween) { return tween->Over; });

    for (size_t i = 0; i < _moving.size(); ++i) {
        if (const Handle<Moving> moving = _moving[i])
            Guard([&] { moving->Move(moving->IsInRealTime ? time.RealDelta : time.Delta); });
    }
    std::erase(_moving, nullptr);
}

}
