#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

namespace engine {

class Component;
struct RoutineState;

// Work that spans frames: a coroutine started with Component::StartRoutine.
//     Routine Blink() { for (;;) { Flip(); co_await Seconds(0.5); } }
// Parameters go by value; a condition with co_await in it, or a brace-built record in the same statement, is
// miscompiled by g++ 12: await first, then use.
class [[nodiscard]] Routine {
public:
    struct promise_type;

    // Plain parameters only: aggregates built at the call would be destroyed twice.
    Routine(Routine&& other) noexcept;
    Routine& operator=(Routine&& other) noexcept;
    ~Routine();

private:
    friend struct RoutineState;
    explicit Routine(std::coroutine_handle<promise_type> frame)
        : _frame(frame)
    {
    }

    std::coroutine_handle<promise_type> _frame;
};

// What a routine waits for. All of these are awaited as statements and give nothing back.
struct Wait {
    enum Kind : uint8_t { Frame, Seconds, RealSeconds, FixedStep, EndOfFrame, Condition };

    Kind What = Frame;
    double Amount = 0;
    std::function<bool()> Condition_;

    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<Routine::promise_type> frame);
    void await_resume() const noexcept { }
};

Wait NextFrame();
Wait Seconds(double scaled); // stands still while the time scale is 0; 0 waits one frame
Wait RealSeconds(double real);
Wait NextFixedStep();
Wait EndOfFrame(); // after layout and drawing

// Asks the condition each frame, first at once. Lambdas may capture by reference or `this` only.
template <class F>
Wait Until(F condition)
{
    static_assert(std::is_trivially_destructible_v<F>,
        "capture this or by reference: captured values are destroyed twice");
    Wait wait;
    wait.What = Wait::Condition;
    wait.Condition_ = condition;
    return wait;
}

// A running routine; an empty or finished one can be stopped too.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::weak_ptr<RoutineState> state)
        : _state(std::move(state))
    {
    }

    bool IsRunning() const;
    void Stop(); // also from within: it ends at its next co_await
    void RunToEnd(); // at once, ignoring what it waits for

private:
    std::weak_ptr<RoutineState> _state;
};

}
