#pragma once

#include "engine/movement/Ease.h"
#include "engine/movement/Property.h"

#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

namespace engine {

struct TweenState;

enum class Space { World, Local };
enum class Cancelled { Silently, AsDone }; // whether OnDone is still called; the value stays where it is

// A movement over some scaled seconds that belongs to an object: it goes on while that is hidden and ends
// silently with it. Each starts from the value that it finds when its delay is over.
//     Tween::Move(icon, target, 0.75f).With(Ease::CubicInOut).After(0.5f).OnDone([this] { Arrived(); });
class Tween {
public:
    Tween() = default; // one that is over

    static Tween Move(Object& object, const glm::vec3& to, float seconds, Space space = Space::World);
    // Along a smooth curve. The first and the last point only give it its direction there.
    static Tween MoveAlong(
        Object& object, std::vector<glm::vec3> points, float seconds, Space space = Space::World);
    static Tween Scale(Object& object, const glm::vec3& to, float seconds);
    static Tween Turn(Object& object, const glm::quat& to, float seconds, Space space = Space::Local);
    static Tween TurnAround(
        Object& object, const glm::vec3& point, const glm::vec3& axis, float degrees, float seconds);
    // Grows by the amount and swings back.
    static Tween PunchScale(Object& object, const glm::vec3& amount, float seconds);
    // Swings by up to so many degrees about each axis until it is still again.
    static Tween Shake(Object& object, const glm::vec3& degrees, float seconds);

    // Any value that PropertyName can name: Tween::Change(panel, "Title:Label.Colour", Colour{}, 0.3f).
    template <class V>
    static Tween Change(Object& object, std::string_view property, const V& to, float seconds)
    {
        return ChangeNumbers(object, property, ToNumbers(to), seconds);
    }

    // Calls `step` with each value on the way: Tween::Value(*this, 0.0, balance, 1, [this](double value)
    // {...}).
    template <class V, class F>
    static Tween Value(Object& owner, const V& from, const std::type_identity_t<V>& to, float seconds, F step)
    {
        static_assert(!std::is_integral_v<V>, "whole numbers have nothing on the way");
        return Start(owner, seconds, [=](double part) mutable { step(Between(from, to, part)); });
    }

    // Settings, to be given where it is started. Without With it is Linear.
    Tween& With(Ease ease);
    Tween& After(float seconds);
    Tween& InRealTime(); // It goes on whatever the time scale is.
    Tween& Looping(); // from its start again and again, until cancelled
    Tween& OnStep(std::function<void()> handler); // after each change
    Tween& OnDone(std::function<void()> handler);

    bool IsRunning() const; // or waits for its delay
    void Cancel(Cancelled how = Cancelled::Silently);

    // All tweens of one object.
    static bool IsAnyRunning(const Object& object);
    static void CancelAll(const Object& object, Cancelled how = Cancelled::Silently);

private:
    static Tween Start(Object& owner, float seconds, std::function<void(double part)> move);
    static Tween ChangeNumbers(Object& object, std::string_view property, const glm::vec4& to, float seconds);

    template <class V>
    static V Between(const V& from, const V& to, double part)
    {
        if constexpr (std::is_floating_point_v<V>)
            return static_cast<V>(from * (1 - part) + to * part);
        else
            return from * static_cast<float>(1 - part) + to * static_cast<float>(part);
    }

    std::weak_ptr<TweenState> _state;
};

}
