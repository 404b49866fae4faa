/*
 * Runs the program frame by frame: Step reads the clock, turns the scaled time into fixed steps
 * and one update of varying length, and calls phase subscribers, components and routines in a set
 * order. Schedule holds plain pointers to components in one list per callback, and handles for
 * what waits to start or to go. What is doomed during a frame is gathered and freed together in
 * DestroyDoomed at its end, which must clear the lists before the memory goes. Failures in
 * component callbacks are logged one by one, so the rest of the frame still runs.
 */
#include "engine/scene/Runtime.h"

#include "engine/base/Log.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Schedule.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

Runtime* current = nullptr;

constexpr int kMostFixedSteps = 10; // a frame; what is beyond is dropped in whole steps
constexpr double kLongestFrame = 0.333; // a game that was stopped goes on where it was

// Like Guard, but free while nothing is thrown: for the loops over thousands of components.
template <class F>
void Attempt(F&& step)
{
    try {
        step();
    } catch (...) {
        LogCurrentException();
    }
}

}

// A component enters every list whose bit it has, so one with both Update and LateUpdate stands in
// two. Nothing here looks for duplicates: adding it twice would call it twice a frame.
void Runtime::Schedule::Add(Component& component)
{
    for (List& list : lists) {
        if (component.GetTable().Traits.Callbacks & list.callback) {
            list.components.push_back(&component);
            component._scheduled = true;
        }
    }
}

// Components mostly go many at a time, in DestroyDoomed; this is for the odd one that was made while its
// object went.
void Runtime::Schedule::Remove(Component& component)
{
    for (List& list : lists)
        std::erase(list.components, &component);
}

void Runtime::Schedule::StartPending()
{
    while (!toStart.empty()) {
        // The batch is moved out first because Started may queue more components, which would
        // disturb a loop over toStart itself. The outer loop then takes those in the same call.
        const auto pending = std::exchange(toStart, {});
        for (const Handle<Component>& component : pending) {
            // One that is not running leaves the queue without being marked as started, so it has
            // to be queued again to start later.
            if (!component || component->_started || !component->_running)
                continue;
            // Set before the call, so that a Started that throws is not tried again; the component
            // still gets its updates.
            component->_started = true;
            if (component->GetTable().Traits.Callbacks & Component::kStarted)
                Attempt([&] { component->Started(); });
        }
    }
}

void Runtime::Schedule::Call(List& list, float seconds)
{
    const size_t count = list.components.size(); // those that come during the pass wait for the next
    // Goes by index because a callback may add to the list and move its storage. Whether a
    // component runs is asked at its turn, so one that was disabled earlier in the pass is
    // skipped.
    for (size_t i = 0; i < count; ++i) {
        Component* component = list.components[i];
        if (component->_running && component->_started)
            Attempt([&] { (component->*list.call)(seconds); });
    }
}

void Runtime::Schedule::ResumeRoutines(Wait::Kind phase)
{
    const size_t count = routines.size();
    bool finished = false;
    for (size_t i = 0; i < count; ++i) {
        // The copied pointer keeps the routine alive while it steps, even if the step starts
        // others and the vector grows.
        const std::shared_ptr<RoutineState> routine = routines[i];
        if (!routine->IsFinished() && routine->IsDue(phase, *this))
            routine->Step();
        finished |= routine->IsFinished();
    }
    if (finished)
        std::erase_if(routines, [](const auto& routine) { return routine->IsFinished(); });
}

void Runtime::Schedule::DestroyDoomed()
{
    // Destroyed callbacks may doom more objects or components; these make another round until
    // nothing is left.
    while (!doomedObjects.empty() || !doomedComponents.empty()) {
        const auto objects = std::exchange(doomedObjects, {});
        const auto components = std::exchange(doomedComponents, {});

        std::vector<Object*> goingObjects;
        std::vector<Component*> going;
        for (const Handle<Component>& component : components) {
            if (component)
                going.push_back(component.Get());
        }
        for (const Handle<Object>& object : objects) {
            if (!object)
                continue; // went with its parent
            object->_activeSelf = false;
            object->ParentActivityChanged();
            object->WalkAll([&](Object& below) {
                below._destroyed = true;
                goingObjects.push_back(&below);
                for (const auto& component : below._components)
                    going.push_back(component.get());
            });
        }
        std::ranges::sort(going); // a component may go both by itself and with its object
        going.erase(std::ranges::unique(going).begin(), going.end());
        // Addresses were good for finding duplicates, but the callbacks should not depend on them,
        // so they run in the order of instance ids.
        std::ranges::sort(going, {}, &Component::GetInstanceId);
        for (Component* component : going) {
            component->SetEnabled(false);
            if (component->_created)
                Attempt([&] { component->Destroyed(); });
        }

        // A loop of its own, so that no life in the batch ends before every Destroyed has run.
        for (Component* component : going) {
            component->StopAllRoutines(); // only now: Destroyed may have started some
            component->EndLife();
            component->_scheduled = false;
        }
        // An object doomed together with one above it was gathered twice. The order by address is
        // also what the binary searches below need.
        std::ranges::sort(goingObjects);
        goingObjects.erase(std::ranges::unique(goingObjects).begin(), goingObjects.end());
        for (Object* object : goingObjects)
            object->EndLife();

        // Back to the order by address, for isGoing.
        std::ranges::sort(going);
        const auto isGoing = [&](const Component* one) { return std::ranges::binary_search(going, one); };
        for (List& list : lists)
            std::erase_if(list.components, isGoing);
        // Owns the top object of each doomed tree; one whose parent goes too is freed through that
        // parent. It must last until the end of the round, since the loop below still reads the
        // _object of every component.
        std::vector<std::unique_ptr<Object>> roots;
        for (Object* object : goingObjects) {
            if (!std::ranges::binary_search(goingObjects, object->_parent))
                roots.push_back(object->TakeFromParent());
        }
        for (Component* component : going) {
            if (!std::ranges::binary_search(goingObjects, component->_object))
                std::erase_if(
                    component->_object->_components, [&](const auto& one) { return one.get() == component; });
        }
    }
}

Runtime::Runtime(Clock& clock)
    : _clock(clock)
    , _lastFrame(clock.Seconds())
    , _schedule(std::make_unique<Schedule>())
    , _root(std::make_unique<Object>("Root"))
{
    if (current)
        throw Error("a program is running already");
    current = this;
    // The root has no parent to take its state from, so it is made active and created by hand.
    _root->_active = true;
    _root->_created = true;
    _schedule->leaving = &_root->AddChild("Leaving");
}

Runtime::~Runtime()
{
    for (const auto& scene : _root->_children)
        scene->Destroy();
    // No frame follows that would collect what was doomed. The program stays current until this is
    // done, as Destroyed callbacks may ask for it.
    _schedule->DestroyDoomed();
    current = nullptr;
}

Runtime& Runtime::Current()
{
    if (!current)
        ThrowNull(typeid(Runtime).name());
    return *current;
}

Runtime* Runtime::Find() { return current; }

const FrameTime& Runtime::Time() const { return _schedule->time; }

void Runtime::SetTimeScale(float scale) { _schedule->time.Scale = scale; }

Subscription Runtime::OnPhase(Phase phase, std::function<void()> work)
{
    return _phases[static_cast<size_t>(phase)].Subscribe([work = std::move(work)] { Guard(work); });
}

void Runtime::Step()
{
    const auto run = [this](Phase phase) { _phases[static_cast<size_t>(phase)](); };
    Schedule& schedule = *_schedule;
    FrameTime& time = schedule.time;

    const double now = _clock.Seconds();
    // A clock that went back gives 0 instead of a negative frame. The limit holds for RealDelta
    // and RealSinceStart too.
    const double real = std::clamp(now - _lastFrame, 0.0, kLongestFrame);
    _lastFrame = now;
    time.Frame += 1;
    time.RealDelta = static_cast<float>(real);
    time.Delta = static_cast<float>(real * time.Scale);
    time.RealSinceStart += real;
    time.SinceStart += real * time.Scale;

    run(Phase::Input);
    schedule.StartPending();

    constexpr double kAccuracy = 1e-6;
    schedule.unspent += real * time.Scale;
    // With 0.25 s unspent and steps of 0.02 s this gives 12 steps, 0.01 s left over and a
    // StepShare of 0.5; then 10 steps run and 2 are dropped. kAccuracy lets 1.9999995 steps count
    // as 2, and the max below catches the tiny negative rest that this can leave.
    int steps = static_cast<int>(std::floor(schedule.unspent / time.FixedDelta + kAccuracy));
    schedule.unspent = std::max(0.0, schedule.unspent - steps * static_cast<double>(time.FixedDelta));
    time.StepShare = std::min(1.0f, static_cast<float>(schedule.unspent) / time.FixedDelta);
    for (steps = std::min(steps, kMostFixedSteps); steps > 0; --steps) {
        schedule.fixedSteps += 1;
        schedule.Call(schedule.lists[0], time.FixedDelta);
        schedule.ResumeRoutines(Wait::ForFixedStep);
    }

    // What the fixed steps created starts here, in time for this frame's update.
    schedule.StartPending();
    schedule.Call(schedule.lists[1], time.Delta);
    schedule.ResumeRoutines(Wait::ForFrame);
    run(Phase::Movement);
    schedule.Call(schedule.lists[2], time.Delta);
    run(Phase::Layout);
    run(Phase::Draw);
    schedule.frameEnds += 1;
    schedule.ResumeRoutines(Wait::ForEndOfFrame);
    schedule.DestroyDoomed();
}

int Runtime::Run(int64_t frames)
{
    // A negative count is not lowered and so does not reach 0: the loop then ends by Quit alone.
    while (!_quitting && frames != 0) {
        const double start = _clock.Seconds();
        Step();
        if (frames > 0)
            --frames;
        if (_framesPerSecond > 0) {
            // At 60 frames a second, a frame that took 0.010 s leaves about 0.0067 s to sleep.
            const double rest = 1.0 / _framesPerSecond - (_clock.Seconds() - start);
            if (rest > 0)
                _clock.Sleep(rest);
        }
    }
    return _status;
}

void Runtime::Quit(int status)
{
    _quitting = true;
    _status = status;
}

Object& Runtime::LoadScene(const Prefab& scene, std::string_view createdFirst)
{
    // The copy is made asleep, so that its activity is followed only at the end, once the
    // components have been created.
    Object& root = Instantiate(scene, *_root, Start::Asleep);
    root.MarkActive(true);
    if (!createdFirst.empty()) {
        Object* first = nullptr;
        root.WalkAll([&](Object& object) {
            if (!first && object.Name == createdFirst)
                first = &object;
        });
        if (!first)
            throw Error("the scene has no object " + std::string(createdFirst));
        // Lets a failure through to the caller while the first object is created. It must be
        // cleared on both ways out, or later failures would pass as well.
        _schedule->failuresPass = true;
        try {
            first->CreateComponents();
        } catch (...) {
            _schedule->failuresPass = false;
            throw;
        }
        _schedule->failuresPass = false;
    }
    root.CreateComponents();
    root.FollowActivity();
    return root;
}

// As a child of the root it stands beside the scenes, so destroying its old scene no longer
// reaches it.
void Runtime::Persist(Object& object) { object.SetParent(*_root, Keep::WorldPose); }

// Looks at an object before its children, beginning with the root itself. An inactive child is
// passed over with all that is below it.
Object* Runtime::FindObject(std::string_view name) const
{
    const auto find = [&](const Object& object, const auto& self) -> Object* {
        if (object.Name == name)
            return const_cast<Object*>(&object);
        for (const auto& child : object.Children()) {
            if (!child->IsActive())
                continue;
            if (Object* found = self(*child, self))
                return found;
        }
        return nullptr;
    };
    return find(*_root, find);
}

}
