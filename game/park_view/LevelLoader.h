#pragma once

#include "core/Services.h"
#include "engine/scene/Routine.h"

#include <string>

namespace park_view {

// Sets up the ground that a match is played on, in place of the backdrop of the menus. A level is only a
// picture: it has no bodies, so a match also runs without one.
class ILevelLoader : public core::IService {
public:
    // Adds content/levels/NAME.prefab to the scene, unless it is there already. Throws for an unknown name.
    virtual engine::Routine Load(std::string level) = 0;
    // Removes all levels and brings the backdrop back.
    virtual void Clear() = 0;
};

}
