#pragma once

#include "engine/draw/Gl.h"
#include "engine/draw/MeshRenderer.h"

#include <vector>

namespace engine {

struct DrawFigures {
    int Calls = 0;
    int Triangles = 0;
};

// Draws what has a place in the world: solid meshes, then shadows on the ground and what can be seen through,
// from far to near.
class WorldPass {
public:
    WorldPass();

    void Draw(const Camera& camera, const glm::mat4& toClip, DrawFigures& figures);

private:
    struct Entry {
        const Mesh* Shape;
        const Material* Look;
        const MeshRenderer* Renderer; // null: the shape is in world space
        float Distance;
    };

    void Collect(const Camera& camera, const glm::mat4& toClip);
    void ShapeShadows(const Camera& camera);
    void SetLight() const;
    void Draw(const Entry& entry, DrawFigures& figures);
    void SetColours(const Mesh& mesh, const Material& look) const;

    gl::Program _program;
    gl::Name _jointBuffer{gl::Name::Buffer};
    std::vector<Entry> _solid, _clear;
    std::vector<glm::mat4> _joints, _sentJoints;
    Mesh _shadows;
    Material _shadowLook;
};

}
