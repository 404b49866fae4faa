#pragma once

#include "park/entities/IZeGameEntityFactory.h"

#include <memory>

namespace park {

// Returns the factory of all that stands on the grounds. No kind has a class of its own: the definition with
// the template's id says which modules an object gets.
std::unique_ptr<IZeGameEntityFactory> MakeDecorationFactory(core::Service<core::IMessageBus>);

}
