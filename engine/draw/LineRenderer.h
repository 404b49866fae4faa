#pragma once

#include "engine/draw/MeshRenderer.h"

#include <vector>

namespace engine {

NAMED_ENUM(LineFacing, Camera, Up)

// A band through points.
class LineRenderer : public ShapeRenderer {
public:
    std::vector<glm::vec3> Points; // in the object's space
    float StartWidth = 0.1f, EndWidth = 0.1f;
    Colour StartColour, EndColour;
    bool IsClosed = false;
    LineFacing Facing = LineFacing::Camera; // Up: it lies on the ground
    Asset<engine::Material> Material; // its texture runs along the line

    void Shape(const Camera& camera, Mesh& mesh) const override;
    const engine::Material& Look() const override;

    static const Table kTable;
};

// Adds a band from point to point to the mesh; `side` tells, for a point and the way there, where its width
// goes.
void AddBand(Mesh& mesh, const std::vector<glm::vec3>& points, const glm::vec2& widths, const Colour& start,
    const Colour& end, const std::function<glm::vec3(const glm::vec3& point, const glm::vec3& way)>& side);

}
