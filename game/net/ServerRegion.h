#pragma once

#include <string>

namespace net {

// Tells the settings where online matches are played.
class IServerRegion {
public:
    virtual ~IServerRegion() = default;
    virtual std::string CurrentServerRegion() const = 0;
};

}
