#include "animation/AutoAnimationController.h"

#include "core/Collections.h"
#include "engine/base/Errors.h"
#include "engine/base/Log.h"

#include <fmt/format.h>

#include <algorithm>
#include <random>

namespace animation {
namespace {

bool Holds(const AutoAnimationStateItem& state, const std::string& name)
{
    return std::ranges::count(state.Animations, name, &AutoAnimationAnimConfig::Name) > 0;
}

const AutoAnimationAnimConfig& Known(const AutoAnimationAnimConfig* animation, const std::string& name)
{
    if (!animation)
        throw engine::Error("The Animation '" + name + "' is unknown by the AutoAnimationController!");
    return *animation;
}

void Report(const AnimationCompleteCallback& callback, AnimationResult result)
{
    if (callback)
        callback(result);
}

// Idle animations decide nothing, so their chance is the cosmetic one. Without a choice nothing is drawn.
const AutoAnimationAnimConfig* PickIdle(const AnimationList& candidates)
{
    const bool hasChoice = std::ranges::count_if(candidates, [](auto* one) { return one->Chance > 0; }) > 1;
    return FilterAnimations(
        candidates, hasChoice ? 1 - std::uniform_real_distribution<float>()(core::CosmeticRandom()) : 1);
}

}

const AutoAnimationAnimConfig* FilterAnimations(
    std::span<const AutoAnimationAnimConfig* const> candidates, float share)
{
    float sum = 0;
    for (const AutoAnimationAnimConfig* const candidate : candidates)
        sum += candidate->Chance;
    float left = sum * share;
    if (left == 0)
        return nullptr;
    for (const AutoAnimationAnimConfig* const candidate : candidates) {
        left -= candidate->Chance;
        if (left <= 0)
            return candidate;
    }
    return nullptr;
}

AutoAnimationController::AutoAnimationController(const Config& config, Idles idles)
    : _actor(config->Actor)
    , _idles(idles)
    , _defaultState(config->defaultStateName)
{
    AddConfigs({config});
    _currentState = &FindOrAddState(_defaultState);
    EnqueueRandomAnimation();
}

void AutoAnimationController::AddConfigs(const std::vector<Config>& configs)
{
    std::vector<Config> added;
    auto slaves = _slaveAnimations;
    for (const Config& config : configs) {
        if (!config || std::ranges::count(_configs, config) || std::ranges::count(added, config))
            continue;
        added.push_back(config);
        for (const AutoAnimationStateConfig& state : config->States) {
            for (const AutoAnimationAnimConfig& animation : state.Animations) {
                const std::optional<int> master = animation.MasterAnimation;
                if (master && !slaves.emplace(*master, &animation).second)
                    throw engine::Error(fmt::format("'{}' and '{}' of '{}' both follow the animation {}",
                        slaves[*master]->Name, animation.Name, _actor, *master));
            }
        }
    }
    _slaveAnimations = std::move(slaves);
    for (const Config& config : added) {
        _configs.push_back(config);
        for (const AutoAnimationStateConfig& state : config->States) {
            AnimationList& animations = FindOrAddState(state.Name).Animations;
            for (const AutoAnimationAnimConfig& animation : state.Animations)
                animations.push_back(&animation);
        }
    }
}

void AutoAnimationController::ClearConfigs()
{
    const std::vector<Config> kept = std::exchange(_configs, {}); // The player still points into them.
    _slaveAnimations.clear();
    _states.remove_if([this](const State& state) { return &state != _currentState; });
    _states.front().Animations.clear();
    _player.ClearPendingAnimations();
    _player.CompleteCurrentAnimation();
}

const AutoAnimationConfig& AutoAnimationController::SourceOf(const AutoAnimationAnimConfig& animation) const
{
    for (const Config& config : _configs) {
        for (const AutoAnimationStateConfig& state : config->States) {
            if (std::ranges::any_of(state.Animations, [&](const auto& own) { return &own == &animation; }))
                return *config;
        }
    }
    throw engine::Error("The Animation '" + animation.Name + "' is not defined by any AutoAnimationState!");
}

AutoAnimationDebugInfo AutoAnimationController::DebugInfo() const
{
    return {CurrentStateName(), _player.CurrentAnimation(), _player.PendingAnimation(),
        {_states.begin(), _states.end()}};
}

void AutoAnimationController::PlayAnimation(
    const std::string& animationName, AnimationCompleteCallback onComplete, Begin begin)
{
    if (begin == Begin::Immediately || _player.IsInterruptible())
        _player.CompleteCurrentAnimation();
    const AutoAnimationAnimConfig* const wanted = TryGetAnimationConfig(animationName);
    if (!wanted) {
        WarnOnce(fmt::format("Animation '{}' is unknown at '{}'", animationName, _actor));
        Report(onComplete, AnimationResult::Failed);
        return;
    }
    _player.ClearPendingAnimations();
    _animationPending = false;
    // The way into its state is played first, but no idle animation of that state.
    if (!Holds(*_currentState, animationName)) {
        const State& holder =
            *std::ranges::find_if(_states, [&](const State& state) { return Holds(state, animationName); });
        for (const AutoAnimationAnimConfig* const animation : FindTransition(holder))
            _player.Enqueue(*animation, nullptr);
        if (!_player.PendingAnimation())
            Enter(holder);
    }
    _player.Enqueue(*wanted, std::move(onComplete));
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
        WarnOnce(fmt::format("State '{}' is unknown at '{}'", stateName, _actor));
        Report(onComplete, AnimationResult::Failed);
        return;
    }
    _player.ClearPendingAnimations();
    _animationPending = false;
    if (transition == Transition::Play) {
        const AnimationList chain = FindTransition(*target);
        for (const AutoAnimationAnimConfig* const animation : chain)
            _player.Enqueue(*animation, animation == chain.back() ? onComplete : nullptr);
        if (!chain.empty())
            return;
    }
    Enter(*target);
    if (transition == Transition::Play)
        EnqueueRandomAnimation();
    Report(onComplete, AnimationResult::Success);
}

void AutoAnimationController::Reset()
{
    _player.Reset();
    _animationPending = false;
    Enter(FindOrAddState(_defaultState));
}

bool AutoAnimationController::StartListenForMasterAnimations(AutoAnimationController& masterController)
{
    for (const AutoAnimationController* above = &masterController; above;
         above = above->_masterController.Get()) {
        if (above == this) {
            WarnOnce(fmt::format("'{}' cannot follow itself or one of its followers", _actor));
            return false;
        }
    }
    StopListenForMasterAnimations();
    _masterController = &masterController;
    masterController._player.Watchers.Add(this);
    _player.Watchers.Add(this);
    EnqueueRandomAnimation();
    return true;
}

void AutoAnimationController::StopListenForMasterAnimations()
{
    if (const auto master = std::exchange(_masterController, nullptr))
        master->_player.Watchers.Remove(this);
    _player.Watchers.Remove(this);
    _currentSlaveAnimation = nullptr;
    _player.ClearPendingAnimations();
    _player.CompleteCurrentAnimation();
}

void AutoAnimationController::AnimationChanged(
    const AnimationPlayer& player, const AutoAnimationAnimConfig*, const AutoAnimationAnimConfig* started)
{
    if (&player == &_player)
        return;
    _currentSlaveAnimation = nullptr;
    const auto slave = started ? _slaveAnimations.find(started->Id) : _slaveAnimations.end();
    if (slave == _slaveAnimations.end())
        return;
    const AutoAnimationAnimConfig* const animation = slave->second;
    _player.ClearPendingAnimations();
    PlayAnimation(
        animation->Name, [this](AnimationResult) { _currentSlaveAnimation = nullptr; }, Begin::Immediately);
    _currentSlaveAnimation = animation;
}

void AutoAnimationController::AnimationUpdated(const AnimationPlayer& player)
{
    if (&player == &_player && _masterController && _player.CurrentAnimation() == _currentSlaveAnimation)
        _player.SyncronizeNormalizedTime(_masterController->_player.CurrentFrame());
}

template <class Test>
const AutoAnimationAnimConfig* AutoAnimationController::FindAnimation(Test test) const
{
    for (const State& state : _states) {
        if (const auto found = std::ranges::find_if(state.Animations, test); found != state.Animations.end())
            return *found;
    }
    return nullptr;
}

bool AutoAnimationController::HasAnimation(int id) const
{
    return FindAnimation([id](auto* animation) { return animation->Id == id; });
}

const AutoAnimationAnimConfig* AutoAnimationController::TryGetAnimationConfig(std::string_view name) const
{
    return FindAnimation([name](auto* animation) { return animation->Name == name; });
}

const AutoAnimationAnimConfig& AutoAnimationController::GetAnimationConfig(const std::string& name) const
{
    return Known(TryGetAnimationConfig(name), name);
}

const AutoAnimationAnimConfig& AutoAnimationController::GetAnimationConfigById(int id) const
{
    return Known(FindAnimation([id](auto* animation) { return animation->Id == id; }), std::to_string(id));
}

std::optional<AutoAnimationController::Origin> AutoAnimationController::GetAnimationOrigin(
    const std::string& name) const
{
    const AutoAnimationAnimConfig& animation = GetAnimationConfig(name);
    if (!animation.HasReference())
        return std::nullopt;
    return Origin{animation.Reference->GetReferencePosition(0), animation.Reference->GetReferenceRotation(0)};
}

std::vector<std::string> AutoAnimationController::GetAnimationVariants(std::string_view prefix) const
{
    std::vector<std::string> names;
    for (const State& state : _states) {
        for (const AutoAnimationAnimConfig* const animation : state.Animations) {
            if (animation->Name.starts_with(prefix))
                names.push_back(animation->Name);
        }
    }
    return names;
}

const AutoAnimationAnimConfig* AutoAnimationController::GetValidAnimation(std::string_view stateName) const
{
    const State* const state = FindState(stateName);
    return state ? PickIdle(state->Animations) : nullptr;
}

void AutoAnimationController::AnimationDone(const AutoAnimationAnimConfig& animation)
{
    if (!animation.TargetState.empty())
        Enter(FindOrAddState(animation.TargetState));
    EnqueueRandomAnimation();
}

const AutoAnimationStateItem* AutoAnimationController::FindState(std::string_view name) const
{
    const auto found = std::ranges::find(_states, name, &State::Name);
    return found == _states.end() ? nullptr : &*found;
}

AutoAnimationStateItem& AutoAnimationController::FindOrAddState(const std::string& name)
{
    const auto found = std::ranges::find(_states, name, &State::Name);
    return found != _states.end() ? *found : _states.emplace_back(State{name});
}

void AutoAnimationController::Enter(const State& state)
{
    if (std::exchange(_currentState, &state) != &state)
        VisualStateChanged(*this, state.Name);
}

// Searches breadth first, so the chain has the fewest animations. It is empty when none leads there.
AnimationList AutoAnimationController::FindTransition(const State& target) const
{
    struct Node {
        const State* Reached;
        const AutoAnimationAnimConfig* By;
        size_t From;
    };
    std::vector<Node> nodes{{_currentState, nullptr, 0}};
    for (size_t at = 0; at < nodes.size(); ++at) {
        if (nodes[at].Reached == &target) {
            AnimationList chain;
            for (size_t back = at; back != 0; back = nodes[back].From)
                chain.insert(chain.begin(), nodes[back].By);
            return chain;
        }
        for (const AutoAnimationAnimConfig* const animation : nodes[at].Reached->Animations) {
            const State* const next = FindState(animation->TargetState);
            if (next && std::ranges::find(nodes, next, &Node::Reached) == nodes.end())
                nodes.push_back({next, animation, at});
        }
    }
    return {};
}

void AutoAnimationController::EnqueueRandomAnimation()
{
    if ((_currentState->Name == _defaultState && _idles == Idles::OutsideDefaultState)
        || !_player.InputRequired())
        return;
    AnimationList abortable;
    if (_animationPending)
        std::ranges::copy_if(
            _currentState->Animations, std::back_inserter(abortable), &AutoAnimationAnimConfig::Abortable);
    if (const auto* const animation = PickIdle(_animationPending ? abortable : _currentState->Animations))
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
