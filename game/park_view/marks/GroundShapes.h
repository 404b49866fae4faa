#pragma once

#include "engine/draw/MeshRenderer.h"
#include "geometry/Rectangle2D.h"

#include <optional>
#include <vector>

// Flat marks that lie just above the grass. Points on the ground are given as world x and z. Shapes that are
// added later lie over earlier ones, and all have soft edges.
namespace park_view {

inline glm::vec2 OnGround(const glm::vec3& point) { return {point.x, point.z}; }

struct GroundCorner {
    glm::vec2 Place;
    engine::Colour Colour;
};

// The first corner must see all the others.
void AddPolygon(engine::Mesh& mesh, const std::vector<GroundCorner>& corners);

struct RingLook {
    float Radius = 1;
    float Line = 0.1f;
    engine::Colour Colour;
    engine::Colour Fill{0, 0, 0, 0};
};

// What would lie outside of `within` is drawn along its border.
void AddRing(engine::Mesh& mesh, const glm::vec2& middle, const RingLook& look,
    const std::optional<geometry::Rectangle2D>& within = {});

struct ArrowLook {
    float Width = 0.5f;
    float Head = 1.4f; // as long as it is wide
    float StartGap = 0, EndGap = 0; // They leave room for what stands at the two ends.
    engine::Colour Colour;
    engine::Colour Edge{0, 0, 0, 0};

    static const engine::Table kTable;
};

void AddArrow(engine::Mesh& mesh, const glm::vec2& from, const glm::vec2& to, const ArrowLook& look);

// Base of the components that draw such marks.
class GroundMark : public engine::ShapeRenderer {
public:
    const engine::Material& Look() const override;

    static const engine::Table kTable;
};

// A ring around its object.
class GroundRing final : public GroundMark, public RingLook {
public:
    void Shape(const engine::Camera&, engine::Mesh& mesh) const override;

    static const engine::Table kTable;
};

}
