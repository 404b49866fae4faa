#pragma once

#include "server/Club.h"

namespace server {

// Books the sponsor's cheque as a pending payment on every seventh day that the club is played. Call it once
// on each such day, after the day has been counted.
void BookSponsorPayment(Club& club);

}
