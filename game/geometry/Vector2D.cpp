/*
 * Works out the vector operations that need roots, trigonometry, rounding or text. Apart from the
 * setters, the methods leave the vector unchanged and return a result. Where a zero vector has no
 * direction to scale, SetLengthSquared, SafeNormalized and Sized answer Zero, while Normalized
 * lets the division give NaN.
 */
#include "geometry/Vector2D.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "geometry/Angle.h"

#include <fmt/format.h>

#include <cmath>

namespace geometry {

Vector2D Vector2D::FromPolarRadian(float length, float angle)
{
    return {static_cast<float>(std::cos(static_cast<double>(angle))) * length,
        static_cast<float>(std::sin(static_cast<double>(angle))) * length};
}

Vector2D Vector2D::FromInterpolation(Vector2D from, Vector2D to, float ratio)
{
    // The ratio is not limited: from 1 to 3, a ratio of 2 gives 5.
    return from + (to - from) * ratio;
}

float Vector2D::Length() const { return std::sqrt(LengthSquared()); }

void Vector2D::SetLengthSquared(float value)
{
    // The quotient compares squares, hence the root: going from 4 to 36 scales by 3.
    const float current = LengthSquared();
    *this = current > 0 ? *this * std::sqrt(value / current) : Zero;
}

Vector2D Vector2D::DominantAxis() const
{
    // A tie goes to Y, so (3, -3) gives (0, -3).
    return std::abs(X) > std::abs(Y) ? Vector2D{X, 0} : Vector2D{0, Y};
}

float Vector2D::PolarAngleRadian() const
{
    // Because of the added half turn, (1, 0) answers pi, and handing the answer to the setter
    // turns the vector round.
    return static_cast<float>(std::atan2(static_cast<double>(Y), static_cast<double>(X)) + M_PI);
}

float Vector2D::PolarAngleDegree() const { return PolarAngleRadian() * Angle::Rad2Deg; }

void Vector2D::SetPolarAngleDegree(float angle) { SetPolarAngleRadian(angle * Angle::Deg2Rad); }

Vector2D Vector2D::Reflected(Vector2D normal) const { return Reflected(normal, 1); }

Vector2D Vector2D::Reflected(Vector2D normal, float scale) const
{
    // This needs a normal of length 1. For (3, 4), normal (0, -1) and scale 1, the dot product is
    // -4 and the result (3, -4).
    return IsZero() ? *this : *this - normal * (1 + scale) * Dot(normal);
}

Vector2D Vector2D::ProjectedOn(Vector2D direction) const
{
    const float dot = Dot(direction);
    // A zero direction also gives a dot product of 0, so this test prevents a division by zero.
    return dot == 0 ? Zero : direction * dot / direction.LengthSquared();
}

Vector2D Vector2D::Normalized() const { return *this / Length(); }

Vector2D Vector2D::SafeNormalized() const
{
    const float length = Length();
    return length == 0 ? Zero : *this * (1 / length);
}

Vector2D Vector2D::Sized(float newSize) const
{
    const float length = Length();
    return length > 0 ? *this * (newSize / length) : Zero;
}

Vector2D Vector2D::Clamped(float range) const { return Length() > range ? Sized(range) : *this; }

Vector2D Vector2D::Floored() const { return {std::floor(X), std::floor(Y)}; }

Vector2D Vector2D::Rounded() const { return {std::nearbyint(X), std::nearbyint(Y)}; }

Vector2D Vector2D::RotatedRadian(float angle) const
{
    const double c = std::cos(static_cast<double>(angle));
    const double s = std::sin(static_cast<double>(angle));
    // With y pointing down, a positive angle turns clockwise on screen: a quarter turn takes (1,
    // 0) to (0, 1).
    return {static_cast<float>(X * c - Y * s), static_cast<float>(X * s + Y * c)};
}

Vector2D Vector2D::RotatedDegree(float degrees) const { return RotatedRadian(degrees * Angle::Deg2Rad); }

float Vector2D::Distance(Vector2D b) const { return (*this - b).Length(); }

float Vector2D::DistanceSquared(Vector2D b) const { return (*this - b).LengthSquared(); }

int Vector2D::CompareTo(Vector2D other) const
{
    const float a = LengthSquared();
    const float b = other.LengthSquared();
    // Only NaN is unequal to itself. Two NaN lengths compare as 0.
    if (a != a || b != b)
        return static_cast<int>(b != b) - static_cast<int>(a != a);
    return static_cast<int>(a > b) - static_cast<int>(a < b);
}

int Vector2D::GetHashCode() const { return engine::ToInt32(X) ^ engine::ToInt32(Y); }

std::string Vector2D::ToString() const { return fmt::format("({} {})", X, Y); }

Vector2D operator/(Point2D a, Point2D b)
{
    // Dividing whole numbers by zero is undefined, unlike the float operators, so it must be
    // stopped first.
    if (b.X == 0 || b.Y == 0)
        throw engine::ArgumentError("a point was divided by a point with a zero");
    return Point2D{a.X / b.X, a.Y / b.Y};
}

}
