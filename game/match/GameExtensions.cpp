#include "match/GameExtensions.h"

namespace match {

FixedVector2 RestrictDistance(FixedVector2 target, FixedVector2 startPoint, Fixed maxDistance)
{
    const Fixed distance = Distance(startPoint, target);
    if (distance <= maxDistance)
        return target;
    return target + Normalized(startPoint - target) * (distance - maxDistance);
}

FixedVector2 Forward(Fixed degrees) { return engine::FixedRotation::FromDegrees(degrees).Forward(); }

Fixed RotationTowards(FixedVector2 position, FixedVector2 target)
{
    const FixedVector2 way = target - position;
    const int sign = way.X != 0 ? Sign(way.X) : -Sign(way.Y);
    return AngleBetween({0, 1}, way) * sign;
}

FixedVector2 Rotate(FixedVector2 v, Fixed degrees)
{
    return engine::FixedRotation::FromDegrees(-degrees).ToWorld(v);
}

FixedVector2 NearestPointOnLine(FixedVector2 linePnt, FixedVector2 lineDir, FixedVector2 pnt)
{
    const FixedVector2 unit = Normalized(lineDir);
    return linePnt + unit * Dot(pnt - linePnt, unit);
}

}
