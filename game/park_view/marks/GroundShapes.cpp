#include "park_view/marks/GroundShapes.h"

#include "engine/scene/Object.h"

#include <glm/gtc/constants.hpp>

#include <algorithm>
#include <array>
#include <cmath>

namespace park_view {
namespace {

constexpr float kHeight = 0.025f;
constexpr float kSoftness = 0.05f; // about one pixel, from the camera of the match

engine::Pixel Clear(engine::Pixel colour) { return {colour.R, colour.G, colour.B, 0}; }

void AddVertex(engine::Mesh& mesh, const glm::vec2& place, engine::Pixel colour)
{
    mesh.Vertices.push_back({{place.x, kHeight, place.y}, {0, 1, 0}, {0, 0}, colour});
}

void AddQuad(engine::Mesh& mesh, uint32_t a, uint32_t b, uint32_t c, uint32_t d)
{
    mesh.Indices.insert(mesh.Indices.end(), {a, b, c, a, c, d});
}

// Returns the outline moved outwards by this distance.
std::vector<GroundCorner> Grown(const std::vector<GroundCorner>& corners, float distance)
{
    const size_t count = corners.size();
    float area = 0;
    for (size_t i = 0; i < count; ++i) {
        const glm::vec2 a = corners[i].Place - corners[0].Place,
                        b = corners[(i + 1) % count].Place - corners[0].Place;
        area += a.x * b.y - a.y * b.x;
    }
    const auto outwards = [&](size_t edge) {
        const glm::vec2 way = corners[(edge + 1) % count].Place - corners[edge].Place;
        return glm::vec2(way.y, -way.x) * std::copysign(1 / std::max(glm::length(way), 1e-4f), area);
    };
    std::vector<GroundCorner> grown = corners;
    for (size_t i = 0; i < count; ++i) {
        const glm::vec2 before = outwards((i + count - 1) % count), after = outwards(i);
        grown[i].Place += (before + after) * (distance / std::max(1 + glm::dot(before, after), 0.3f));
    }
    return grown;
}

}

void AddPolygon(engine::Mesh& mesh, const std::vector<GroundCorner>& corners)
{
    const auto first = static_cast<uint32_t>(mesh.Vertices.size());
    const auto count = static_cast<uint32_t>(corners.size());
    for (const GroundCorner& corner : corners)
        AddVertex(mesh, corner.Place, engine::ToPixel(corner.Colour));
    for (const GroundCorner& corner : Grown(corners, kSoftness))
        AddVertex(mesh, corner.Place, Clear(engine::ToPixel(corner.Colour)));
    for (uint32_t i = 0; i < count; ++i) {
        const uint32_t here = first + i, next = first + (i + 1) % count;
        if (i > 0 && i + 1 < count)
            mesh.AddTriangle(first, here, next);
        AddQuad(mesh, here, next, next + count, here + count);
    }
}

void AddRing(engine::Mesh& mesh, const glm::vec2& middle, const RingLook& look,
    const std::optional<geometry::Rectangle2D>& within)
{
    const engine::Pixel line = engine::ToPixel(look.Colour);
    const engine::Pixel fill = look.Fill.A > 0 ? engine::ToPixel(look.Fill) : Clear(line);
    const std::array<std::pair<float, engine::Pixel>, 4> circles{
        {{look.Line + kSoftness, fill}, {look.Line, line}, {0, line}, {-kSoftness, Clear(line)}}};
    const auto inside = [&](const glm::vec2& point, float inset) {
        if (!within)
            return point;
        const geometry::Vector2D snapped = within->Expanded(-inset).Snapped({point.x, point.y});
        return glm::vec2(snapped.X, snapped.Y);
    };

    const auto steps = static_cast<uint32_t>(std::clamp(look.Radius * 12 + 12, 24.f, 128.f));
    const auto centre = static_cast<uint32_t>(mesh.Vertices.size());
    AddVertex(mesh, inside(middle, look.Line + kSoftness), fill);
    for (uint32_t step = 0; step < steps; ++step) {
        const float angle = glm::two_pi<float>() * static_cast<float>(step) / static_cast<float>(steps);
        const glm::vec2 way(std::cos(angle), std::sin(angle));
        for (const auto& [inset, colour] : circles)
            AddVertex(mesh, inside(middle + way * std::max(look.Radius - inset, 0.f), inset), colour);

        const uint32_t here = centre + 1 + 4 * step, next = centre + 1 + 4 * ((step + 1) % steps);
        if (fill.A > 0)
            mesh.AddTriangle(centre, here, next);
        for (uint32_t i = 0; i < 3; ++i)
            AddQuad(mesh, here + i, next + i, next + i + 1, here + i + 1);
    }
}

void AddArrow(engine::Mesh& mesh, const glm::vec2& from, const glm::vec2& to, const ArrowLook& look)
{
    const float distance = glm::distance(from, to);
    const float length = distance - look.StartGap - look.EndGap;
    if (length < 0.2f)
        return;
    const glm::vec2 ahead = (to - from) / distance, side(ahead.y, -ahead.x);
    const float size = std::min(1.f, length / (1.3f * look.Head)); // A short arrow is a small one.
    const glm::vec2 tail = from + ahead * look.StartGap, tip = tail + ahead * length;
    const glm::vec2 neck = tip - ahead * (look.Head * size);
    const glm::vec2 shaft = side * (look.Width * size / 2), barb = side * (look.Head * size / 2);

    std::vector<GroundCorner> outline;
    for (const glm::vec2& place :
        {tip, neck + barb, neck + shaft, tail + shaft, tail - shaft, neck - shaft, neck - barb})
        outline.push_back({place, look.Colour});
    if (look.Edge.A > 0) {
        std::vector<GroundCorner> edge = Grown(outline, 0.1f);
        for (GroundCorner& corner : edge)
            corner.Colour = look.Edge;
        AddPolygon(mesh, edge);
    }
    AddPolygon(mesh, outline);
}

const engine::Table ArrowLook::kTable = engine::Describe<ArrowLook>("ArrowLook",
    {
        {"Width", &ArrowLook::Width},
        {"Head", &ArrowLook::Head},
        {"StartGap", &ArrowLook::StartGap},
        {"EndGap", &ArrowLook::EndGap},
        {"Colour", &ArrowLook::Colour},
        {"Edge", &ArrowLook::Edge},
    });

const engine::Table GroundMark::kTable = engine::Describe<GroundMark, engine::ShapeRenderer>("GroundMark");

const engine::Material& GroundMark::Look() const
{
    static const engine::Material look{.Blend = engine::Blend::Mixed, .Shines = true};
    return look;
}

const engine::Table GroundRing::kTable = engine::Describe<GroundRing, GroundMark>("GroundRing",
    {
        {"Radius", &GroundRing::Radius},
        {"Line", &GroundRing::Line},
        {"Colour", &GroundRing::Colour},
        {"Fill", &GroundRing::Fill},
    });

void GroundRing::Shape(const engine::Camera&, engine::Mesh& mesh) const
{
    AddRing(mesh, OnGround(Transform().Position()), *this);
}

}
