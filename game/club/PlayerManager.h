#pragma once

#include "core/Services.h"

#include <string>

namespace club {

// The squad.
class IPlayerManager : public core::IService {
public:
    virtual bool PlayerLimitReached() const = 0;
    // Tells the player when it is, and leads him from that window to his squad.
    virtual void HandleTeamLimit(const std::string& windowType) = 0;
};

}
