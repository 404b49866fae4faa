#pragma once

#include "engine/base/Asset.h"
#include "engine/movement/Movement.h"
#include "engine/movement/Playhead.h"
#include "engine/movement/Pose.h"

namespace engine {

// Plays one clip on its object whenever it is told to. Being hidden ends it silently.
class ClipPlayer : public Component, public Moving {
public:
    Asset<engine::Clip> Clip;
    bool PlaysWhenShown = false;

    void Play(); // from the start, unless it is playing
    void Stop(); // everything stays where it is
    bool IsPlaying() const { return _playing != nullptr; }
    float Length() const { return Clip ? Clip->Length : 0; } // seconds

    static const Table kTable;

private:
    void Enabled() override;
    void Disabled() override;
    void Move(float seconds) override;

    Ref<engine::Clip> _playing;
    Playhead _head;
    Pose _pose;
    Handle<Movement> _movement;
};

}
