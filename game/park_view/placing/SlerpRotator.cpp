/*
 * Eases an object towards its target angle a little in each frame.
 */
#include "park_view/placing/SlerpRotator.h"

#include "engine/scene/Transform.h"

#include <glm/gtc/quaternion.hpp>

#include <utility>

namespace park_view {

const engine::Table SlerpRotator::kTable = engine::Describe<SlerpRotator, engine::Component>("SlerpRotator");

void SlerpRotator::SetRotation(float degrees)
{
    // The exchange stores the new target and yields the old one: from 90 to 180, the object is set
    // to 90 and Update turns it onwards.
    Transform().SetLocalAngles({0, std::exchange(_rotation, degrees), 0});
}

void SlerpRotator::Remove()
{
    SetEnabled(false);
    Destroy();
}

void SlerpRotator::Update(float)
{
    const glm::quat target = glm::angleAxis(glm::radians(_rotation), glm::vec3(0, 1, 0));
    Transform().SetLocalRotation(glm::slerp(Transform().LocalRotation(), target, 0.1f));
}

}
