#pragma once

#include "engine/draw/CameraView.h"
#include "engine/draw/Gl.h"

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

    void Draw(const CameraView& view, DrawFigures& figures);

private:
    const gl::Program& Use(bool bends, bool hasPicture);
    void Draw(const CameraView::Thing& thing, DrawFigures& figures);
    void SetLight(const gl::Program& program) const;
    static void SetColours(const gl::Program& program, const Mesh& mesh, const Material& look);

    std::optional<gl::Program> _programs[2][2]; // by the arguments of Use; each is made when first needed
    const gl::Program* _used = nullptr;
    const CameraView* _view = nullptr; // while it is drawn
    gl::Name _jointBuffer{gl::Name::Buffer};
    std::vector<glm::mat4> _sentJoints;
    Material _shadowLook;
};

}
