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

    // One frame, as long as the clock says.
    void Step();
    // Frames until Quit, or so many; the status that Quit was given.
    int Run(int64_t frames = -1);
    void Quit(int status = 0); // takes effect at the end of the frame
    bool IsQuitting() const { return _quitting; }

    // 0: frames follow each other without pause.
    void SetFramesPerSecond(int framesPerSecond) { _framesPerSecond = framesPerSecond; }
    const FrameTime& Time() const;
    void SetTimeScale(float scale);

    // Called in every frame, in the order of subscription.
    [[nodiscard]] Subscription OnPhase(Phase phase, std::function<void()> work);

    // Everything that lives: the scenes are its children.
    Object& Root() { return *_root; }
    // A copy of the prefab beside the scenes that are there. With a name, the components of that object are
    // created before all others, and what they throw ends the loading and reaches the caller.
    Object& LoadScene(const Prefab& scene, std::string_view createdFirst = {});
    void UnloadScene(Object& scene) { scene.Destroy(); }
    // Lives on when its scene goes.
    void Persist(Object& object);

    // Among the active ones, in hierarchy order; null when there is none.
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
