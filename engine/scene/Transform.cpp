/*
 * Keeps an object's pose within its parent and works out the world matrix when it is asked for. A
 * change marks the object and all below it as stale through Moved, and ToWorld refreshes from the
 * topmost stale parent down. Both rest on one rule: below a stale object everything is stale.
 * World setters convert into the parent's space and go through the local setters, so that each
 * change passes Moved.
 */
#include "engine/scene/Transform.h"

#include "engine/scene/Object.h"

#include <glm/gtc/matrix_transform.hpp>

#include <cmath>

namespace engine {
namespace {

glm::quat FromAngles(const glm::vec3& degrees)
{
    const glm::vec3 turn = glm::radians(degrees);
    return glm::angleAxis(turn.y, glm::vec3(0, 1, 0)) * glm::angleAxis(turn.x, glm::vec3(1, 0, 0))
        * glm::angleAxis(turn.z, glm::vec3(0, 0, 1));
}

// Inverse of a scale whose parts may be 0: what is flat stays where it is.
glm::vec3 Divided(const glm::vec3& value, const glm::vec3& by)
{
    return {by.x ? value.x / by.x : 0, by.y ? value.y / by.y : 0, by.z ? value.z / by.z : 0};
}

}

void Transform::SetLocalPosition(const glm::vec3& position)
{
    if (position == _position)
        return;
    _position = position;
    Moved();
}

void Transform::SetLocalRotation(const glm::quat& rotation)
{
    if (rotation == _rotation)
        return;
    // Kept at unit length, because the conversions to a matrix rely on it.
    _rotation = glm::normalize(rotation);
    Moved();
}

void Transform::SetLocalScale(const glm::vec3& scale)
{
    if (scale == _scale)
        return;
    _scale = scale;
    Moved();
}

// Undoes FromAngles by reading the angles from the matrix of y * x * z, with x between -90 and 90.
// At x = 90 just the difference of y and z can be seen: angles of (90, 30, 10) come back as about
// (90, 20, 0). The clamp keeps a rounding error beyond 1 from making asin return NaN.
glm::vec3 Transform::LocalAngles() const
{
    const glm::mat3 m = glm::mat3_cast(_rotation);
    const float sinX = glm::clamp(-m[2][1], -1.0f, 1.0f);
    const float x = std::asin(sinX);
    // Looking straight up or down, turns about y and z are the same: all of it is told as y.
    const bool upright = std::abs(sinX) < 0.99999f;
    const float y = upright ? std::atan2(m[2][0], m[2][2]) : std::atan2(-m[0][2], m[0][0]);
    const float z = upright ? std::atan2(m[0][1], m[1][1]) : 0;
    return glm::degrees(glm::vec3(x, y, z));
}

void Transform::SetLocalAngles(const glm::vec3& degrees) { SetLocalRotation(FromAngles(degrees)); }

glm::vec3 Transform::Position() const { return glm::vec3(ToWorld()[3]); }

// Multiplies the turns up to the root and leaves scales out, which a rotation taken from ToWorld
// could not do so simply.
glm::quat Transform::Rotation() const
{
    glm::quat rotation = _rotation;
    for (const Object* parent = _object.Parent(); parent; parent = parent->Parent())
        rotation = parent->_transform._rotation * rotation;
    return rotation;
}

void Transform::SetPosition(const glm::vec3& position)
{
    const Object* parent = _object.Parent();
    SetLocalPosition(parent ? parent->_transform.PointToLocal(position) : position);
}

void Transform::SetRotation(const glm::quat& rotation)
{
    const Object* parent = _object.Parent();
    SetLocalRotation(parent ? glm::inverse(parent->_transform.Rotation()) * rotation : rotation);
}

glm::vec3 Transform::Forward() const { return Rotation() * glm::vec3(0, 0, 1); }

void Transform::LookAt(const glm::vec3& point, const glm::vec3& up)
{
    const glm::vec3 way = point - Position();
    if (glm::dot(way, way) < 1e-12f)
        return;
    const glm::vec3 ahead = glm::normalize(way);
    glm::vec3 right = glm::cross(up, ahead);
    // When up is parallel to the way, the cross product vanishes. Another axis stands in: z, or x
    // if the way itself runs mostly along z.
    if (glm::dot(right, right) < 1e-12f)
        right = glm::cross(std::abs(ahead.z) < 0.9f ? glm::vec3(0, 0, 1) : glm::vec3(1, 0, 0), ahead);
    right = glm::normalize(right);
    SetRotation(glm::quat_cast(glm::mat3(right, glm::cross(ahead, right), ahead)));
}

// Point and axis are in world space, so the turn is multiplied from the left. An object at (1, 0,
// 0) turned by 90 degrees about y around the origin ends at (0, 0, -1).
void Transform::RotateAround(const glm::vec3& point, const glm::vec3& axis, float degrees)
{
    const glm::quat turn = glm::angleAxis(glm::radians(degrees), glm::normalize(axis));
    const glm::vec3 position = Position();
    const glm::quat rotation = Rotation();
    SetPosition(point + turn * (position - point));
    SetRotation(turn * rotation);
}

const glm::mat4& Transform::ToWorld() const
{
    if (!_stale)
        return _toWorld;
    const Object* parent = _object.Parent();
    _toWorld = parent ? parent->_transform.ToWorld() : glm::mat4(1);
    // _toWorld still holds the parent's axes here, and the position is measured along them. It has
    // to come before the loop that overwrites them.
    _toWorld[3] += _toWorld[0] * _position.x + _toWorld[1] * _position.y + _toWorld[2] * _position.z;
    // Most objects are only moved, such as all that lie in a list that scrolls.
    if (_rotation != glm::quat(1, 0, 0, 0) || _scale != glm::vec3(1)) {
        const glm::mat3 turn = glm::mat3_cast(_rotation);
        // A copy, since each pass of the loop replaces a column that the next ones still need.
        const glm::mat3x4 axes(_toWorld);
        for (int i = 0; i < 3; ++i)
            _toWorld[i] = axes * (turn[i] * _scale[i]);
    }
    _stale = false;
    return _toWorld;
}

glm::vec3 Transform::PointToWorld(const glm::vec3& local) const
{
    return glm::vec3(ToWorld() * glm::vec4(local, 1));
}

// Undoes the steps from the root downwards. With position (1, 0, 0), scale 2 and no turn, 5 on x
// becomes (5 - 1) / 2 = 2. Going step by step instead of inverting the matrix also works when a
// scale is 0.
glm::vec3 Transform::PointToLocal(const glm::vec3& world) const
{
    const Object* parent = _object.Parent();
    const glm::vec3 above = parent ? parent->_transform.PointToLocal(world) : world;
    return Divided(glm::inverse(_rotation) * (above - _position), _scale);
}

uint32_t Transform::Version() const
{
    ToWorld(); // what is stale already would not be told of the next move
    return _version;
}

void Transform::Moved()
{
    ++_version;
    // Stopping here keeps repeated moves cheap, but versions below then do not grow again until
    // they are refreshed. A version tells that something moved, not how often.
    if (_stale)
        return; // so is everything below
    _stale = true;
    for (const auto& child : _object.Children())
        child->_transform.Moved();
}

}
