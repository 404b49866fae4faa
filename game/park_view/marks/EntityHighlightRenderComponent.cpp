#include "engine/canvas/Image.h"
#include "engine/scene/Prefab.h"
#include "park_view/camera/CameraComponent.h"
#include "park_view/marks/HighlightMessages.h"
#include "ui/ViewModelBehavior.h"
#include "ui/over_world/MoveToGameObject.h"
#include "world/GameEntity.h"

#include <algorithm>
#include <cmath>

namespace park_view {
namespace {

constexpr float kDip = 22.5f; // All arrows dip by so many canvas units, once a second.

class EntityHighlightArrow final : public ui::MoveToGameObject {
public:
    engine::Handle<world::GameEntity> Entity;
    bool IsMovingEntity = false;
    float YOffset = 0;

    void RenewWorldPosition()
    {
        WorldPosition = {Entity->Spatial->X() + 0.5f, 0, Entity->Spatial->Y() + 0.5f};
        if (const world::CellSet& cells = Entity->Spatial->OccupiedCells(); cells.begin() != cells.end())
            cells.CalcBarycenter(WorldPosition.x, WorldPosition.z);
    }

    static const engine::Table kTable;

private:
    void OnAwake() override { _disableIfInvisble = true; }
    glm::vec2 GetScreenSpaceOffset() override
    {
        return MoveToGameObject::GetScreenSpaceOffset() + glm::vec2(0, YOffset * Scale());
    }

    // Offset and bounce grow with the zoom. That is 0 in the start view, where the arrows must still bounce.
    float Scale() override
    {
        return CameraComponent::Instance ? std::max(CameraComponent::Instance->Zoom(), 1.f) : 1;
    }

    glm::vec3 GetWorldPosition() override
    {
        if (Entity && IsMovingEntity)
            RenewWorldPosition();
        return WorldPosition;
    }
};

const engine::Table EntityHighlightArrow::kTable =
    engine::Describe<EntityHighlightArrow, ui::MoveToGameObject>("EntityHighlightArrow");

class EntityHighlightRenderComponent final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        On<ShowEntityHighlightArrowsMessage>([this](auto& message) {
            for (const engine::Handle<EntityHighlightArrow>& arrow : std::exchange(_visibleArrows, {}))
                arrow->GetObject().Destroy();
            ShowArrows("hasSpace", message.GoodEntities, _good, message);
            if (_showYellowArrows)
                ShowArrows("hasNoSpace", message.MedEntities, _medium, message);
            if (_showRedArrows)
                ShowArrows("notPossible", message.BadEntities, _bad, message);
        });
    }

    void ShowArrows(const char* name, const world::Entities& entities, const engine::Colour& colour,
        const ShowEntityHighlightArrowsMessage& message)
    {
        for (const engine::Handle<world::GameEntity>& entity : entities) {
            if (!entity)
                continue;
            engine::Object& object = engine::Instantiate(*_arrow, GetObject());
            object.Name = name;
            object.SetActive(true);
            object.Get<engine::Image>()->SetColour(colour);
            EntityHighlightArrow& arrow = *object.Get<EntityHighlightArrow>();
            arrow.Entity = entity;
            arrow.RootCanvasRectTransform = &engine::Rect::Of(GetObject());
            arrow.ManualOffsetX = message.Offset.x;
            arrow.ManualOffsetY = message.Offset.y;
            arrow.IsMovingEntity = message.MovingEntities;
            arrow.RenewWorldPosition();
            _visibleArrows.emplace_back(&arrow);
        }
    }

    void LateUpdate(float seconds) override
    {
        _phase = std::fmod(_phase + seconds, 1.f);
        for (const engine::Handle<EntityHighlightArrow>& arrow : _visibleArrows) {
            arrow->YOffset = -4 * kDip * _phase * (1 - _phase);
            arrow->UpdatePosition();
        }
    }

    engine::Handle<engine::Object> _arrow; // the template
    engine::Colour _good, _medium, _bad;
    bool _showYellowArrows = true, _showRedArrows = true; // for the medium and the bad entities
    std::vector<engine::Handle<EntityHighlightArrow>> _visibleArrows;
    float _phase = 0;
};

const engine::Table EntityHighlightRenderComponent::kTable =
    engine::Describe<EntityHighlightRenderComponent, ui::ViewModelBehavior>("EntityHighlightRenderComponent",
        {
            {"Arrow", &EntityHighlightRenderComponent::_arrow},
            {"Good", &EntityHighlightRenderComponent::_good},
            {"Medium", &EntityHighlightRenderComponent::_medium},
            {"Bad", &EntityHighlightRenderComponent::_bad},
            {"ShowYellowArrows", &EntityHighlightRenderComponent::_showYellowArrows},
            {"ShowRedArrows", &EntityHighlightRenderComponent::_showRedArrows},
        });

}
}
