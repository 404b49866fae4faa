#include "engine/draw/Mesh.h"

#include "engine/draw/AssetCache.h"
#include "engine/draw/Model.h"

#include <glm/gtc/constants.hpp>

#include <cmath>

namespace engine {
namespace {

// A side of a box, or a plane: four corners around `centre`.
void AddSquare(Mesh& mesh, const glm::vec3& centre, const glm::vec3& right, const glm::vec3& up)
{
    const auto first = static_cast<uint32_t>(mesh.Vertices.size());
    const glm::vec3 normal = glm::normalize(glm::cross(up, right));
    for (const glm::vec2 corner : {glm::vec2(0, 1), glm::vec2(1, 1), glm::vec2(1, 0), glm::vec2(0, 0)})
        mesh.Vertices.push_back(
            {centre + right * (corner.x - 0.5f) + up * (0.5f - corner.y), normal, corner});
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first, first + 2, first + 3);
}

void MakeBox(Mesh& mesh)
{
    const glm::vec3 x(1, 0, 0), y(0, 1, 0), z(0, 0, 1);
    AddSquare(mesh, -z * 0.5f, x, y);
    AddSquare(mesh, z * 0.5f, -x, y);
    AddSquare(mesh, x * 0.5f, z, y);
    AddSquare(mesh, -x * 0.5f, -z, y);
    AddSquare(mesh, y * 0.5f, x, z);
    AddSquare(mesh, -y * 0.5f, x, -z);
}

// Rings of points from the top to the bottom, each at a height with a radius and a normal that leans up.
struct Ring {
    float Height, Radius, Lean;
};

void MakeRound(Mesh& mesh, const std::vector<Ring>& rings)
{
    constexpr uint32_t kSides = 24;
    for (size_t ring = 0; ring < rings.size(); ++ring) {
        for (uint32_t side = 0; side <= kSides; ++side) {
            const float turn = glm::two_pi<float>() * static_cast<float>(side) / kSides;
            const glm::vec3 out(std::sin(turn), 0, -std::cos(turn));
            const float lean = rings[ring].Lean;
            const glm::vec3 normal = out * std::sqrt(1 - lean * lean) + glm::vec3(0, lean, 0);
            mesh.Vertices.push_back({out * rings[ring].Radius + glm::vec3(0, rings[ring].Height, 0), normal,
                {static_cast<float>(side) / kSides,
                    static_cast<float>(ring) / static_cast<float>(rings.size() - 1)}});
            if (ring == 0 || side == 0)
                continue;
            const auto here = static_cast<uint32_t>(mesh.Vertices.size()) - 1, above = here - kSides - 1;
            mesh.AddTriangle(above - 1, here - 1, here);
            mesh.AddTriangle(above - 1, here, above);
        }
    }
}

void MakeBall(Mesh& mesh)
{
    constexpr int kRings = 12;
    std::vector<Ring> rings;
    for (int ring = 0; ring <= kRings; ++ring) {
        const float turn = glm::pi<float>() * static_cast<float>(ring) / kRings;
        rings.push_back({std::cos(turn) / 2, std::sin(turn) / 2, std::cos(turn)});
    }
    MakeRound(mesh, rings);
}

const struct {
    const char* name;
    void (*make)(Mesh&);
} kShapes[] = {
    {"box", &MakeBox},
    {"ball", &MakeBall},
    {"plane",
        [](Mesh& mesh) {
            AddSquare(mesh, {0, 0, 0}, {1, 0, 0}, {0, 0, 1});
        }},
    {"disc",
        [](Mesh& mesh) {
            MakeRound(mesh, {{0, 0, 1}, {0, 0.5f, 1}});
        }},
    {"column",
        [](Mesh& mesh) {
            MakeRound(mesh,
                {{0.5f, 0, 1}, {0.5f, 0.5f, 1}, {0.5f, 0.5f, 0}, {-0.5f, 0.5f, 0}, {-0.5f, 0.5f, -1},
                    {-0.5f, 0, -1}});
        }},
};

}

void Bounds::Include(const glm::vec3& point)
{
    Least = glm::min(Least, point);
    Most = glm::max(Most, point);
}

Bounds Bounds::Moved(const glm::mat4& by) const
{
    const glm::vec3 centre = glm::vec3(by * glm::vec4(Centre(), 1));
    const glm::vec3 half = Size() * 0.5f;
    const glm::vec3 reach = glm::abs(glm::vec3(by[0])) * half.x + glm::abs(glm::vec3(by[1])) * half.y
        + glm::abs(glm::vec3(by[2])) * half.z;
    return {centre - reach, centre + reach};
}

Ref<Mesh> Mesh::Load(const std::string& name)
{
    static AssetCache<Mesh> shapes;
    for (const auto& shape : kShapes) {
        if (name != shape.name)
            continue;
        return shapes.Get(name, [&] {
            const Ref<Mesh> mesh = MakeRef<Mesh>();
            shape.make(*mesh);
            return mesh;
        });
    }
    const Ref<Model> model = Model::Load(name);
    return model ? model->FirstMesh() : Ref<Mesh>();
}

bool Mesh::Exists(const std::string& name)
{
    for (const auto& shape : kShapes) {
        if (name == shape.name)
            return true;
    }
    return Model::Exists(name);
}

void Mesh::Clear()
{
    Vertices.clear();
    Indices.clear();
    Changed();
}

const Bounds& Mesh::Bounds() const
{
    if (_measured != _version) {
        _bounds =
            Vertices.empty() ? engine::Bounds() : engine::Bounds{Vertices[0].Position, Vertices[0].Position};
        for (const MeshVertex& vertex : Vertices)
            _bounds.Include(vertex.Position);
        _measured = _version;
    }
    return _bounds;
}

}
