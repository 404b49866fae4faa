#pragma once

#include "model/online/RefereeCase.h"

namespace match {

class EmptyStadium;

// Plays an online match again from its plans, and checks each of them as the opponent's game did. Throws for
// a record that cannot be played.
online::RefereeAnswer Judge(EmptyStadium& stadium, const online::RefereeCase& played);

}
