#include "match/pictures/FigureOnScreen.h"

#include "match/pieces/PlayerBehaviourModule.h"
#include "ui/over_world/WorldGUIUtils.h"

namespace match {

engine::Box FigureOnScreen(const BasePlayerDataProvider& piece)
{
    constexpr float kHeight = 2.4f, kHeadRadius = 0.45f;
    const auto ring = static_cast<float>(PlayerCatchRadius + BallOffsetY);
    const engine::Camera& camera = ui::WorldGUIUtils::MainCamera();
    const glm::vec3 feet = ToWorld(piece.Position());

    glm::vec2 least = camera.WorldToScreen(feet), most = least;
    for (const glm::vec3& offset :
        {glm::vec3(ring, 0, 0), glm::vec3(-ring, 0, 0), glm::vec3(0, 0, ring), glm::vec3(0, 0, -ring),
            glm::vec3(0, kHeight, kHeadRadius), glm::vec3(0, kHeight, -kHeadRadius)}) {
        const glm::vec2 pixel = camera.WorldToScreen(feet + offset);
        least = glm::min(least, pixel);
        most = glm::max(most, pixel);
    }
    return engine::Box::At(least, most - least);
}

}
