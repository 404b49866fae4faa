#include "engine/scene/Transform.h"
#include "ui/over_world/WorldGUIUtils.h"

namespace ui {
namespace {

// Keeps its object facing the same way as the camera that sees the world, whatever its parent does.
class WorldUILookAtCamera final : public engine::Component {
public:
    void LateUpdate(float) override
    {
        if (const engine::Camera* const camera = WorldGUIUtils::FindMainCamera())
            Transform().SetRotation(camera->Transform().Rotation());
    }

    static const engine::Table kTable;
};

const engine::Table WorldUILookAtCamera::kTable =
    engine::Describe<WorldUILookAtCamera, engine::Component>("WorldUILookAtCamera");

}
}
