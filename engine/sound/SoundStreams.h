#pragma once

#include "engine/base/Ref.h"

#include <condition_variable>
#include <map>
#include <memory>
#include <mutex>
#include <thread>

namespace engine {

struct SoundClip;

// Feeds the sources of the SoundDevice that play long clips. Its own thread decodes a second ahead, so music
// goes on while a frame takes long. The device calls it on the game's thread and names sources by their
// number.
class SoundStreams {
public:
    SoundStreams();
    ~SoundStreams();

    // Starts the source. A clip that turns out to be damaged ends there.
    void Play(unsigned source, const Ref<SoundClip>& clip, double fromSeconds, bool loops);
    void SetLoops(unsigned source, bool loops);
    bool Feeds(unsigned source) const; // It does so until the last sample has been heard.
    void Stop(unsigned source); // One that it does not feed stays as it is.

private:
    class Stream;

    void Work();

    mutable std::mutex _mutex; // guards the next two
    std::map<unsigned, std::unique_ptr<Stream>> _streams;
    bool _isEnding = false;
    std::condition_variable _changed;
    std::thread _thread;
};

}
