#pragma once

#include "engine/base/Ref.h"
#include "model/core/Message.h"

namespace match {

class BallInput;

// Tells developers' pages of each turn whose execution begins.
struct DebugBallInputMessage : core::MessageBase {
    engine::Ref<BallInput> Input; // the first kick of the turn; empty when there is none
};

}
