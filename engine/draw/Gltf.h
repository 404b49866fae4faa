#pragma once

#include "engine/base/Ref.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A glTF 2.0 binary file as plain data: what models are made of and what clips are read from. Indices are
// those of the file; -1 means none.
struct Gltf {
    struct Node {
        std::string Name;
        int Parent = -1;
        std::vector<int> Children;
        glm::vec3 Position{0};
        glm::quat Rotation{1, 0, 0, 0};
        glm::vec3 Scale{1};
        int Mesh = -1, Skin = -1;
    };

    struct Material {
        std::string Name;
        glm::vec4 Colour{1};
        int Image = -1;
        bool Blends = false; // lets through what is behind it
        bool Shines = false; // not lit
    };

    // Lists are as long as Positions, or empty.
    struct Primitive {
        int Material = -1;
        std::vector<glm::vec3> Positions, Normals;
        std::vector<glm::vec2> Textures; // from the top left
        std::vector<glm::vec4> Colours;
        std::vector<glm::vec4> Joints, Weights; // four each; joints index Skin::Joints
        std::vector<uint32_t> Indices; // three a triangle
    };

    struct Mesh {
        std::string Name;
        std::vector<Primitive> Primitives;
    };

    struct Skin {
        std::vector<int> Joints; // nodes
        std::vector<glm::mat4> ToJoint; // from the mesh at rest
    };

    enum class Path { Position, Rotation, Scale };
    enum class Between { Linear, Step, Cubic };

    struct Channel {
        int Node = -1;
        Gltf::Path Path = Gltf::Path::Position;
        Gltf::Between Between = Gltf::Between::Linear;
        std::vector<float> Times; // seconds, rising
        // One a time, rotations as x, y, z, w; Cubic: three a time (tangent in, value, tangent out).
        std::vector<glm::vec4> Values;
    };

    struct Animation {
        std::string Name;
        float Length = 0; // seconds
        std::vector<Channel> Channels;
    };

    std::vector<Node> Nodes;
    std::vector<int> Roots;
    std::vector<Mesh> Meshes;
    std::vector<Skin> Skins;
    std::vector<Material> Materials;
    std::vector<std::string> Images; // PNG or JPEG bytes
    std::vector<Animation> Animations;

    // From content/NAME.glb; kept while anybody holds it. Empty when there is no such file; a damaged one
    // throws.
    static Ref<Gltf> Load(const std::string& name);
    static bool Exists(const std::string& name);
    static Ref<Gltf> Parse(std::string_view glb);
};

}
