#pragma once

#include "engine/movement/Clip.h"

#include <vector>

namespace engine {

// Where a clip stands, counted in its lengths: 0 at its start, 1 at its end or after its first round.
class Playhead {
public:
    // Jumps to that place. Events before it are skipped, and an event exactly there is still due.
    void Set(double place);
    void Advance(double lengths);

    double Place() const { return _place; }
    float SecondsIn(const Clip& clip) const;
    bool IsAtEndOf(const Clip& clip) const { return !clip.Loops && _place >= 1; }

    // The events that were passed since the last time, in order.
    std::vector<Clip::Event> TakeDue(const Clip& clip);

private:
    double _place = 0;
    double _called = 0; // everything up to here
};

// Runs the event's operation on the components of the object; one that nobody has is an error in the log.
void CallEvent(Object& object, const Clip::Event& event);

}
