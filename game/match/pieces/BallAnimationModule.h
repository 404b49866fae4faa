#pragma once

#include "engine/movement/Tween.h"
#include "match/GameExtensions.h"
#include "world/EntityModules.h"

#include <optional>

namespace match {

// Rolls the picture of the ball without the physics. Nothing that decides reads it.
class BallAnimationModule final : public world::IGameEntityModule {
public:
    // The picture rolls there in two seconds, and stays until the ball itself moves. Throws when the ball has
    // no picture.
    void AnimateTo(const glm::vec3& target);
    // Returns where the picture is while it is away from the ball.
    std::optional<glm::vec3> ShownPlace();

private:
    engine::Tween _rolling;
    std::optional<glm::vec3> _shownPlace;
    FixedVector2 _ballPlace; // Where the ball itself lay when its picture left it.
};

}
