#pragma once

#include "animation/AnimationPlayer.h"
#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "engine/base/Vectors.h"

#include <list>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace animation {

// Whether a new animation waits for the current one to end, unless that is abortable, or cuts it short.
enum class Begin { InTurn, Immediately };
// Whether the way into a state leads through its transition animations, or the state is entered at once.
enum class Transition { Play, Skip };
// In the default state an agent shows his motion. Props and objects have none, and idle there too.
enum class Idles { OutsideDefaultState, Always };

using AnimationList = std::vector<const AutoAnimationAnimConfig*>;

// Returns the candidate on which `share` (from 0 to 1) of all their chances falls, and null for a share of 0.
const AutoAnimationAnimConfig* FilterAnimations(
    std::span<const AutoAnimationAnimConfig* const> candidates, float share);

// A visual state with the animations that all configurations of a controller give it.
struct AutoAnimationStateItem {
    std::string Name;
    AnimationList Animations{};
};

// What the developers' page shows of a controller. It holds until the controller's next step or request.
struct AutoAnimationDebugInfo {
    std::string CurrentStateName;
    const AutoAnimationAnimConfig* CurrentAnimation;
    const AutoAnimationAnimConfig* PendingAnimation;
    std::vector<AutoAnimationStateItem> States;
};

// Animates one actor by named visual states. It finds the animations that lead from one state to another, and
// fills idle time with animations of the current state, picked at random. It can follow another controller.
class AutoAnimationController final : public engine::Living,
                                      public IAnimationPlayerListener,
                                      private IAnimationPlaybackContext {
public:
    using Config = engine::Ref<const AutoAnimationConfig>;

    explicit AutoAnimationController(const Config& config, Idles idles = Idles::OutsideDefaultState);

    engine::Event<AutoAnimationController&, const std::string&> VisualStateChanged;

    // States of the same name are merged. Two slave animations of one master throw, and nothing is added.
    void AddConfigs(const std::vector<Config>& configs);
    // Ends all animations and forgets them and their states. The actor stays in an empty state of the same
    // name.
    void ClearConfigs();
    // Returns the configuration that brought one of its animations.
    const AutoAnimationConfig& SourceOf(const AutoAnimationAnimConfig& animation) const;

    const std::string& CurrentStateName() const { return _currentState->Name; }
    AnimationPlayer& Player() { return _player; }
    const AnimationPlayer& Player() const { return _player; }
    AutoAnimationDebugInfo DebugInfo() const;

    // An unknown animation or state reports Failed at once.
    void PlayAnimation(const std::string& animationName, AnimationCompleteCallback onComplete, Begin begin);
    void SetVisualState(
        const std::string& stateName, AnimationCompleteCallback onComplete, Transition transition);
    void StopAnimation() { _player.CompleteCurrentAnimation(); }
    // Until the next request, only abortable animations fill idle time.
    void SetAnimationPending() { _animationPending = true; }
    // Returns to the default state with nothing playing, and tells no requester.
    void Reset();

    // Whenever the master starts an animation for which this actor has a slave animation, he plays that at
    // once and stays on the master's frame. Following oneself or one's own follower is refused with false.
    bool StartListenForMasterAnimations(AutoAnimationController& masterController);
    // Also aborts what waits and completes what plays.
    void StopListenForMasterAnimations();

    // Each of these goes by the first such animation of all states.
    bool HasAnimation(std::string_view name) const { return TryGetAnimationConfig(name); }
    bool HasAnimation(int id) const;
    const AutoAnimationAnimConfig* TryGetAnimationConfig(std::string_view name) const;
    // These three throw for an unknown animation.
    const AutoAnimationAnimConfig& GetAnimationConfig(const std::string& name) const;
    const AutoAnimationAnimConfig& GetAnimationConfigById(int id) const;
    struct Origin {
        glm::vec3 Position;
        glm::quat Rotation;
    };
    std::optional<Origin> GetAnimationOrigin(const std::string& name) const; // It needs a reference.
    std::vector<std::string> GetAnimationVariants(std::string_view prefix) const;

    // Picks one of the state's idle animations without playing it. Returns null when there is none.
    const AutoAnimationAnimConfig* GetValidAnimation(std::string_view stateName) const;
    bool HasValidAnimations() const { return GetValidAnimation(CurrentStateName()); }

private:
    using State = AutoAnimationStateItem;

    void AnimationDone(const AutoAnimationAnimConfig& animation) override;
    void AnimationChanged(const AnimationPlayer& player, const AutoAnimationAnimConfig* ended,
        const AutoAnimationAnimConfig* started) override;
    void AnimationUpdated(const AnimationPlayer& player) override;

    template <class Test>
    const AutoAnimationAnimConfig* FindAnimation(Test test) const;
    const State* FindState(std::string_view name) const;
    State& FindOrAddState(const std::string& name);
    void Enter(const State& state);
    AnimationList FindTransition(const State& target) const;
    void EnqueueRandomAnimation();
    void WarnOnce(const std::string& text);

    std::string _actor;
    Idles _idles;
    std::vector<Config> _configs;
    std::list<State> _states; // None is ever moved, and only ClearConfigs takes any out.
    const std::string _defaultState;
    const State* _currentState = nullptr;
    bool _animationPending = false;
    AnimationPlayer _player{*this};
    std::vector<std::string> _warnings;

    std::map<int, const AutoAnimationAnimConfig*> _slaveAnimations; // by the id of their master
    engine::Handle<AutoAnimationController> _masterController;
    const AutoAnimationAnimConfig* _currentSlaveAnimation = nullptr; // while its master animation plays
};

}
