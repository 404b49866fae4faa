#pragma once

#include "engine/base/Asset.h"
#include "engine/draw/GpuSlot.h"
#include "engine/draw/Texture.h"
#include "engine/draw/Version.h"

#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace engine {

struct MeshVertex {
    glm::vec3 Position{0};
    glm::vec3 Normal{0, 1, 0};
    glm::vec2 Texture{0}; // from the top left
    Pixel Colour{255, 255, 255, 255};
    std::array<uint8_t, 4> Joints{}, Weights{}; // weights sum up to 255; all 0: not skinned
    uint32_t Part = 0; // index into Mesh::Parts
};

// A box along the axes.
struct Bounds {
    glm::vec3 Least{0}, Most{0};

    glm::vec3 Centre() const { return (Least + Most) * 0.5f; }
    glm::vec3 Size() const { return Most - Least; }
    void Include(const glm::vec3& point);
    Bounds Moved(const glm::mat4& by) const; // the box around the moved one
};

constexpr size_t kMostParts = 16, kMostJoints = 128; // of one mesh

// Triangles in space, made by a model or at run time; counter-clockwise from the front.
class Mesh {
public:
    std::vector<MeshVertex> Vertices;
    std::vector<uint32_t> Indices;
    // The materials' colours that vertices name with Part: "_ColorShirt", ...
    std::vector<std::string> Parts;
    std::vector<glm::mat4> ToJoint; // from the mesh at rest to each joint; only of skinned ones

    // "box", "ball", "plane" (lying), "disc" (lying) and "column", each one unit large around the origin;
    // else the first mesh of the model of that name.
    static Ref<Mesh> Load(const std::string& name);
    static bool Exists(const std::string& name);

    void AddTriangle(uint32_t a, uint32_t b, uint32_t c) { Indices.insert(Indices.end(), {a, b, c}); }
    void Clear();
    // Call it after each change: only then is the mesh sent to the card again.
    void Changed() { _version = NewVersion(); }

    const engine::Bounds& Bounds() const;
    uint64_t Version() const { return _version; }

private:
    friend class MeshCard;

    uint64_t _version = NewVersion();
    mutable uint64_t _measured = 0; // the version whose bounds are known
    mutable engine::Bounds _bounds;
    mutable GpuSlot _card;
};

}
