#pragma once

#include "engine/base/Vectors.h"

#include <glm/mat4x4.hpp>

namespace engine {

class Object;

// Place, turn and size of an object within its parent. World space: x to the right, y up, z ahead, so that
// somebody who is not turned looks along +z with +x at his right hand. A positive turn about y goes from z to
// x.
class Transform {
public:
    explicit Transform(Object& object)
        : _object(object)
    {
    }

    const glm::vec3& LocalPosition() const { return _position; }
    const glm::quat& LocalRotation() const { return _rotation; }
    const glm::vec3& LocalScale() const { return _scale; }
    void SetLocalPosition(const glm::vec3& position);
    void SetLocalRotation(const glm::quat& rotation);
    void SetLocalScale(const glm::vec3& scale);
    // Degrees about x, y and z; turned about z first, then x, then y.
    glm::vec3 LocalAngles() const;
    void SetLocalAngles(const glm::vec3& degrees);

    glm::vec3 Position() const;
    glm::quat Rotation() const;
    void SetPosition(const glm::vec3& position);
    void SetRotation(const glm::quat& rotation);
    glm::vec3 Forward() const;
    void LookAt(const glm::vec3& point, const glm::vec3& up = {0, 1, 0});
    void RotateAround(const glm::vec3& point, const glm::vec3& axis, float degrees);

    const glm::mat4& ToWorld() const; // kept until something above or here moves
    glm::vec3 PointToWorld(const glm::vec3& local) const;
    glm::vec3 PointToLocal(const glm::vec3& world) const;

    // Grows whenever ToWorld may have changed: compare it to know whether something moved.
    uint32_t Version() const;

private:
    friend class Copier;
    friend class Object;
    void Moved();

    Object& _object;
    glm::vec3 _position{0};
    glm::quat _rotation{1, 0, 0, 0};
    glm::vec3 _scale{1};
    mutable glm::mat4 _toWorld{1};
    mutable bool _stale = false;
    uint32_t _version = 1;
};

}
