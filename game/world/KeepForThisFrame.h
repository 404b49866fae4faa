#pragma once

#include "engine/base/Ref.h"

namespace world {

// What was let go of may still be at work further up the stack, having asked for its own end. It is kept
// until the next frame begins, or for good where no frames run.
void KeepForThisFrame(const std::shared_ptr<void>& object);

template <class T>
void KeepForThisFrame(const engine::Ref<T>& object)
{
    KeepForThisFrame(object.Shared());
}

}
