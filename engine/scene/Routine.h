#pragma once

#include <array>
#include <coroutine>
#include <cstddef>
#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>

namespace engine {

class RoutineState;
struct Wait;

// Work that spans frames: a coroutine started with Component::StartRoutine.
//     Routine Blink() { for (;;) { Flip(); co_await Seconds(0.5); } }
// g++ 12 has traps here: parameters go by value and are no plain aggregates; a condition with co_await in it,
// or a record built in braces in the same statement, is miscompiled: await first, then use.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Frame = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept
        : _frame(std::exchange(other._frame, nullptr))
    {
    }
    ~Routine()
    {
        if (_frame)
            _frame.destroy();
    }

private:
    friend class RoutineState;
    explicit Routine(Frame frame)
        : _frame(frame)
    {
    }

    Frame _frame;
};

// What a routine waits for. Awaited as a statement; gives nothing back.
struct Wait {
    enum Kind : uint8_t { ForFrame, ForSeconds, ForRealSeconds, ForFixedStep, ForEndOfFrame, ForCondition };

    Kind What = ForFrame;
    double Amount = 0;
    bool (*Condition)(const void* captures) = nullptr;
    std::array<std::byte, 32> Captures{};

    bool await_ready() const { return Condition && Condition(&Captures); }
    void await_suspend(Routine::Frame frame) const;
    void await_resume() const { }
};

inline Wait NextFrame() { return {}; }
inline Wait Seconds(double scaled)
{
    return {Wait::ForSeconds, scaled};
} // stands still while the time scale is 0
inline Wait RealSeconds(double real) { return {Wait::ForRealSeconds, real}; }
inline Wait NextFixedStep() { return {Wait::ForFixedStep}; }
inline Wait EndOfFrame() { return {Wait::ForEndOfFrame}; } // after layout and drawing

// Asks at once and then in each frame.
template <class F>
Wait Until(F condition)
{
    static_assert(std::is_trivially_copyable_v<F> && sizeof(F) <= sizeof(Wait::Captures),
        "capture `this` or by reference: captured values are destroyed twice");
    Wait wait{Wait::ForCondition};
    wait.Condition = [](const void* captures) -> bool { return (*static_cast<const F*>(captures))(); };
    new (&wait.Captures) F(condition);
    return wait;
}

struct Routine::promise_type {
    // `this` of a member routine and its parameters pass here.
    template <class... Parameters>
    explicit promise_type(const Parameters&...)
    {
        static_assert((!std::is_aggregate_v<Parameters> && ...),
            "a plain aggregate as parameter is destroyed twice: pass a Ref, a Handle or single values");
    }

    Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() { }
    void unhandled_exception() { Failure = std::current_exception(); }

    // Another routine, to its end; what it throws arrives here.
    struct Nested {
        promise_type* Parent;
        Frame Child;
        bool await_ready() const noexcept { return false; }
        void await_suspend(Frame) const;
        void await_resume() const
        {
            if (const std::exception_ptr failure = std::exchange(Parent->NestedFailure, nullptr))
                std::rethrow_exception(failure);
        }
    };
    Nested await_transform(Routine&& nested) { return {this, std::exchange(nested._frame, nullptr)}; }
    Wait await_transform(const Wait& wait) { return wait; }

    RoutineState* State = nullptr;
    std::exception_ptr Failure;
    std::exception_ptr NestedFailure;
};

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
