#include "world/KeepForThisFrame.h"

#include "engine/scene/Runtime.h"

#include <vector>

namespace world {

void KeepForThisFrame(const std::shared_ptr<void>& object)
{
    // Never destroyed: what they hold leans on statics that may be gone before them.
    static auto& kept = *new std::vector<std::shared_ptr<void>>;
    static auto& nextFrame = *new engine::Subscription;

    if (object)
        kept.push_back(object);
    if (engine::Runtime* const runtime = engine::Runtime::Find())
        nextFrame = runtime->OnPhase(engine::Phase::Input, [] {
            const auto going = std::exchange(kept, {}); // these may let go of more
        });
}

}
