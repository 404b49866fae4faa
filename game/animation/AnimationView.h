#pragma once

#include <cstdint>

namespace engine {
class Animator;
}

namespace animation {

class AutoAnimationController;

// Makes an animator show the clip of what a controller plays. The animator's machine has the placeholder
// state "SpecialA", the trigger "special", which enters it, and the switch "animate", which is on while a
// clip plays.
class AnimationView {
public:
    // Is called in every frame. Returns whether a clip plays; an animation may lack its clip.
    bool Show(const AutoAnimationController& controller, engine::Animator& animator);

private:
    uint32_t _startCount = 0; // of the animation that is shown
    bool _hasClip = false;
};

}
