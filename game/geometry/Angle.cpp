#include "geometry/Angle.h"

#include <cmath>

namespace geometry::Angle {

float NormalizeRad(float angle)
{
    const float shifted = angle + PI;
    return (shifted - PI) - std::floor(shifted / TwoPI) * TwoPI;
}

float NormalizeDeg(float angle)
{
    const float shifted = angle + 180;
    return (shifted - 180) - std::floor(shifted / 360) * 360;
}

float NormalizeRad2(float angle) { return angle - std::floor(angle / TwoPI) * TwoPI; }

float NormalizeDeg2(float angle) { return angle - std::floor(angle / 360) * 360; }

bool IsEnclosedRad(float angle, float min, float max)
{
    return angle + PI > min + PI && angle + PI < max + PI;
}

float PolarAngleRadian(Vector2D a)
{
    return static_cast<float>(std::atan2(static_cast<double>(a.Y), static_cast<double>(a.X)));
}

float PolarAngleDegree(Vector2D a) { return PolarAngleRadian(a) * Rad2Deg; }

float ConeAngleRadian(Vector2D a, Vector2D b)
{
    if (a == b || a.IsZero() || b.IsZero())
        return 0;
    return NormalizeRad(PolarAngleRadian(a) - PolarAngleRadian(b));
}

float ConeAngleDegree(Vector2D a, Vector2D b)
{
    return a == b ? 0 : NormalizeRad(PolarAngleRadian(a) - PolarAngleRadian(b)) * Rad2Deg;
}

}
