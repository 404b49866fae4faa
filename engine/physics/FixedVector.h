/*
 * Provides the vectors and the rotation that the simulation computes with, built on Fixed and
 * therefore clamped like it. Operators work component by component, and a rotation is kept as sine
 * and cosine, so that turning a vector takes only products and sums. Dot and Cross give rounded
 * Fixed results, while ExactSquare keeps the full 128 bits for comparisons in which rounding or
 * clamping would matter.
 */
#pragma once

#include "engine/physics/Fixed.h"

namespace engine {

// A place or direction on the pitch.
struct FixedVector2 {
    Fixed X, Y;

    friend constexpr bool operator==(const FixedVector2&, const FixedVector2&) = default;
    friend constexpr FixedVector2 operator+(FixedVector2 a, FixedVector2 b) { return {a.X + b.X, a.Y + b.Y}; }
    friend constexpr FixedVector2 operator-(FixedVector2 a, FixedVector2 b) { return {a.X - b.X, a.Y - b.Y}; }
    friend constexpr FixedVector2 operator*(FixedVector2 a, Fixed factor)
    {
        return {a.X * factor, a.Y * factor};
    }
    friend constexpr FixedVector2 operator/(FixedVector2 a, Fixed divisor)
    {
        return {a.X / divisor, a.Y / divisor};
    }
    constexpr FixedVector2 operator-() const { return {-X, -Y}; }
    constexpr FixedVector2& operator+=(FixedVector2 other) { return *this = *this + other; }
    constexpr FixedVector2& operator-=(FixedVector2 other) { return *this = *this - other; }
    constexpr FixedVector2& operator*=(Fixed factor) { return *this = *this * factor; }
};

struct FixedVector3 {
    Fixed X, Y, Z;

    friend constexpr bool operator==(const FixedVector3&, const FixedVector3&) = default;
    friend constexpr FixedVector3 operator+(FixedVector3 a, FixedVector3 b)
    {
        return {a.X + b.X, a.Y + b.Y, a.Z + b.Z};
    }
    friend constexpr FixedVector3 operator-(FixedVector3 a, FixedVector3 b)
    {
        return {a.X - b.X, a.Y - b.Y, a.Z - b.Z};
    }
    friend constexpr FixedVector3 operator*(FixedVector3 a, Fixed factor)
    {
        return {a.X * factor, a.Y * factor, a.Z * factor};
    }
};

// Plain data: nothing of the match turns in three dimensions.
struct FixedQuaternion {
    Fixed X, Y, Z, W;

    friend constexpr bool operator==(const FixedQuaternion&, const FixedQuaternion&) = default;
};

// The result clamps near 2147483648: (50000, 0) with itself would be 2500000000 and stops at the
// highest number. Compare long vectors by ExactSquare instead.
constexpr Fixed Dot(FixedVector2 a, FixedVector2 b) { return a.X * b.X + a.Y * b.Y; }
constexpr Fixed Dot(FixedVector3 a, FixedVector3 b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
// Positive when b lies counter-clockwise from a: (1, 0) with (0, 1) gives 1.
constexpr Fixed Cross(FixedVector2 a, FixedVector2 b) { return a.X * b.Y - a.Y * b.X; }

// Every bit of the square, for comparing.
constexpr unsigned __int128 ExactSquare(Fixed a)
{
    return static_cast<unsigned __int128>(static_cast<__int128>(a.Raw) * a.Raw);
}
// Each square is at most 2^126, so the sum of two still fits.
constexpr unsigned __int128 ExactSquare(FixedVector2 a) { return ExactSquare(a.X) + ExactSquare(a.Y); }

Fixed Length(FixedVector2 vector);
Fixed Length(FixedVector3 vector);
inline Fixed Distance(FixedVector2 a, FixedVector2 b) { return Length(b - a); }
inline Fixed Distance(FixedVector3 a, FixedVector3 b) { return Length(b - a); }

// Of length 1; zero stays zero.
FixedVector2 Normalized(FixedVector2 vector);
FixedVector3 Normalized(FixedVector3 vector);

// From 0 to 180 degrees; 0 when one of the two is zero.
Fixed AngleBetween(FixedVector2 a, FixedVector2 b);

// How something stands on the pitch. 0 degrees faces +y, 90 degrees +x.
struct FixedRotation {
    // The pair must have length 1, or ToWorld and ToLocal would stretch what they turn.
    Fixed Sin = 0, Cos = 1;

    static FixedRotation FromRadians(Fixed angle);
    static FixedRotation FromDegrees(Fixed angle); // exact at right angles

    constexpr FixedVector2 Forward() const { return {Sin, Cos}; }
    constexpr FixedVector2 Right() const { return {Cos, -Sin}; }
    // At 90 degrees Right is (0, -1) and Forward is (1, 0), so the local (2, 3) becomes (3, -2).
    constexpr FixedVector2 ToWorld(FixedVector2 local) const
    {
        return Right() * local.X + Forward() * local.Y;
    }
    // Undoes ToWorld but for rounding, because the two axes are perpendicular and of length 1: at
    // 90 degrees (3, -2) gives (2, 3) again.
    constexpr FixedVector2 ToLocal(FixedVector2 world) const
    {
        return {Dot(world, Right()), Dot(world, Forward())};
    }

    // Adds the angles by the addition theorems: 90 and 90 degrees give a sine of 0 and a cosine of
    // -1. Nothing brings the result back to length 1, so rounding can build up over a long chain
    // of sums.
    friend constexpr FixedRotation operator+(FixedRotation a, FixedRotation b)
    {
        return {a.Sin * b.Cos + a.Cos * b.Sin, a.Cos * b.Cos - a.Sin * b.Sin};
    }
};

}
