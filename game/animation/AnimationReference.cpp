#include "animation/AnimationReference.h"

#include <glm/gtc/quaternion.hpp>

namespace animation {

glm::vec3 AnimationReference::GetReferencePosition(float time) const
{
    return {newFormat ? pos_x.At(time) : -pos_x.At(time), pos_y.At(time), pos_z.At(time)};
}

glm::quat AnimationReference::GetReferenceRotation(float time) const
{
    if (newFormat)
        return {qRot_w.At(time), qRot_x.At(time), qRot_y.At(time), qRot_z.At(time)};
    const auto about = [](glm::vec3 axis, float degrees) {
        return glm::angleAxis(glm::radians(degrees), axis);
    };
    return about({0, 0, 1}, -rot_z.At(time)) * about({0, 1, 0}, -rot_y.At(time))
        * about({1, 0, 0}, rot_x.At(time));
}

}
