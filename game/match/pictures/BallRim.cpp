#include "engine/scene/Object.h"
#include "park_view/marks/GroundShapes.h"

namespace match {
namespace {

// A ring around the ball that faces the camera and is hidden by nothing.
class BallRim final : public engine::ShapeRenderer {
public:
    void Shape(const engine::Camera& camera, engine::Mesh& mesh) const override
    {
        park_view::AddRing(mesh, {0, 0}, {_radius + _line, _line, _colour});
        for (engine::MeshVertex& vertex : mesh.Vertices) {
            vertex.Position = Transform().Position()
                + camera.Transform().Rotation() * glm::vec3(vertex.Position.x, vertex.Position.z, 0);
        }
    }

    const engine::Material& Look() const override
    {
        static const engine::Material look{.Blend = engine::Blend::Mixed, .Shines = true, .IsOnTop = true};
        return look;
    }

    static const engine::Table kTable;

private:
    float _radius = 0, _line = 0; // world units
    engine::Colour _colour;
};

const engine::Table BallRim::kTable = engine::Describe<BallRim, engine::ShapeRenderer>(
    "BallRim", {{"Radius", &BallRim::_radius}, {"Line", &BallRim::_line}, {"Colour", &BallRim::_colour}});

}
}
