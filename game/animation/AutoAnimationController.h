#pragma once

#include "animation/AnimationPlayer.h"
#include "engine/base/Ref.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace animation {

inline constexpr const char* kDefaultState = "default";

// Whether a new animation waits for the current one to end, unless that is abortable, or cuts it short.
enum class Begin { InTurn, Immediately };
// Whether the way into a state leads through its transition animations, or the state is entered at once.
enum class Transition { Play, Skip };

// Returns the candidate on which `share` (from 0 to 1) of all their chances falls, and null for a share of 0.
const AutoAnimationAnimConfig* FilterAnimations(
    std::span<const AutoAnimationAnimConfig> candidates, float share);

// Animates one actor by named visual states. It finds the animations that lead from one state to another, and
// fills idle time outside the default state with animations of the current state, picked at random.
class AutoAnimationController final : private IAnimationPlaybackContext {
public:
    explicit AutoAnimationController(engine::Ref<const AutoAnimationConfig> config);
    AutoAnimationController(const AutoAnimationController&) = delete;

    const AutoAnimationConfig& Config() const { return *_config; }
    const std::string& CurrentStateName() const { return _currentState->Name; }
    AnimationPlayer& Player() { return _player; }
    const AnimationPlayer& Player() const { return _player; }

    // An unknown animation or state reports Failed at once.
    void PlayAnimation(const std::string& animationName, AnimationCompleteCallback onComplete, Begin begin);
    void SetVisualState(
        const std::string& stateName, AnimationCompleteCallback onComplete, Transition transition);
    void StopAnimation() { _player.CompleteCurrentAnimation(); }
    // Returns to the default state with nothing playing, and tells nobody.
    void Reset();

private:
    using State = AutoAnimationStateConfig;

    void AnimationDone(const AutoAnimationAnimConfig& animation) override;

    const State* FindState(std::string_view name) const;
    std::vector<const AutoAnimationAnimConfig*> FindTransition(const State& target) const;
    void EnqueueRandomAnimation();
    void WarnOnce(const std::string& text);

    engine::Ref<const AutoAnimationConfig> _config;
    const State* _defaultState;
    const State* _currentState;
    AnimationPlayer _player{*this};
    std::vector<std::string> _warnings;
};

}
