/*
 * Tests a sphere around the object against the main camera in each update, and plays or pauses the
 * particle system when the answer differs from the last one. Having no main camera counts as out
 * of sight.
 */
#include "core/SceneObjectUtil.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/scene/Transform.h"
#include "ui/over_world/WorldGUIUtils.h"

namespace feedback {
namespace {

// Pauses particles while the sphere around its object is out of the main camera's sight.
class CustomParticleCulling final : public engine::Component {
public:
    void Update(float) override
    {
        const engine::Camera* const camera = ui::WorldGUIUtils::FindMainCamera();
        const bool isSeen =
            camera && core::SceneObjectUtil::IsInView(*camera, Transform().Position(), _cullingRadius);
        // Before the first update _wasSeen is empty, which equals neither true nor false, so the
        // first update always plays or pauses.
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
