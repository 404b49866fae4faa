#pragma once

#include "engine/movement/Ease.h"
#include "engine/scene/Object.h"

#include <functional>

namespace engine {

// The inside of a tween: kept by Movement until it is over.
struct TweenState {
    Handle<Object> Owner;
    double Begin = 0; // in scaled seconds since the start of the program
    double Length = 0;
    engine::Ease Ease = engine::Ease::Linear;
    bool IsInRealTime = false; // Its seconds are real ones.
    bool Loops = false;
    bool Over = false;
    std::function<void(double part)> Move; // 0 to 1, and beyond for curves that overshoot
    std::function<void()> Stepped, Done;

    void Advance(double now);
    void End(); // and tells so, once
};

}
