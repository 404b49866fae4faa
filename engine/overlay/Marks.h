#pragma once

#include "engine/base/Colour.h"
#include "engine/draw/MeshRenderer.h"

#include <string>

namespace engine {

// Shapes in the world for developers, in front of everything. Each lasts one frame and is seen while the
// overlay is shown.
namespace marks {

void SetColour(const Colour& colour); // of those that follow in this frame
void Box(const Bounds& box); // solid
void WireBox(const Bounds& box);
void Ray(const glm::vec3& from, const glm::vec3& way);
void WireBall(const glm::vec3& centre, float radius);
void Icon(const glm::vec3& place, const std::string& sprite);

}

class MarksRenderer : public ShapeRenderer {
public:
    void Shape(const Camera& camera, Mesh& mesh) const override;
    const Material& Look() const override;

    static const Table kTable;
};

class IconMarksRenderer : public ShapeRenderer {
public:
    void Shape(const Camera& camera, Mesh& mesh) const override;
    const Material& Look() const override;

    static const Table kTable;

private:
    mutable Material _look;
};

}
