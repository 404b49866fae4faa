#include "engine/draw/MeshRenderer.h"
#include "engine/scene/Object.h"
#include "ui/over_world/WorldGUIUtils.h"

namespace park_view {
namespace {

// Hides a model while the camera looks the way that it faces, because it would stand in the view then.
class HiddenFromBehind final : public engine::Component {
public:
    void LateUpdate(float) override
    {
        const bool isSeen =
            glm::dot(ui::WorldGUIUtils::MainCamera().Transform().Forward(), Transform().Forward()) < 0;
        if (std::exchange(_isSeen, isSeen) == isSeen)
            return;
        for (engine::MeshRenderer* const renderer : GetObject().GetAllBelow<engine::MeshRenderer>())
            renderer->SetEnabled(isSeen);
    }

    static const engine::Table kTable;

private:
    bool _isSeen = true;
};

const engine::Table HiddenFromBehind::kTable =
    engine::Describe<HiddenFromBehind, engine::Component>("HiddenFromBehind");

}
}
