#include "engine/canvas/Group.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Object.h"

namespace ui {
namespace {

// Stands beside the group of an opaque image that fills the screen. While that is fully shown, the world
// behind it is not drawn, which saves most of a frame where there is no graphics card.
class WorldCover final : public engine::Component {
public:
    void LateUpdate(float) override { Cover(GetObject().Get<engine::Group>()->Alpha() >= 1); }
    void Disabled() override { Cover(false); }

    static const engine::Table kTable;

private:
    static void Cover(bool isCovered)
    {
        if (engine::Renderer* const renderer = engine::Renderer::Find())
            renderer->SetCovered(isCovered);
    }
};

const engine::Table WorldCover::kTable = engine::Describe<WorldCover, engine::Component>("WorldCover");

}
}
