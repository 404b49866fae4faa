#pragma once

#include "core/Services.h"

namespace park {

// The club grounds: the player's own and those of a friend he visits.
class IInstanceManager : public core::IService {
public:
    virtual bool Switching() const = 0; // on the way from one to the other
};

}
