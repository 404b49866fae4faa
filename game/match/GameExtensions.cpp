#include "match/GameExtensions.h"

#include <glm/geometric.hpp>

namespace match {
namespace {

template <class Vector>
Vector Restricted(Vector target, Vector startPoint, Fixed maxDistance)
{
    const Fixed distance = Distance(startPoint, target);
    if (distance <= maxDistance)
        return target;
    return target + Normalized(startPoint - target) * (distance - maxDistance);
}

template <class Vector>
Vector NearestOnLine(Vector linePnt, Vector lineDir, Vector pnt)
{
    const Vector unit = Normalized(lineDir);
    return linePnt + unit * Dot(pnt - linePnt, unit);
}

}

FixedVector2 RestrictDistance(FixedVector2 target, FixedVector2 startPoint, Fixed maxDistance)
{
    return Restricted(target, startPoint, maxDistance);
}

FixedVector3 RestrictDistance(FixedVector3 target, FixedVector3 startPoint, float maxDistance)
{
    return Restricted(target, startPoint, Fixed(maxDistance));
}

glm::vec3 RestrictDistance(const glm::vec3& target, const glm::vec3& startPoint, float maxDistance)
{
    const float distance = glm::distance(startPoint, target);
    return distance <= maxDistance ? target : glm::mix(startPoint, target, maxDistance / distance);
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
    return NearestOnLine(linePnt, lineDir, pnt);
}

FixedVector3 NearestPointOnLine(FixedVector3 linePnt, FixedVector3 lineDir, FixedVector3 pnt)
{
    return NearestOnLine(linePnt, lineDir, pnt);
}

}
