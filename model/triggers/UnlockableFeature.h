#pragma once

#include "engine/base/Enum.h"

namespace triggers {

// What is closed to a new player and opens as he goes on.
NAMED_ENUM(UnlockableFeature, Bank, Booster, SellItems, Training, Quickmatch, TeamUI, ManagementUI)

}
