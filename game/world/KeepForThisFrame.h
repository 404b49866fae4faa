#pragma once

#include "engine/base/Ref.h"

namespace world {

// Keeps an object alive that may have removed itself and is still running further up the stack. It ends when
// the next frame begins, and never where no frames run.
void KeepForThisFrame(const std::shared_ptr<void>& object);

template <class T>
void KeepForThisFrame(const engine::Ref<T>& object)
{
    KeepForThisFrame(object.Shared());
}

}
