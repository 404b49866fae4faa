#pragma once

#include "engine/base/Enum.h"

namespace match_flow {

NAMED_ENUM(GameType, Offline, QuickMatch, League)

}
