#pragma once

#include "park/entities/IZeGameEntityFactory.h"

#include <memory>

namespace park {

// Returns the factory of the ground tiles. A tile has no definition and no model: its GroundModule names the
// textures "grounds.ID" and "transitions.ID", which the ground's renderer draws.
std::unique_ptr<IZeGameEntityFactory> MakeGroundFactory(core::Service<core::IMessageBus>);

}
