#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/scene/Object.h"

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

class Prefab;

// The places of a frame at which drawing, input, movement and the like do their work.
enum class Phase { Input, Movement, Layout, Draw, Count };

struct FrameTime {
    float Delta = 0; // of this frame, scaled
    float RealDelta = 0;
    float FixedDelta = 0.02f;
    float StepShare = 0; // How much of the next fixed step has passed, from 0 to 1.
    float Scale = 1; // 0 stops scaled time, and with it the fixed steps
    double SinceStart = 0; // scaled seconds
    double RealSinceStart = 0;
    int64_t Frame = 0;
};

// The running program: its scenes and the order of a frame. There is one at a time.
//
// A frame: input; new components start; fixed steps; new components start; updates; routines; movement
// (tweens, then animators); late updates; layout; drawing; routines that wait for the end of the frame; what
// was destroyed goes.
class Runtime {
public:
    explicit Runtime(Clock& clock = Clock::Current());
    ~Runtime();
    Runtime(const Runtime&) = delete;
    Runtime& operator=(const Runtime&) = delete;

    static Runtime& Current(); // throws when there is none
    static Runtime* Find();

    // Runs one frame, whose length the clock tells.
    void Step();
    // Runs frames until Quit is called or so many have passed. Returns the status that Quit was given.
    int Run(int64_t frames = -1);
    void Quit(int status = 0); // takes effect at the end of the frame
    bool IsQuitting() const { return _quitting; }

    // With 0, frames follow each other without pause.
    void SetFramesPerSecond(int framesPerSecond) { _framesPerSecond = framesPerSecond; }
    const FrameTime& Time() const;
    void SetTimeScale(float scale);

    // The work is called in every frame, in the order of subscription.
    [[nodiscard]] Subscription OnPhase(Phase phase, std::function<void()> work);

    // Returns the object whose children are the scenes.
    Object& Root() { return *_root; }
    // Adds a copy of the prefab beside the scenes that are there. The components of the object named
    // `createdFirst` are created before all others; when one of them throws, the loading ends and the caller
    // gets the exception.
    Object& LoadScene(const Prefab& scene, std::string_view createdFirst = {});
    void UnloadScene(Object& scene) { scene.Destroy(); }
    // Lets the object live on when its scene goes.
    void Persist(Object& object);

    // These search the active objects in the order of the hierarchy, and return null when they find none.
    Object* FindObject(std::string_view name) const;
    template <class T>
    T* FindFirst(Inactive inactive = Inactive::Skip) const
    {
        return _root->GetBelow<T>(inactive);
    }

private:
    friend class Component;
    friend class Object;
    friend class RoutineState;
    friend struct Wait;

    struct Schedule;

    Clock& _clock;
    double _lastFrame;
    int _framesPerSecond = 0;
    bool _quitting = false;
    int _status = 0;
    std::array<Event<>, static_cast<size_t>(Phase::Count)> _phases;
    std::unique_ptr<Schedule> _schedule;
    std::unique_ptr<Object> _root;
};

}
