#pragma once

#include "core/Services.h"

namespace club {

// The lineups.
class ITeamManager : public core::IService {
public:
    virtual bool ValidateActiveTeam() const = 0; // somebody plays in every place
};

}
