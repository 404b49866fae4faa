#include "animation/AnimationView.h"

#include "animation/AutoAnimationController.h"
#include "animation/library/ClipProviders.h"
#include "engine/movement/Animator.h"

#include <utility>

namespace animation {
namespace {

// A clip that would be further behind than this begins in its middle: its model has come late, or its
// animation has jumped to the frame of its master.
constexpr float kLateSeconds = 0.2f;

// The placeholder state of the animator's machine, and the clip in it that is replaced.
constexpr const char* ANIMATION_SYSTEM_STATE_NAME = "SpecialA";

}

bool AnimationView::Show(const AutoAnimationController& controller, engine::Animator& animator)
{
    const AnimationPlayer& player = controller.Player();
    const AutoAnimationAnimConfig* const animation = player.CurrentAnimation();
    if (!animation) {
        _hasClip = false;
    } else if (std::exchange(_startCount, player.StartCount()) != player.StartCount()) {
        const engine::Ref<engine::Clip> clip = ClipOf(controller.SourceOf(*animation), *animation);
        _hasClip = static_cast<bool>(clip);
        if (clip) {
            animator.ReplaceClip(ANIMATION_SYSTEM_STATE_NAME, clip);
            if (const float seconds = player.CurrentFrame() / kFramesPerSecond; seconds > kLateSeconds)
                animator.Play(ANIMATION_SYSTEM_STATE_NAME, seconds / clip->Length);
            else
                animator.SetTrigger("special");
        }
    }
    animator.SetBool("animate", _hasClip);
    return _hasClip;
}

}
