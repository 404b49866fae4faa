/*
 * Runs coroutines as stacks of frames, one stack for each started routine, with the innermost
 * frame last. StartRoutine enters a routine in the component's list and in the schedule and,
 * unless it is held, steps it to its first wait. A wait stores itself and its start in the
 * RoutineState, and IsDue compares these with the schedule's counters and clocks. Awaiting another
 * routine pushes its frame, which Step finishes before the outer one goes on.
 */
#include "engine/scene/Routine.h"

#include "engine/base/Log.h"
#include "engine/scene/Schedule.h"

#include <algorithm>

namespace engine {

RoutineState::RoutineState(Routine routine, std::string name)
    : Name(std::move(name))
{
    // Taken out of the Routine, whose destructor would otherwise destroy the frame too.
    Call(std::exchange(routine._frame, nullptr));
}

RoutineState::~RoutineState()
{
    while (!_frames.empty())
        Pop();
}

void RoutineState::Call(Routine::Frame nested)
{
    nested.promise().State = this;
    _frames.push_back(nested);
}

void RoutineState::Pop()
{
    const Routine::Frame frame = _frames.back();
    // Removed before it is destroyed, so that a destructor in it that calls Stop does not meet it
    // again.
    _frames.pop_back();
    frame.destroy();
}

void RoutineState::Step()
{
    if (_running || _frames.empty())
        return;
    _running = true;
    for (;;) {
        const size_t depth = _frames.size();
        const Routine::Frame frame = _frames.back();
        frame.resume();
        // A coroutine may be destroyed only while suspended, so a Stop from within is carried out
        // here.
        if (_stopped) {
            while (!_frames.empty())
                Pop();
            break;
        }
        if (_frames.size() > depth)
            continue; // it awaits another routine: that runs first
        if (!frame.done())
            break;
        // Copied first, because the promise goes with the frame. An outer routine rethrows it on
        // resuming.
        const std::exception_ptr failure = frame.promise().Failure;
        Pop();
        if (_frames.empty()) {
            if (failure)
                Guard([&] { std::rethrow_exception(failure); });
            break;
        }
        _frames.back().promise().NestedFailure = failure;
    }
    _running = false;
}

void RoutineState::Stop()
{
    _stopped = true;
    if (_running)
        return;
    while (!_frames.empty())
        Pop();
}

void RoutineState::RunToEnd()
{
    // From within the routine Step returns at once, and without the test of _running this would
    // never end.
    while (!_running && !IsFinished())
        Step();
}

bool RoutineState::IsDue(Wait::Kind phase, const Runtime::Schedule& schedule) const
{
    constexpr double kAccuracy = 1e-6;
    if (IsHeld)
        return false;
    switch (_wait.What) {
    case Wait::ForFixedStep:
        return phase == Wait::ForFixedStep && schedule.fixedSteps > _since;
    case Wait::ForEndOfFrame:
        return phase == Wait::ForEndOfFrame && schedule.frameEnds > _since;
    case Wait::ForFrame:
    case Wait::ForSeconds:
    case Wait::ForRealSeconds:
    case Wait::ForCondition:
        break;
    }
    // Even Seconds(0) waits for a later frame.
    if (phase != Wait::ForFrame || schedule.time.Frame <= _since)
        return false;
    // Seconds(0.5) awaited at 10.0 is due at 10.5, and the tolerance lets 10.4999995 pass.
    if (_wait.What == Wait::ForSeconds)
        return schedule.time.SinceStart + kAccuracy >= _due;
    if (_wait.What == Wait::ForRealSeconds)
        return schedule.time.RealSinceStart + kAccuracy >= _due;
    return _wait.What != Wait::ForCondition || _wait.Condition(&_wait.Captures);
}

void Wait::await_suspend(Routine::Frame frame) const
{
    RoutineState& state = *frame.promise().State;
    const Runtime::Schedule& schedule = Runtime::Schedule::Current();
    state._wait = *this;
    state._since = What == ForFixedStep ? schedule.fixedSteps
        : What == ForEndOfFrame         ? schedule.frameEnds
                                        : schedule.time.Frame;
    state._due = Amount + (What == ForRealSeconds ? schedule.time.RealSinceStart : schedule.time.SinceStart);
}

void Routine::promise_type::Nested::await_suspend(Frame) const { Parent->State->Call(Child); }

bool RoutineHandle::IsRunning() const
{
    const auto state = _state.lock();
    return state && !state->IsFinished();
}

void RoutineHandle::Stop()
{
    if (const auto state = _state.lock())
        state->Stop();
}

void RoutineHandle::RunToEnd()
{
    if (const auto state = _state.lock())
        state->RunToEnd();
}

RoutineHandle Component::StartRoutine(Routine routine, std::string name)
{
    const auto state = std::make_shared<RoutineState>(std::move(routine), std::move(name));
    if (!_object->IsActive() && !_creating) {
        Log(LogKind::Error,
            "routine " + state->Name + " was started on " + _object->Path() + ", which is not active");
        return {};
    }
    std::erase_if(_routines, [](const auto& old) { return old->IsFinished(); });
    _routines.push_back(state);
    // Listed before its first step, so that the body can already stop itself by name.
    Runtime::Schedule::Current().routines.push_back(state);
    state->IsHeld = !_object->IsActive();
    if (!state->IsHeld)
        state->Step();
    return RoutineHandle(state);
}

void Component::StopRoutines(std::string_view name)
{
    // A copy, as destroying frames can run code that changes _routines.
    const auto routines = _routines;
    for (const auto& routine : routines) {
        if (routine->Name == name)
            routine->Stop();
    }
}

void Component::StopAllRoutines()
{
    const auto routines = std::exchange(_routines, {});
    for (const auto& routine : routines)
        routine->Stop();
}

void Component::StartHeldRoutines()
{
    const auto routines = _routines;
    for (const auto& routine : routines) {
        // Cleared before the step, so that a nested call does not start the routine again.
        if (std::exchange(routine->IsHeld, false))
            routine->Step();
    }
}

}
