#pragma once

#include "engine/base/Enum.h"

namespace economy {

// What a club pays with.
NAMED_ENUM(Currency, Default, Premium, Dust, Friend_point, Booster_point)

}
