#include "ui/over_world/MoveToGameObject.h"

#include "engine/scene/Object.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <glm/common.hpp>

#include <utility>

namespace ui {

const engine::Table MoveToGameObject::kTable =
    engine::Describe<MoveToGameObject, engine::Component>("MoveToGameObject",
        {
            {"ManualOffsetX", &MoveToGameObject::ManualOffsetX},
            {"ManualOffsetY", &MoveToGameObject::ManualOffsetY},
            {"DoKeepInBounds", &MoveToGameObject::DoKeepInBounds},
            {"BoundsXBorder", &MoveToGameObject::BoundsXBorder},
            {"BoundsYBorder", &MoveToGameObject::BoundsYBorder},
        });

void MoveToGameObject::UpdatePosition(Force force)
{
    engine::Rect& rect = engine::Rect::Of(GetObject());
    const glm::vec2 size =
        RootCanvasRectTransform ? RootCanvasRectTransform->Size() : engine::Handle(rect.Canvas())->Size();
    const glm::vec3 viewport = WorldGUIUtils::MainCamera().WorldToViewport(GetWorldPosition());
    glm::vec2 position = glm::vec2(viewport) * size + GetScreenSpaceOffset();
    if (DoKeepInBounds) {
        const glm::vec2 border = glm::max(glm::vec2(BoundsXBorder, BoundsYBorder) * Scale(), glm::vec2(1));
        position = glm::min(glm::max(position, border), size - border);
    }

    const bool isInside = position.x > 0 && position.x < size.x && position.y > 0 && position.y < size.y;
    const bool hasCrossed = std::exchange(_isInside, isInside) != isInside;
    if (_disableIfInvisble && (hasCrossed || force == Force::Yes))
        GetObject().SetActive(isInside);
    if (!isInside)
        return;
    rect.SetPosition(position);
    if (const glm::vec3 scale(_doScale ? Scale() : 1); _doScale && scale != Transform().LocalScale())
        Transform().SetLocalScale(scale);
}

}
