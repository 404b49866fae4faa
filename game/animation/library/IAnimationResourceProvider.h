#pragma once

#include "animation/AutoAnimationConfig.h"
#include "engine/base/Ref.h"

namespace engine {
class Clip;
}

namespace animation {

// Knows the clips that show an actor's animations.
class IAnimationResourceProvider {
public:
    virtual ~IAnimationResourceProvider() = default;
    // Returns an empty Ref when there is none.
    virtual engine::Ref<engine::Clip> GetAnimation(
        const AutoAnimationConfig& actor, const AutoAnimationAnimConfig& animation) = 0;
};

}
