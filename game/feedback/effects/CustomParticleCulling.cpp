#include "engine/draw/ParticleSystem.h"
#include "engine/scene/Transform.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <glm/gtc/matrix_access.hpp>

namespace feedback {
namespace {

bool Sees(const engine::Camera& camera, const glm::vec3& centre, float radius)
{
    const glm::mat4 toClip = camera.ToClip();
    for (int axis = 0; axis < 3; ++axis) {
        for (const float side : {1.f, -1.f}) {
            const glm::vec4 plane = glm::row(toClip, 3) + side * glm::row(toClip, axis);
            if (glm::dot(plane, glm::vec4(centre, 1)) < -radius * glm::length(glm::vec3(plane)))
                return false;
        }
    }
    return true;
}

// Pauses particles while the sphere around its object is out of the main camera's sight.
class CustomParticleCulling final : public engine::Component {
public:
    void Update(float) override
    {
        const engine::Camera* const camera = ui::WorldGUIUtils::FindMainCamera();
        const bool isSeen = camera && Sees(*camera, Transform().Position(), _cullingRadius);
        if (std::exchange(_wasSeen, isSeen) == isSeen)
            return;
        if (isSeen)
            _target->Play();
        else
            _target->Pause();
    }

    static const engine::Table kTable;

private:
    float _cullingRadius = 1;
    engine::Handle<engine::ParticleSystem> _target;
    std::optional<bool> _wasSeen;
};

const engine::Table CustomParticleCulling::kTable =
    engine::Describe<CustomParticleCulling, engine::Component>("CustomParticleCulling",
        {{"cullingRadius", &CustomParticleCulling::_cullingRadius},
            {"target", &CustomParticleCulling::_target}});

}
}
