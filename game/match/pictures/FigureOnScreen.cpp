#include "match/pictures/FigureOnScreen.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/scene/Object.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "park_view/entities/MeshRenderModule.h"
#include "ui/over_world/WorldGUIUtils.h"
#include "world/GameEntity.h"

#include <algorithm>

namespace match {
namespace {

// Returns how high he reaches as he stands, with a little rim above his hair.
float HeightOf(const BasePlayerDataProvider& piece)
{
    constexpr float kRim = 0.1f;
    float height = 0;
    if (const auto model = park_view::ModelOf(*piece.Owner())) {
        for (const engine::SkinnedMeshRenderer* const part :
            model->GetAllBelow<engine::SkinnedMeshRenderer>())
            height = std::max(height, part->MeshRenderer::Bounds().Most.y + kRim);
    }
    return height;
}

}

engine::Box FigureOnScreen(const BasePlayerDataProvider& piece)
{
    constexpr float kHeadRadius = 0.5f;
    const float height = HeightOf(piece);
    const auto ring = static_cast<float>(PlayerCatchRadius + BallOffsetY);
    const engine::Camera& camera = ui::WorldGUIUtils::MainCamera();
    const glm::vec3 feet = ToWorld(piece.Position());

    glm::vec2 least = camera.WorldToScreen(feet), most = least;
    for (const glm::vec3& offset : {glm::vec3(ring, 0, 0), glm::vec3(-ring, 0, 0), glm::vec3(0, 0, ring),
             glm::vec3(0, 0, -ring), glm::vec3(0, height, kHeadRadius), glm::vec3(0, height, -kHeadRadius)}) {
        const glm::vec2 pixel = camera.WorldToScreen(feet + offset);
        least = glm::min(least, pixel);
        most = glm::max(most, pixel);
    }
    return engine::Box::At(least, most - least);
}

}
