#pragma once

#include "core/Initializer.h"

namespace test {

// Does what the start of the game does with a service that is tested alone.
template <class T>
void Start(T& service)
{
    dynamic_cast<core::IInitializable&>(service).Initialize();
}

}
