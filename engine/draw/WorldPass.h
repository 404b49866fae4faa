#pragma once

#include "engine/draw/Gl.h"
#include "engine/draw/MeshRenderer.h"

#include <optional>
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

    // Finds what the camera sees, for the next Draw. Returns whether there is anything.
    bool Prepare(const Camera& camera, const glm::mat4& toClip);
    void Draw(DrawFigures& figures);

private:
    struct Entry {
        const Mesh* Shape;
        const Material* Look;
        const MeshRenderer* Renderer; // null: the shape is in world space
        float Distance;
    };

    void Collect(const Camera& camera);
    void ShapeShadows(const Camera& camera);
    const gl::Program& Use(bool bends, bool hasPicture);
    void Draw(const Entry& entry, DrawFigures& figures);
    static void SetLight(const gl::Program& program);
    static void SetColours(const gl::Program& program, const Mesh& mesh, const Material& look);

    std::optional<gl::Program> _programs[2][2]; // by the arguments of Use; each is made when first needed
    const gl::Program* _used = nullptr;
    glm::mat4 _toClip{1};
    gl::Name _jointBuffer{gl::Name::Buffer};
    std::vector<Entry> _solid, _clear;
    std::vector<glm::mat4> _joints, _sentJoints;
    Mesh _shadows;
    Material _shadowLook;
};

}
