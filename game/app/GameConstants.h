#pragma once

#include "core/GameConstants.h"

#include <memory>

namespace app {

std::unique_ptr<core::IGameConstants> MakeGameConstants();

}
