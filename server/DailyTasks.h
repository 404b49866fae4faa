#pragma once

#include "model/Club.h"

namespace server {

// Adds the offers of a new day: a small, a medium and a large task of three different kinds.
void OfferDailyTasks(model::Club& club);

}
