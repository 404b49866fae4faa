#pragma once

#include "engine/base/Ref.h"
#include "match/actions/BallInput.h"
#include "world/InputMode.h"

#include <string>

// The modes that aim one given action, as the buttons of a footballer's menu choose it. The target is the
// point under the pointer, and a pin above him shows the action meanwhile. The action replaces his whole
// plan, which he gets back when the mode is cancelled. Both functions return an empty Ref, and change
// nothing, when he cannot be given that plan.
namespace match_flow {

engine::Ref<world::IInputMode> MakeMoveBallInputMode(
    const engine::Ref<match::BallInput>& kick, const std::string& icon);
engine::Ref<world::IInputMode> MakePlayerMoveInputMode(match::BasePlayerDataProvider& footballer);

// What a module of a footballer implements to hear of the pointer on the ball that he holds.
class IBallTouchHandler {
public:
    virtual ~IBallTouchHandler() = default;
    virtual void OnBallClicked() = 0;
    virtual void OnBallHeldDown() = 0;
};

}
