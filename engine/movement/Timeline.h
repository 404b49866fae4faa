#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <vector>

namespace engine {

class Timeline;

// Something that happens in the timeline above it.
class TimelineItem : public Component {
public:
    float FireTime = 0; // seconds

    // Puts back whatever the item has changed. The timeline calls it when it stops, for each item that it has
    // reached and the latest first.
    virtual void Stop() { }

    static const Table kTable;

protected:
    Timeline& GetTimeline() const;
};

// Happens at one moment, and only while the timeline plays forwards.
class TimelineEvent : public TimelineItem {
public:
    virtual void Trigger() = 0;

    static const Table kTable;
};

// Lasts for a while. The times of its calls count from its own start.
class TimelineAction : public TimelineItem {
public:
    float Duration = 0; // seconds

    virtual void Start() { }
    virtual void UpdateTime(float) { } // It gets the whole duration before End.
    virtual void End() { }
    // The timeline has jumped; the time may lie outside the action. Within it, this is an update.
    virtual void SetTime(float seconds);
    // The timeline runs backwards and passes the action's end, or its start.
    virtual void ReverseEnd() { }
    virtual void ReverseStart() { }

    static const Table kTable;

protected:
    float Share(float seconds) const { return Duration > 0 ? seconds / Duration : 1; }
};

// The items below it move its actor. Without an actor they do nothing.
class ActorTrackGroup : public Component {
public:
    Handle<Object> Actor;

    static const Table kTable;
};

// Plays the items on the objects below it. Those of the same moment come in the order of the prefab, after
// the actions that end then.
//
//     Intro + Timeline
//         Dawn + FadeToClear Duration=1
//         Hero + ActorTrackGroup
//             Run at="0 0 12" + MoveActor FireTime=0.5 Duration=2
class Timeline final : public Component {
public:
    Event<> Finished; // It has played forwards to its end, and has stopped.

    void Play() { _direction = 1; } // from where it stands
    void PlayBackwards() { _direction = -1; } // It pauses at its start.
    void Pause() { _direction = 0; } // An item may call this: nothing after it happens then.
    void Stop(); // It is at its start again, and the items have put everything back.
    void SetTime(float seconds); // Events on the way are left out.

    bool IsPlaying() const { return _direction != 0; }
    float Time() const { return _time; }
    float Length() const { return _moments.empty() ? 0 : _moments.back().Time; }

    static const Table kTable;

private:
    struct Moment {
        enum Kind { OfEvent, OfStart, OfEnd };

        float Time;
        Kind Is;
        Handle<TimelineItem> Item;

        TimelineAction& Action() const { return static_cast<TimelineAction&>(*Item); }
    };

    void Created() override;
    void Update(float seconds) override;

    void RunForwards(float until);
    void RunBackwards(float until);
    void MoveTo(float time);

    std::vector<Moment> _moments; // in the order in which they come
    size_t _passed = 0; // how many of them lie behind
    size_t _reached = 0; // the most that have lain behind since it stopped
    float _time = 0;
    int _direction = 0;
};

}
