#pragma once

#include "engine/base/Ref.h"

namespace match {
class Game;
}
namespace model {
struct Club;
}

// What pages ask before they touch the game, which may not have started yet.
namespace devtools {

// Returns null until the login has brought the club and all services have started.
const model::Club* RunningClub();
// Returns an empty one while there is no match.
engine::Ref<match::Game> RunningMatch();

}
