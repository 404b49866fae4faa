#pragma once

#include "engine/draw/CameraView.h"
#include "engine/draw/Gl.h"
#include "engine/draw/Paint.h"
#include "engine/draw/WorldPass.h"

namespace engine {

// Draws the painted lists: interface, overlays. The caller switches the depth test on or off.
class PaintPass {
public:
    PaintPass();

    void Draw(const CameraView& view, DrawFigures& figures);

private:
    void Draw(const PaintList& list, const glm::mat4& toClip, DrawFigures& figures);

    gl::Program _program;
};

}
