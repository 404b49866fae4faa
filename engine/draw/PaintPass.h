#pragma once

#include "engine/draw/Camera.h"
#include "engine/draw/Gl.h"
#include "engine/draw/Paint.h"
#include "engine/draw/WorldPass.h"

namespace engine {

// Draws the painted lists: interface, overlays. The caller switches the depth test on or off.
class PaintPass {
public:
    PaintPass();

    void Draw(const Camera& camera, const glm::mat4& toClip, DrawFigures& figures);

private:
    void Draw(const PaintList& list, const glm::mat4& toClip, DrawFigures& figures);

    gl::Program _program;
};

}
