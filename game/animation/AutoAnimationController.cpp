#include "animation/AutoAnimationController.h"

#include "core/Collections.h"
#include "engine/base/Log.h"

#include <fmt/format.h>

#include <algorithm>
#include <random>

namespace animation {
namespace {

const AutoAnimationStateConfig kEmptyDefault{kDefaultState};

const AutoAnimationAnimConfig* FindAnimation(const AutoAnimationStateConfig& state, const std::string& name)
{
    const auto found = std::ranges::find(state.Animations, name, &AutoAnimationAnimConfig::Name);
    return found == state.Animations.end() ? nullptr : &*found;
}

void Report(const AnimationCompleteCallback& callback, AnimationResult result)
{
    if (callback)
        callback(result);
}

// Returns a number above 0 and up to 1. Idle animations decide nothing, so their chance is the cosmetic one.
float RandomShare() { return 1 - std::uniform_real_distribution<float>()(core::CosmeticRandom()); }

}

const AutoAnimationAnimConfig* FilterAnimations(
    std::span<const AutoAnimationAnimConfig> candidates, float share)
{
    float sum = 0;
    for (const AutoAnimationAnimConfig& candidate : candidates)
        sum += candidate.Chance;
    float left = sum * share;
    if (left == 0)
        return nullptr;
    for (const AutoAnimationAnimConfig& candidate : candidates) {
        left -= candidate.Chance;
        if (left <= 0)
            return &candidate;
    }
    return nullptr;
}

AutoAnimationController::AutoAnimationController(engine::Ref<const AutoAnimationConfig> config)
    : _config(std::move(config))
    , _defaultState(&kEmptyDefault)
{
    _currentState = _defaultState = FindState(kDefaultState);
}

void AutoAnimationController::PlayAnimation(
    const std::string& animationName, AnimationCompleteCallback onComplete, Begin begin)
{
    if (begin == Begin::Immediately || _player.IsInterruptible())
        _player.CompleteCurrentAnimation();
    const auto holder = std::ranges::find_if(
        _config->States, [&](const State& state) { return FindAnimation(state, animationName); });
    if (holder == _config->States.end()) {
        WarnOnce(fmt::format("Animation '{}' is unknown at '{}'", animationName, _config->Actor));
        Report(onComplete, AnimationResult::Failed);
        return;
    }
    _player.ClearPendingAnimations();
    // The way into its state is played first, but no idle animation of that state.
    if (!FindAnimation(*_currentState, animationName)) {
        for (const AutoAnimationAnimConfig* const animation : FindTransition(*holder))
            _player.Enqueue(*animation, nullptr);
        if (!_player.PendingAnimation())
            _currentState = &*holder;
    }
    _player.Enqueue(*FindAnimation(*holder, animationName), std::move(onComplete));
}

void AutoAnimationController::SetVisualState(
    const std::string& stateName, AnimationCompleteCallback onComplete, Transition transition)
{
    if (transition == Transition::Skip || _player.IsInterruptible())
        _player.CompleteCurrentAnimation();
    if (_currentState->Name == stateName) {
        Report(onComplete, AnimationResult::Success);
        return;
    }
    const State* const target = FindState(stateName);
    if (!target) {
        WarnOnce(fmt::format("State '{}' is unknown at '{}'", stateName, _config->Actor));
        Report(onComplete, AnimationResult::Failed);
        return;
    }
    _player.ClearPendingAnimations();
    if (transition == Transition::Play) {
        const std::vector<const AutoAnimationAnimConfig*> chain = FindTransition(*target);
        for (const AutoAnimationAnimConfig* const animation : chain)
            _player.Enqueue(*animation, animation == chain.back() ? onComplete : nullptr);
        if (!chain.empty())
            return;
    }
    _currentState = target;
    if (transition == Transition::Play)
        EnqueueRandomAnimation();
    Report(onComplete, AnimationResult::Success);
}

void AutoAnimationController::Reset()
{
    _player.Reset();
    _currentState = _defaultState;
}

void AutoAnimationController::AnimationDone(const AutoAnimationAnimConfig& animation)
{
    if (const State* const target = FindState(animation.TargetState))
        _currentState = target;
    EnqueueRandomAnimation();
}

const AutoAnimationStateConfig* AutoAnimationController::FindState(std::string_view name) const
{
    const auto found = std::ranges::find(_config->States, name, &State::Name);
    if (found != _config->States.end())
        return &*found;
    return name == kDefaultState ? _defaultState : nullptr;
}

// Searches breadth first, so the chain has the fewest animations. It is empty when none leads there.
std::vector<const AutoAnimationAnimConfig*> AutoAnimationController::FindTransition(const State& target) const
{
    struct Node {
        const State* Reached;
        const AutoAnimationAnimConfig* By;
        size_t From;
    };
    std::vector<Node> nodes{{_currentState, nullptr, 0}};
    for (size_t at = 0; at < nodes.size(); ++at) {
        if (nodes[at].Reached == &target) {
            std::vector<const AutoAnimationAnimConfig*> chain;
            for (size_t back = at; back != 0; back = nodes[back].From)
                chain.insert(chain.begin(), nodes[back].By);
            return chain;
        }
        for (const AutoAnimationAnimConfig& animation : nodes[at].Reached->Animations) {
            const State* const next = FindState(animation.TargetState);
            if (next && std::ranges::find(nodes, next, &Node::Reached) == nodes.end())
                nodes.push_back({next, &animation, at});
        }
    }
    return {};
}

// In the default state an actor shows his motion instead.
void AutoAnimationController::EnqueueRandomAnimation()
{
    if (_currentState == _defaultState || _player.PendingAnimation())
        return;
    if (const auto* const animation = FilterAnimations(_currentState->Animations, RandomShare()))
        _player.Enqueue(*animation, nullptr);
}

void AutoAnimationController::WarnOnce(const std::string& text)
{
    if (std::ranges::find(_warnings, text) != _warnings.end())
        return;
    _warnings.push_back(text);
    engine::Log(engine::LogKind::Warning, text);
}

}
