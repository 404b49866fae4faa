/*
 * Changes values of objects over time. The factories wrap a function of the part, from 0 to 1, and
 * hand it to Start, which puts a TweenState into Movement's list and returns a Tween that refers
 * to it only weakly. Advance turns the current time into an eased part and calls the function.
 * Start values are read at the first such call, not when the tween is made. The chained settings
 * write into the same state, and do nothing once it is gone.
 */
#include "engine/movement/Tween.h"

#include "engine/base/Log.h"
#include "engine/movement/Movement.h"
#include "engine/movement/TweenState.h"
#include "engine/scene/Runtime.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <utility>

namespace engine {
namespace {

glm::vec3 Place(const Transform& transform, Space space)
{
    return space == Space::World ? transform.Position() : transform.LocalPosition();
}

void SetPlace(Transform& transform, Space space, const glm::vec3& place)
{
    if (space == Space::World)
        transform.SetPosition(place);
    else
        transform.SetLocalPosition(place);
}

// The curve through all points but the first and last, which shape its ends.
glm::vec3 PointOnCurve(const std::vector<glm::vec3>& points, float part)
{
    // Here n points make n - 3 stretches. With 5 points a part of 0.75 gives place 1.5, which is
    // halfway between points[2] and points[3]. The cap on i keeps part 1 in the last stretch with
    // t = 1, and a part below 0 or above 1 prolongs the outer stretch.
    const float place = part * static_cast<float>(points.size() - 3);
    const size_t i = std::min(static_cast<size_t>(std::max(place, 0.0f)), points.size() - 4);
    const float t = place - static_cast<float>(i);
    const glm::vec3 &a = points[i], &b = points[i + 1], &c = points[i + 2], &d = points[i + 3];
    return b + 0.5f * t * (c - a + t * (2.0f * a - 5.0f * b + 4.0f * c - d + t * (3.0f * (b - c) + d - a)));
}

}

void TweenState::Advance(double now)
{
    // The functions hold plain references to the owner's transform, so this check has to come
    // before Move. Done is not called on this way out.
    if (!Owner)
        Over = true;
    if (Over || now < Begin)
        return;
    double part = Length > 0 ? (now - Begin) / Length : 1;
    if (Loops && Length > 0) {
        // Whole rounds go into Begin: with Length 2 and Begin 10, a now of 15 gives 2.5 rounds, so
        // Begin becomes 14 and the part 0.5.
        Begin += std::floor(part) * Length;
        part -= std::floor(part);
    }
    if (part > 1 - 1e-6) // frames do not sum up exactly
        part = 1;
    Guard([&] {
        Move(Eased(Ease, part));
        if (Stepped)
            Stepped();
    });
    // Move or Stepped may have cancelled the tween, and then it must not end a second time.
    if (part == 1 && !Loops && !Over)
        End();
}

void TweenState::End()
{
    // Over is set and Done taken out first, so the handler sees a tween that has ended, and
    // cancelling it from there does not call the handler again.
    Over = true;
    if (const auto done = std::exchange(Done, nullptr))
        Guard(done);
}

Tween Tween::Start(Object& owner, float seconds, std::function<void(double)> move)
{
    const auto state = std::make_shared<TweenState>();
    state->Owner = &owner;
    state->Begin = Runtime::Current().Time().SinceStart;
    state->Length = seconds;
    state->Move = std::move(move);
    Movement::Current().Tweens.push_back(state);
    Tween tween;
    tween._state = state;
    return tween;
}

Tween Tween::Move(Object& object, const glm::vec3& to, float seconds, Space space)
{
    return Start(object, seconds,
        [&transform = object.Transform(), to, space, from = std::optional<glm::vec3>()](double part) mutable {
            if (!from)
                from = Place(transform, space);
            SetPlace(transform, space, Between(*from, to, part));
        });
}

Tween Tween::MoveAlong(Object& object, std::vector<glm::vec3> points, float seconds, Space space)
{
    if (points.size() < 4)
        throw ArgumentError("a curve needs four points or more");
    return Start(
        object, seconds, [&transform = object.Transform(), points = std::move(points), space](double part) {
            SetPlace(transform, space, PointOnCurve(points, static_cast<float>(part)));
        });
}

Tween Tween::Scale(Object& object, const glm::vec3& to, float seconds)
{
    return Change(object, ":scale", to, seconds);
}

Tween Tween::Turn(Object& object, const glm::quat& to, float seconds, Space space)
{
    return Start(object, seconds,
        [&transform = object.Transform(), to, space, from = std::optional<glm::quat>()](double part) mutable {
            if (!from)
                from = space == Space::World ? transform.Rotation() : transform.LocalRotation();
            const glm::quat turned = glm::slerp(*from, to, static_cast<float>(part));
            if (space == Space::World)
                transform.SetRotation(turned);
            else
                transform.SetLocalRotation(turned);
        });
}

Tween Tween::TurnAround(
    Object& object, const glm::vec3& point, const glm::vec3& axis, float degrees, float seconds)
{
    struct Pose {
        glm::vec3 Position;
        glm::quat Rotation;
    };
    return Start(object, seconds,
        [&transform = object.Transform(), point, axis, degrees, from = std::optional<Pose>()](
            double part) mutable {
            if (!from)
                from = Pose{transform.Position(), transform.Rotation()};
            // Back to the first pose before each turn, because RotateAround adds to what is there:
            // with 90 degrees, a part of 0.5 gives 45 from the start, whatever steps came before.
            transform.SetPosition(from->Position);
            transform.SetRotation(from->Rotation);
            transform.RotateAround(point, axis, degrees * static_cast<float>(part));
        });
}

Tween Tween::PunchScale(Object& object, const glm::vec3& amount, float seconds)
{
    return Start(object, seconds,
        [&transform = object.Transform(), amount, from = std::optional<glm::vec3>()](double part) mutable {
            if (!from)
                from = transform.LocalScale();
            transform.SetLocalScale(*from + amount * static_cast<float>(part));
        })
        .With(Ease::Punch);
}

Tween Tween::Shake(Object& object, const glm::vec3& degrees, float seconds)
{
    return Start(object, seconds,
        [&transform = object.Transform(), degrees, from = std::optional<glm::quat>()](double part) mutable {
            if (!from)
                from = transform.LocalRotation();
            // Three to five swings, another number about each axis.
            const float time = static_cast<float>(part) * 2 * std::numbers::pi_v<float>;
            const glm::vec3 swing{std::sin(4 * time), std::sin(5 * time), std::sin(3 * time)};
            // The factor 1 - part lets the swings die down to nothing at the end. At a part of
            // 0.125 with 10 degrees, y is at 10 * -0.71 * 0.875, about -6.2.
            const glm::vec3 angles = degrees * swing * static_cast<float>(1 - part);
            transform.SetLocalRotation(*from * glm::quat(glm::radians(angles)));
        });
}

Tween Tween::ChangeNumbers(Object& object, std::string_view property, const glm::vec4& to, float seconds)
{
    const Property changed = Property::Find(object, PropertyName::Parse(property));
    if (!changed.IsAlive())
        throw ArgumentError(object.Path() + " has no '" + std::string(property) + "'");
    return Start(object, seconds, [changed, to, from = std::optional<glm::vec4>()](double part) mutable {
        // The property is checked at each step, as a living owner does not prove that it is still
        // there.
        if (!changed.IsAlive())
            return;
        if (!from)
            from = changed.Get();
        changed.Set(Between(*from, to, part));
    });
}

Tween& Tween::With(Ease ease)
{
    if (const auto state = _state.lock())
        state->Ease = ease;
    return *this;
}

Tween& Tween::After(float seconds)
{
    if (const auto state = _state.lock())
        state->Begin += seconds;
    return *this;
}

Tween& Tween::InRealTime()
{
    // Begin moves from the scaled clock to the real one, and only once even when this is called
    // again. With 10 scaled and 14 real seconds gone, it goes from 10 to 14. After also just adds,
    // so the order of the two does not matter.
    if (const auto state = _state.lock(); state && !std::exchange(state->IsInRealTime, true))
        state->Begin += Runtime::Current().Time().RealSinceStart - Runtime::Current().Time().SinceStart;
    return *this;
}

Tween& Tween::Looping()
{
    // Advance does not end such a tween when a round is over, so OnDone is left to Cancel with
    // AsDone.
    if (const auto state = _state.lock())
        state->Loops = true;
    return *this;
}

Tween& Tween::OnStep(std::function<void()> handler)
{
    if (const auto state = _state.lock())
        state->Stepped = std::move(handler);
    return *this;
}

Tween& Tween::OnDone(std::function<void()> handler)
{
    if (const auto state = _state.lock())
        state->Done = std::move(handler);
    return *this;
}

bool Tween::IsRunning() const
{
    const auto state = _state.lock();
    return state && !state->Over && state->Owner;
}

void Tween::Cancel(Cancelled how)
{
    const auto state = _state.lock();
    if (!state || state->Over)
        return;
    if (how == Cancelled::AsDone)
        state->End();
    else
        state->Over = true;
}

bool Tween::IsAnyRunning(const Object& object)
{
    return std::ranges::any_of(Movement::Current().Tweens,
        [&](const auto& state) { return !state->Over && state->Owner.Get() == &object; });
}

void Tween::CancelAll(const Object& object, Cancelled how)
{
    const auto snapshot = Movement::Current().Tweens; // what is told of it may start new ones
    for (const auto& state : snapshot) {
        if (state->Owner.Get() != &object)
            continue;
        // Cancel skips what is over, so a tween that an earlier handler has cancelled is not told
        // twice.
        Tween tween;
        tween._state = state;
        tween.Cancel(how);
    }
}

}
