#pragma once

#include "engine/physics/FixedVector.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

// A place on the pitch is a fixed-point (x, y); in the scene it is (x, height, y). A rotation is in degrees:
// 0 faces +y and 90 faces +x.
namespace match {

using engine::Fixed;
using engine::FixedVector2;
using engine::FixedVector3;

// Returns the target, pulled towards the start until it is at most `maxDistance` away.
FixedVector2 RestrictDistance(FixedVector2 target, FixedVector2 startPoint, Fixed maxDistance);
FixedVector3 RestrictDistance(FixedVector3 target, FixedVector3 startPoint, float maxDistance);
glm::vec3 RestrictDistance(const glm::vec3& target, const glm::vec3& startPoint, float maxDistance);

// Returns the direction that a rotation faces.
FixedVector2 Forward(Fixed degrees);

// Returns the rotation, from -180 to 180, that faces the target; 0 when both points are the same.
Fixed RotationTowards(FixedVector2 position, FixedVector2 target);

// Turns a vector from +x towards +y, which is against the sense of rotations.
FixedVector2 Rotate(FixedVector2 v, Fixed degrees);

// The line has no ends.
FixedVector2 NearestPointOnLine(FixedVector2 linePnt, FixedVector2 lineDir, FixedVector2 pnt);
FixedVector3 NearestPointOnLine(FixedVector3 linePnt, FixedVector3 lineDir, FixedVector3 pnt);

inline glm::vec2 ToVector2(FixedVector2 v) { return {static_cast<float>(v.X), static_cast<float>(v.Y)}; }

inline glm::vec3 ToWorld(FixedVector2 point, float height = 0)
{
    return {static_cast<float>(point.X), height, static_cast<float>(point.Y)};
}

}
