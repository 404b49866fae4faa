#pragma once

#include "engine/scene/Routine.h"
#include "engine/scene/Runtime.h"

#include <memory>
#include <string>
#include <vector>

// The inside of Runtime, shared by the files of this folder only.
namespace engine {

// One started routine: the coroutine and those it awaits, innermost last.
class RoutineState {
public:
    RoutineState(Routine routine, std::string name);
    ~RoutineState();

    // Runs until it waits or ends. A failure ends it and is logged.
    void Step();
    void Stop();
    void RunToEnd();
    void Call(Routine::Frame nested);

    bool IsFinished() const { return _frames.empty(); }
    bool IsDue(Wait::Kind phase, const Runtime::Schedule& schedule) const;

    const std::string Name;
    bool IsHeld = false; // started on an object that is not shown yet

private:
    friend struct Wait;
    void Pop();

    std::vector<Routine::Frame> _frames;
    Wait _wait;
    double _due = 0;
    int64_t _since = 0;
    bool _running = false;
    bool _stopped = false;
};

struct Runtime::Schedule {
    // The components that have one of the frame's callbacks, in the order of their creation.
    struct List {
        Component::Callback callback;
        void (Component::*call)(float);
        std::vector<Component*> components;
    };
    std::array<List, 3> lists{
        List{Component::kFixedUpdate, &Component::FixedUpdate, {}},
        List{Component::kUpdate, &Component::Update, {}},
        List{Component::kLateUpdate, &Component::LateUpdate, {}},
    };
    std::vector<Handle<Component>> toStart;
    std::vector<std::shared_ptr<RoutineState>> routines;
    std::vector<Handle<Object>> doomedObjects;
    std::vector<Handle<Component>> doomedComponents;

    FrameTime time;
    int64_t fixedSteps = 0;
    int64_t frameEnds = 0;
    double unspent = 0; // time that no fixed step has used yet
    Object* leaving = nullptr; // holds what left its parent to be destroyed
    bool failuresPass = false; // while the first component of a program is created

    static Schedule& Current() { return *Runtime::Current()._schedule; }

    void Add(Component& component);
    void Remove(Component& component);
    void StartPending();
    void Call(List& list, float seconds);
    void ResumeRoutines(Wait::Kind phase);
    void DestroyDoomed();
};

}
