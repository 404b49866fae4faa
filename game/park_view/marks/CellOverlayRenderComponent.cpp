/*
 * Gathers what the messages announce and shapes it into one mesh when a picture is drawn. The
 * handlers only store or drop records, and the shaping only reads them, so a message shows its
 * effect the next time the mesh is shaped. Arrows and the impact zone are held by reference, and a
 * change to their records shows without a new message. The cone, the range and the cells are
 * copies, which have to be sent again to change. All marks share one material, which depends on
 * the cells that are present.
 */
#include "engine/draw/LineRenderer.h"
#include "engine/scene/Object.h"
#include "park_view/marks/AimingCone.h"
#include "park_view/marks/OverlayMessages.h"
#include "park_view/placing/PlacingMessages.h"

#include <glm/gtc/constants.hpp>

#include <algorithm>
#include <cmath>

namespace park_view {
namespace {

void AddCellMarkers(engine::Mesh& mesh, const world::CellSet& cells, const engine::Colour& colour)
{
    // The marker of cell (3, 4) reaches from 3.07 to 3.93 in x, so 0.14 stays free between
    // neighbours.
    constexpr float kNear = 0.07f, kFar = 1 - kNear; // A gap parts each cell from the next.
    for (const world::Cell cell : cells) {
        const auto at = [&](float x, float y) {
            return GroundCorner{glm::vec2(cell.X(), cell.Y()) + glm::vec2(x, y), colour};
        };
        AddPolygon(mesh, {at(kNear, kNear), at(kFar, kNear), at(kFar, kFar), at(kNear, kFar)});
    }
}

// Draws the plan of a turn on the grass, and the cells of what is being built. The marks are shaped anew for
// each picture, from the records that their previews keep, so they never lag behind the pointer.
class CellOverlayRenderComponent final : public GroundMark {
public:
    // The order of the calls is the order of the triangles in the mesh: cells come first, and
    // arrows and the flight of the ball come after the areas they cross.
    void Shape(const engine::Camera& camera, engine::Mesh& mesh) const override
    {
        AddCellMarkers(mesh, _validCells, _validColour);
        AddCellMarkers(mesh, _neutralCells, _neutralColour);
        AddCellMarkers(mesh, _invalidCells, _invalidColour);
        if (_range)
            AddRing(mesh, OnGround(_range->Position), {_range->Radius, 0.1f, _rangeLine, _rangeFill},
                _range->Within);
        if (_cone)
            AddPolygon(mesh, ShapeCone(*_cone));
        for (const engine::Ref<PlayerArrow>& arrow : _arrows)
            AddArrow(mesh, OnGround(arrow->Position), OnGround(arrow->Target),
                arrow->MoveArrow ? _moveArrow : _ballArrow);
        if (_impactZone)
            AddImpactZone(camera, mesh);
    }

    // Cells are seen through the model that stands on them.
    const engine::Material& Look() const override
    {
        static const engine::Material onTop{.Blend = engine::Blend::Mixed, .Shines = true, .IsOnTop = true};
        // Neutral cells alone do not switch the material. Once a valid or invalid cell is there,
        // the other marks are drawn on top as well, since they are in the same mesh.
        return _validCells.Count() + _invalidCells.Count() > 0 ? onTop : GroundMark::Look();
    }

    static const engine::Table kTable;

private:
    void Created() override
    {
        // An arrow that is shown again is not added twice, or its bands would be blended over
        // themselves. The reference must not be null, because shaping reads through it.
        On<ShowArrowMessage>([this](auto& message) {
            if (std::ranges::find(_arrows, message.Arrow) == _arrows.end())
                _arrows.push_back(message.Arrow);
        });
        On<HideArrowMessage>([this](auto& message) { std::erase(_arrows, message.Arrow); });
        On<HideAllArrowsMessage>([this](auto&) { _arrows.clear(); });
        // A null zone hides the mark just as the hide message does.
        On<ShowImpactZoneMessage>([this](auto& message) { _impactZone = message.Zone; });
        On<HideImpactZoneMessage>([this](auto&) { _impactZone = nullptr; });
        On<ShowConeMessage>([this](auto& message) { _cone = message; });
        On<HideConeMessage>([this](auto&) { _cone.reset(); });
        On<ShowRangeMessage>([this](auto& message) { _range = message; });
        On<HideRangeMessage>([this](auto&) { _range.reset(); });
        // The new set replaces the old one, so an empty set takes the markers away.
        On<ShowValidCellsMessage>([this](auto& message) { _validCells = message.Cells; });
        On<ShowNeutralCellsMessage>([this](auto& message) { _neutralCells = message.Cells; });
        // Invalid cells add up over several messages unless one asks to drop the old ones: two
        // cells and then a third make three.
        On<ShowInvalidCellsMessage>([this](auto& message) {
            if (message.HideOld)
                _invalidCells.Clear();
            _invalidCells.Merge(message.Cells);
        });
        // Only the named cells go, and those from other messages stay.
        On<HideInvalidCellsMessage>([this](auto& message) {
            for (const world::Cell cell : message.Cells)
                _invalidCells.Remove(cell);
        });
    }

    template <class M, class H>
    void On(H handler)
    {
        // The handlers capture this component, so their subscriptions are kept as its members and
        // end with it.
        _tokens.push_back(core::EnsuredService<core::IMessageBus>()->Subscribe<M>(handler));
    }

    // A ring where the ball may land, and its way there: half a sine wave, 5 high for a kick of the full
    // range.
    void AddImpactZone(const engine::Camera& camera, engine::Mesh& mesh) const
    {
        constexpr int kPoints = 16;
        const ImpactZoneData& zone = *_impactZone;
        engine::Colour fill = _ballArrow.Colour;
        fill.A = 0.25f;
        // The ring has half the zone's radius but never less than 0.6: a radius of 3 gives 1.5,
        // and one of 1 gives 0.6.
        AddRing(
            mesh, OnGround(zone.Target), {std::max(zone.Radius / 2, 0.6f), 0.14f, _ballArrow.Colour, fill});

        // A kick over 10 with a greatest distance of 20 rises 2.5. The greatest distance must not
        // be zero.
        const float height = glm::distance(zone.Source, zone.Target) * 5 / zone.MaxDistance;
        std::vector<glm::vec3> points;
        for (int i = 0; i < kPoints; ++i) {
            // Dividing by one less than the count puts the first point on the source and the last
            // on the target.
            const float share = static_cast<float>(i) / (kPoints - 1);
            points.push_back(glm::mix(zone.Source, zone.Target, share));
            // This replaces the height of both ends, so the path starts and lands at 0.1, just
            // above the ground.
            points.back().y = 0.1f + height * std::sin(share * glm::pi<float>());
        }
        // The result is at right angles to the path and to the line of sight, so the band turns
        // its flat side to the camera wherever that stands.
        const auto facing = [&](const glm::vec3& point, const glm::vec3& way) {
            return glm::normalize(glm::cross(way, camera.Transform().Position() - point));
        };
        // The wider band goes in first and the narrower one over it, which leaves an edge on both
        // sides.
        engine::AddBand(
            mesh, points, glm::vec2(_ballArrow.Width + 0.2f), _ballArrow.Edge, _ballArrow.Edge, facing);
        engine::AddBand(
            mesh, points, glm::vec2(_ballArrow.Width), _ballArrow.Colour, _ballArrow.Colour, facing);
    }

    // The look of the ball's arrow also gives the impact zone its colours and the width of its
    // path.
    ArrowLook _moveArrow, _ballArrow;
    engine::Colour _rangeLine, _rangeFill;
    engine::Colour _validColour, _neutralColour, _invalidColour;
    world::CellSet _validCells, _neutralCells, _invalidCells;

    std::vector<engine::Ref<PlayerArrow>> _arrows;
    std::optional<ShowConeMessage> _cone;
    engine::Ref<ImpactZoneData> _impactZone;
    std::optional<ShowRangeMessage> _range;
    // Members are destroyed from the last to the first, so the subscriptions go before the records
    // that their handlers write to.
    std::vector<engine::Subscription> _tokens;
};

const engine::Table CellOverlayRenderComponent::kTable =
    engine::Describe<CellOverlayRenderComponent, GroundMark>("CellOverlayRenderComponent",
        {
            {"MoveArrow", &CellOverlayRenderComponent::_moveArrow},
            {"BallArrow", &CellOverlayRenderComponent::_ballArrow},
            {"RangeLine", &CellOverlayRenderComponent::_rangeLine},
            {"RangeFill", &CellOverlayRenderComponent::_rangeFill},
            {"ValidCell", &CellOverlayRenderComponent::_validColour},
            {"NeutralCell", &CellOverlayRenderComponent::_neutralColour},
            {"InvalidCell", &CellOverlayRenderComponent::_invalidColour},
        });

}
}
