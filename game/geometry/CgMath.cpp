#include "geometry/CgMath.h"

#include "geometry/Angle.h"

#include <bit>
#include <cstdint>
#include <limits>

namespace geometry::CgMath {

float NextSmaller(float value) { return -NextGreater(-value); }

float NextGreater(float value)
{
    const auto bits = std::bit_cast<int32_t>(value);
    if (value > 0)
        return std::bit_cast<float>(bits + 1);
    return value < 0 ? std::bit_cast<float>(bits - 1) : std::numeric_limits<float>::denorm_min();
}

Vector2D Abs(Vector2D v) { return {std::abs(v.X), std::abs(v.Y)}; }

Vector2D Min(Vector2D a, Vector2D b) { return a < b ? a : b; }

Vector2D Max(Vector2D a, Vector2D b) { return a > b ? a : b; }

Vector2D Sign(Vector2D v) { return {static_cast<float>(Sign(v.X)), static_cast<float>(Sign(v.Y))}; }

Vector2D Round(Vector2D v) { return v.Rounded(); }

Vector2D Floor(Vector2D v) { return v.Floored(); }

Vector2D Ceil(Vector2D v) { return {std::ceil(v.X), std::ceil(v.Y)}; }

Vector2D Trunc(Vector2D v) { return {std::trunc(v.X), std::trunc(v.Y)}; }

Vector2D Clamp(Vector2D x, Vector2D a, Vector2D b) { return {Clamp(x.X, a.X, b.X), Clamp(x.Y, a.Y, b.Y)}; }

Vector2D Frac(Vector2D v) { return v - v.Floored(); }

Vector2D Saturate(Vector2D v) { return {Saturate(v.X), Saturate(v.Y)}; }

Vector2D SaturateSigned(Vector2D v) { return {SaturateSigned(v.X), SaturateSigned(v.Y)}; }

Vector2D Towards(Vector2D from, Vector2D to, float maxDistance)
{
    if (maxDistance <= 0)
        return from;
    const Vector2D way = to - from;
    return from + way / Max(1, way.Length() / maxDistance);
}

Vector2D Lerp(Vector2D from, Vector2D to, float weight) { return from + (to - from) * weight; }

Vector2D LerpDirection(Vector2D from, Vector2D to, float weight)
{
    return from.RotatedRadian(Angle::NormalizeRad(to.PolarAngleRadian() - from.PolarAngleRadian()) * weight);
}

Vector2D Smerp(Vector2D from, Vector2D to, float t) { return from + (to - from) * (t * t * (t * -2 + 3)); }

Vector2D Step(Vector2D edge, Vector2D v) { return {Step(edge.X, v.X), Step(edge.Y, v.Y)}; }

Vector2D Smoothstep(Vector2D edge0, Vector2D edge1, Vector2D v)
{
    return {Smoothstep(edge0.X, edge1.X, v.X), Smoothstep(edge0.Y, edge1.Y, v.Y)};
}

Vector2D Linstep(Vector2D edge0, Vector2D edge1, Vector2D v)
{
    return {Linstep(edge0.X, edge1.X, v.X), Linstep(edge0.Y, edge1.Y, v.Y)};
}

}
