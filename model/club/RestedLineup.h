#pragma once

#include "model/Club.h"

namespace club {

// Returns the moment at which the last footballer of the line-up has his full stamina again. It is empty when
// all have it now, and when they would not have it within a month.
core::EpochTime WhenLineupIsRested(const model::Club& club);

}
