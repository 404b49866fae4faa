/*
 * Draws a line as a flat band of triangles. Shape brings the points to world space and picks the
 * direction in which the band widens, AddBand builds the vertices, and Look supplies the material.
 */
#include "engine/draw/LineRenderer.h"

#include "engine/scene/Object.h"

#include <algorithm>

namespace engine {

const Table LineRenderer::kTable = Describe<LineRenderer, ShapeRenderer>("LineRenderer",
    {
        {"Points", &LineRenderer::Points},
        {"StartWidth", &LineRenderer::StartWidth},
        {"EndWidth", &LineRenderer::EndWidth},
        {"StartColour", &LineRenderer::StartColour},
        {"EndColour", &LineRenderer::EndColour},
        {"IsClosed", &LineRenderer::IsClosed},
        {"Facing", &LineRenderer::Facing},
        {"Material", &LineRenderer::Material},
    });

// Places two vertices at every point, half a width to either side, and joins each pair to the one
// before. `side` gets a point and the way through it; only the direction of its result counts. One
// point alone yields no triangle.
void AddBand(Mesh& mesh, const std::vector<glm::vec3>& points, const glm::vec2& widths, const Colour& start,
    const Colour& end, const std::function<glm::vec3(const glm::vec3&, const glm::vec3&)>& side)
{
    const size_t count = points.size();
    // First and last point of a ring take the same neighbours, so the seam closes without a kink:
    // of 5 points, both use points 3 and 1.
    const bool isRing = count > 2 && points.front() == points.back();
    for (size_t i = 0; i < count; ++i) {
        const glm::vec3& before = points[i > 0 ? i - 1 : isRing ? count - 2 : 0];
        const glm::vec3& after = points[i + 1 < count ? i + 1 : isRing ? 1 : i];
        // Counts points, not distance: the second of 5 is at 0.25 however far away it lies.
        const float share = count > 1 ? static_cast<float>(i) / static_cast<float>(count - 1) : 0;
        const glm::vec3 across = side(points[i], after - before);
        const float length = glm::length(across);
        // Without a direction the band shrinks to the point itself instead of dividing by zero.
        const glm::vec3 half =
            length > 0 ? across / length * glm::mix(widths.x, widths.y, share) * 0.5f : across;
        const Pixel colour = ToPixel(Mixed(start, end, share));
        mesh.Vertices.push_back({points[i] - half, {0, 1, 0}, {share, 0}, colour});
        mesh.Vertices.push_back({points[i] + half, {0, 1, 0}, {share, 1}, colour});
        if (i == 0)
            continue;
        // Counted from the mesh's end, so bands can be added to a filled mesh. In an empty one the
        // first piece gives 0, 1, 2 and 1, 3, 2.
        const auto last = static_cast<uint32_t>(mesh.Vertices.size()) - 1;
        mesh.AddTriangle(last - 3, last - 2, last - 1);
        mesh.AddTriangle(last - 2, last, last - 1);
    }
}

void LineRenderer::Shape(const Camera& camera, Mesh& mesh) const
{
    std::vector<glm::vec3> points;
    for (const glm::vec3& point : Points)
        points.push_back(Transform().PointToWorld(point));
    // The exact copy is what AddBand recognises as a ring.
    if (IsClosed && points.size() > 2)
        points.push_back(points.front());
    const glm::vec3 eye = camera.Transform().Position(), up = Transform().Rotation() * glm::vec3(0, 1, 0);
    AddBand(mesh, points, {StartWidth, EndWidth}, StartColour, EndColour,
        [&](const glm::vec3& point, const glm::vec3& way) {
            return glm::cross(way, Facing == LineFacing::Up ? up : eye - point);
        });
}

const Material& LineRenderer::Look() const
{
    static const Ref<engine::Material> plain = [] {
        const Ref<engine::Material> material = MakeRef<engine::Material>();
        material->Blend = Blend::Mixed;
        material->Shines = true;
        return material;
    }();
    return Material.Get() ? *Material : *plain;
}

}
