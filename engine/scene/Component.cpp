/*
 * Leads a component through its life and calls its Created, Enabled and Disabled. Create runs once
 * and enters it in the schedule; after that FollowActivity compares what should run with _running
 * and calls only on a change. Destroy merely queues the component.
 */
#include "engine/scene/Component.h"

#include "engine/base/Log.h"
#include "engine/scene/Object.h"
#include "engine/scene/Schedule.h"

namespace engine {

const Table Component::kTable = Describe<Component>("Component");

Component::~Component()
{
    StopAllRoutines(); // of one that was made while its object went
    // The runtime may already be gone, and its schedule with it.
    if (_scheduled && Runtime::Find())
        Runtime::Schedule::Current().Remove(*this);
}

Transform& Component::Transform() const { return _object->Transform(); }

std::string Component::Whereabouts() const { return _object ? _object->Path() : ""; }

void Component::SetEnabled(bool enabled)
{
    _enabled = enabled;
    _object->TreeChanged();
    FollowActivity();
}

void Component::Destroy()
{
    // Keeps the component from being queued twice.
    if (_destroyed)
        return;
    _destroyed = true;
    Runtime::Schedule::Current().doomedComponents.push_back(this);
}

void Component::Create()
{
    if (_created)
        return;
    _created = true;
    Runtime::Schedule& schedule = Runtime::Schedule::Current();
    schedule.Add(*this);
    _creating = true;
    if (schedule.failuresPass)
        Created();
    else
        Guard([this] { Created(); });
    _creating = false;
}

void Component::FollowActivity()
{
    const bool active = _object->_active;
    if (!active) {
        // Copied, so that stopping a routine may change _routines during the loop.
        const auto routines = _routines;
        for (const auto& routine : routines) {
            if (!routine->IsHeld) // those wait for the object to be shown
                routine->Stop();
        }
    }
    const bool running = _created && _enabled && active;
    if (running == _running)
        return;
    // Set before the callbacks, so a nested call from one of them compares with the new state.
    _running = running;
    if (!running) {
        Guard([this] { Disabled(); });
        return;
    }
    if (!_started)
        Runtime::Schedule::Current().toStart.push_back(this);
    Guard([this] { Enabled(); });
    StartHeldRoutines();
}

}
