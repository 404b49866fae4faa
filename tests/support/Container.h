#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"

namespace test {

// A container that the locator knows, with a bus in it.
struct Container : core::ServiceManager {
    Container()
    {
        core::ServiceLocator::SetInstance(*this);
        RegisterSingleton(core::MakeMessageBus);
    }
};

}
