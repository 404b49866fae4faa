#pragma once

#include "server/Club.h"
#include "server/Database.h"

namespace server {

// Gives the club a selection of gifts for each friend level that it has reached since its last login. It
// draws the club's random numbers, so no game of this club may be running.
void RollEarnedGiftSelections(Database& tables, Club& club);

}
