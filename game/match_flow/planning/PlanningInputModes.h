#pragma once

#include "engine/base/Ref.h"
#include "match/pieces/PlayerDataProvider.h"
#include "world/InputMode.h"

// The gestures with which the player plans a turn. A mode follows the pointer with the preview of one action
// and hands that action to the footballer on release. One that is cancelled gives him back his former plan.
namespace match_flow {

// Takes hold of a footballer, of his ghost or of the ball above either, and returns the mode that has to be
// started now. Returns an empty Ref, and changes nothing, when he cannot be given a plan.
engine::Ref<world::IInputMode> GetInputMode(match::BasePlayerDataProvider& player, match::Gesture gesture);

}
