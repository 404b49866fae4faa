#include "engine/physics/Fixed.h"

#include "engine/physics/FixedVector.h"

#include <bit>
#include <initializer_list>
#include <iterator>

namespace engine {
namespace {

constexpr Fixed kOne = 1;

// a[0] - a[1]·x + a[2]·x² - ...
Fixed AlternatingSeries(Fixed x, std::initializer_list<int64_t> coefficients)
{
    Fixed sum;
    for (auto raw = std::rbegin(coefficients); raw != std::rend(coefficients); ++raw)
        sum = Fixed::FromRaw(*raw) - x * sum;
    return sum;
}

// The angle is a part of a full turn, in units of 2^-64.
FixedRotation FromTurns(uint64_t turns)
{
    // Quarters are rounded, so that what is left lies within an eighth of a turn of zero.
    const uint64_t quarters = (turns + (uint64_t{1} << 61)) >> 62;
    const auto rest = static_cast<int64_t>(turns - (quarters << 62));
    constexpr int64_t kFullTurn = 26986075409; // 2 pi
    const Fixed angle = Fixed::FromRaw(static_cast<int64_t>(static_cast<__int128>(rest) * kFullTurn >> 64));
    const Fixed square = angle * angle;
    const Fixed sin = angle * AlternatingSeries(square, {kOne.Raw, 715827883, 35791394, 852176, 11836, 108});
    const Fixed cos = AlternatingSeries(square, {kOne.Raw, 2147483648, 178956971, 5965232, 106522, 1184});
    switch (quarters) {
    case 1:
        return {cos, -sin};
    case 2:
        return {-sin, -cos};
    case 3:
        return {-cos, sin};
    }
    return {sin, cos};
}

// The arc tangent of a number from 0 to 1.
Fixed SmallArcTangent(Fixed tangent)
{
    // Right to 0.004; each correction then leaves less than a third of the error's cube.
    Fixed angle = tangent * (Fixed::Pi / 4 + Fixed::FromRaw(1172526071) * (kOne - tangent));
    for (int i = 0; i < 2; ++i) {
        const FixedRotation guess = FixedRotation::FromRadians(angle);
        angle += (tangent * guess.Cos - guess.Sin) / (guess.Cos + tangent * guess.Sin);
    }
    return angle;
}

// Exact on the axes, whatever the unit of angles.
Fixed ArcTangent(Fixed y, Fixed x, Fixed quarterTurn, Fixed radian)
{
    const Fixed high = Abs(y), wide = Abs(x);
    const bool steep = high > wide;
    Fixed angle = SmallArcTangent(steep ? wide / high : high / wide) * radian;
    if (steep)
        angle = quarterTurn - angle;
    if (x < 0)
        angle = quarterTurn * 2 - angle;
    return y < 0 ? -angle : angle;
}

Fixed FromRoot(unsigned __int128 square)
{
    constexpr uint64_t kLargest = std::numeric_limits<int64_t>::max();
    return Fixed::FromRaw(static_cast<int64_t>(std::min(SquareRoot(square), kLargest)));
}

}

uint64_t SquareRoot(unsigned __int128 value)
{
    if (value == 0)
        return 0;
    const auto high = static_cast<uint64_t>(value >> 64);
    const int zeros = high ? std::countl_zero(high) : 64 + std::countl_zero(static_cast<uint64_t>(value));
    const int shift = zeros & ~1;
    const unsigned __int128 scaled = value << shift;
    const auto top = static_cast<uint64_t>(scaled >> 64);
    // Each line doubles the digits that are right.
    uint64_t root = 1 + (top >> 62);
    root = (root << 1) + (top >> 59) / root;
    root = (root << 3) + (top >> 53) / root;
    root = (root << 7) + (top >> 41) / root;
    root = (root << 15) + (top >> 17) / root;
    unsigned __int128 result = (static_cast<unsigned __int128>(root) << 31) + (scaled >> 33) / root;
    result = std::min<unsigned __int128>(result, std::numeric_limits<uint64_t>::max());
    if (result * result > scaled)
        --result;
    return static_cast<uint64_t>(result) >> (shift / 2);
}

Fixed Sqrt(Fixed value) { return value > 0 ? FromRoot(static_cast<unsigned __int128>(value.Raw) << 32) : 0; }

Fixed Sin(Fixed angle) { return FixedRotation::FromRadians(angle).Sin; }
Fixed Cos(Fixed angle) { return FixedRotation::FromRadians(angle).Cos; }

Fixed Tan(Fixed angle)
{
    const FixedRotation rotation = FixedRotation::FromRadians(angle);
    return rotation.Sin / rotation.Cos;
}

Fixed Atan2(Fixed y, Fixed x) { return ArcTangent(y, x, Fixed::Pi / 2, 1); }

Fixed Acos(Fixed cosine)
{
    const Fixed inside = std::clamp(cosine, -kOne, kOne);
    return Atan2(FromRoot(ExactSquare(kOne) - ExactSquare(inside)), inside);
}

Fixed Length(FixedVector2 vector) { return FromRoot(ExactSquare(vector)); }

Fixed Length(FixedVector3 vector)
{
    return FromRoot(ExactSquare(vector.X) + ExactSquare(vector.Y) + ExactSquare(vector.Z));
}

FixedVector2 Normalized(FixedVector2 vector) { return vector / Length(vector); }

FixedVector3 Normalized(FixedVector3 vector)
{
    const Fixed length = Length(vector);
    return {vector.X / length, vector.Y / length, vector.Z / length};
}

Fixed AngleBetween(FixedVector2 a, FixedVector2 b)
{
    const FixedVector2 from = Normalized(a), to = Normalized(b);
    return ArcTangent(Abs(Cross(from, to)), Dot(from, to), 90, Fixed::RadiansToDegrees);
}

FixedRotation FixedRotation::FromRadians(Fixed angle)
{
    constexpr int64_t kTurnsInARadian = 2935890503282001226; // in units of 2^-64
    return FromTurns(static_cast<uint64_t>(static_cast<__int128>(angle.Raw) * kTurnsInARadian >> 32));
}

FixedRotation FixedRotation::FromDegrees(Fixed angle)
{
    return FromTurns(static_cast<uint64_t>(static_cast<__int128>(angle.Raw) * kOne.Raw / 360));
}

}
