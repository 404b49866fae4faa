/*
 * Runs a state machine over the pose of an object. Unless paused, Move calls Advance, which enters
 * a state if none has been entered, weighs the clips, moves the one playhead, looks for a
 * transition, shows the pose and calls the events that came due. Play and TakeTransition both go
 * through Enter, which sets the playhead and finds the clips anew. The playhead counts in lengths,
 * not seconds, so mixed clips of different lengths keep in step.
 */
#include "engine/movement/Animator.h"

#include "engine/base/Log.h"

#include <algorithm>

namespace engine {

const Table Animator::kTable = Describe<Animator, Component>("Animator",
    {
        {"Machine", &Animator::_machine},
    },
    {
        {"SetTrigger", &Animator::SetTrigger},
    });

void Animator::SetMachine(Asset<StateMachine> machine)
{
    _machine = std::move(machine);
    Reset();
}

float Animator::GetFloat(std::string_view name) const
{
    const auto parameter = Machine() ? Machine()->FindParameter(name) : std::nullopt;
    return parameter ? ValueOf(*parameter) : 0;
}

void Animator::SetFloat(std::string_view name, float value)
{
    const auto parameter = Machine() ? Machine()->FindParameter(name) : std::nullopt;
    if (!parameter) {
        Log(LogKind::Warning, GetObject().Path() + ": its animator has no '" + std::string(name) + "'");
        return;
    }
    // The first write copies the first values of all parameters, so that an index from
    // FindParameter fits. Until then ValueOf reads them from the machine.
    if (_parameters.empty()) {
        for (const StateMachine::Parameter& first : Machine()->Parameters)
            _parameters.push_back(first.Value);
    }
    _parameters[*parameter] = value;
}

float Animator::ValueOf(size_t parameter) const
{
    return _parameters.empty() ? Machine()->Parameters[parameter].Value : _parameters[parameter];
}

const std::string& Animator::CurrentState() const
{
    static const std::string kNone;
    return Machine() ? Machine()->States[_state].Name : kNone;
}

const Ref<Clip>& Animator::CurrentClip() const
{
    static const Ref<Clip> kNothing = Clip::Parse("");
    return _clips.empty() ? kNothing : std::ranges::max_element(_clips, {}, &Part::Weight)->Clip;
}

void Animator::Play(std::string_view name, float place)
{
    const auto state = Machine() ? Machine()->FindState(name) : std::nullopt;
    if (!state)
        throw ArgumentError(GetObject().Path() + ": its animator has no state '" + std::string(name) + "'");
    Enter(*state, place, 0);
}

void Animator::ReplaceClip(const std::string& name, const Ref<Clip>& clip)
{
    _replacements[name] = clip;
    // Before a state is entered there is nothing to swap: Enter looks at the replacements itself.
    // They outlive Reset.
    if (_hasEntered)
        FindClips();
}

void Animator::Enabled()
{
    _movement = &Movement::Current();
    _movement->Join(*this);
}

void Animator::Disabled()
{
    if (_movement)
        _movement->Leave(*this);
    Reset();
}

void Animator::Reset()
{
    _parameters.clear();
    _state = 0;
    _head.Set(0);
    _hasEntered = false;
    _clips.clear();
    // Tells Advance, in the middle of calling events, that the states have started over.
    ++_runs;
}

void Animator::Move(float seconds)
{
    if (!IsPaused)
        Advance(_hasEntered ? seconds : 0); // the first state is seen from its start
}

void Animator::Advance(float seconds)
{
    if (!Machine() || !IsActiveAndEnabled())
        return;
    if (!_hasEntered)
        Enter(_state, 0, 0);

    Weigh();
    float length = 0;
    // Mixed clips share one length: 1 s at weight 0.75 and 0.5 s at 0.25 give 0.875 s, so a step
    // of 0.0875 s moves the playhead by 0.1.
    for (const Part& part : _clips)
        length += part.Clip->Length * part.Weight;
    _head.Advance(seconds / (_clips.empty() ? CurrentClip()->Length : length));
    // Taken before a transition can move the playhead and change the clips, but called only after
    // the pose is shown.
    std::vector<Clip::Event> due;
    if (seconds > 0)
        due = _head.TakeDue(*CurrentClip());

    // Transitions from any state go first, and at most one is taken in a step. The new state gets
    // none of this step's time.
    if (TakeTransition(Machine()->FromAny) || TakeTransition(Machine()->States[_state].Transitions))
        seconds = 0;
    Show(seconds);

    const uint32_t run = _runs;
    for (const Clip::Event& event : due) {
        if (run == _runs) // the one before may have hidden it
            CallEvent(GetObject(), event);
    }
}

void Animator::Enter(size_t state, double place, float fadeSeconds)
{
    _state = state;
    _head.Set(place);
    _hasEntered = true;
    FindClips();
    _fade = 0;
    _fadeLength = fadeSeconds;
    if (fadeSeconds > 0)
        _pose.Hold();
}

void Animator::FindClips()
{
    _clips.clear();
    for (const StateMachine::Part& part : Machine()->States[_state].Parts) {
        const auto replaced = _replacements.find(part.Clip.Name);
        const Ref<Clip>& clip = replaced == _replacements.end() ? part.Clip.Get() : replaced->second;
        if (!clip)
            continue; // an empty placeholder
        _clips.push_back({clip});
        _pose.Prepare(GetObject(), clip);
    }
    Weigh();
    _isAtRest = false;
}

void Animator::Weigh()
{
    const StateMachine::State& state = Machine()->States[_state];
    // Clips and parts are matched by index below, which no longer works once FindClips has skipped
    // a placeholder.
    if (!state.MixedBy || _clips.size() < state.Parts.size())
        return;
    const float value = std::clamp(ValueOf(*state.MixedBy), state.Parts.front().At, state.Parts.back().At);
    for (Part& part : _clips)
        part.Weight = 0;
    // Finds the neighbours of the value: with parts at 0, 2 and 6 and a value of 3, next becomes
    // 2, and the weights are 0.25 for the last part and 0.75 for the middle one.
    size_t next = 1;
    while (next + 1 < state.Parts.size() && state.Parts[next].At < value)
        ++next;
    const float from = state.Parts[next - 1].At, to = state.Parts[next].At;
    _clips[next].Weight = to > from ? (value - from) / (to - from) : 1;
    _clips[next - 1].Weight = 1 - _clips[next].Weight;
}

bool Animator::TakeTransition(const std::vector<StateMachine::Transition>& transitions)
{
    const auto holds = [this](const StateMachine::Condition& condition) {
        const float value = ValueOf(condition.Parameter);
        switch (condition.Test) {
        case StateMachine::Test::On:
            return value > 0;
        case StateMachine::Test::Off:
            return value <= 0;
        case StateMachine::Test::Above:
            return value > condition.Than;
        case StateMachine::Test::Below:
            return value < condition.Than;
        }
        return false;
    };
    for (const StateMachine::Transition& transition : transitions) {
        if ((transition.AtEnd && _head.Place() < 1) || !std::ranges::all_of(transition.Conditions, holds))
            continue;
        // A trigger is used up only here, once all conditions hold; if another one fails, it stays
        // on for a later step.
        bool isTriggered = false;
        for (const StateMachine::Condition& condition : transition.Conditions) {
            const StateMachine::Parameter& parameter = Machine()->Parameters[condition.Parameter];
            if (parameter.Kind == StateMachine::Kind::Trigger && condition.Test == StateMachine::Test::On) {
                SetFloat(parameter.Name, 0);
                isTriggered = true;
            }
        }
        // Only a trigger starts the same state again: other conditions may hold for long.
        if (transition.To == _state && !isTriggered && !transition.AtEnd)
            continue;
        Enter(transition.To, transition.Place, transition.Seconds);
        return true;
    }
    return false;
}

void Animator::Show(float seconds)
{
    if (_isAtRest)
        return;
    for (const Part& part : _clips) {
        if (part.Weight > 0)
            _pose.Add(*part.Clip, _head.SecondsIn(*part.Clip), part.Weight);
    }
    _fade += seconds;
    // 0.1 s into a fade of 0.4 s gives 0.25. With a fade length of 0 the pose is shown in full at
    // once.
    const bool isFading = _fade < _fadeLength;
    _pose.Show(isFading ? _fade / _fadeLength : 1);
    // A mixed state never rests, since a parameter may shift its weights. FindClips ends the rest,
    // so a new state or a replaced clip is shown.
    _isAtRest = !isFading && _clips.size() < 2 && (_clips.empty() || _head.IsAtEndOf(*_clips.front().Clip));
}

}
