#pragma once

#include "engine/base/Colour.h"
#include "engine/base/Enum.h"
#include "engine/draw/Texture.h"
#include "engine/scene/ActiveList.h"
#include "engine/scene/Collider.h"

#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <string>
#include <vector>

namespace engine {

NAMED_ENUM(ClearMode, Nothing, Depth, Colour)

// Looks along its object's forward axis (+z, with +x to the right of the picture) and draws the layers it
// names, on the screen or into a texture.
class Camera : public ActiveList<Camera> {
public:
    std::vector<std::string> Layers{"Default"};
    int Order = 0; // lower ones are drawn first
    ClearMode Clear = ClearMode::Colour;
    Colour Background{};
    float FieldOfView = 60; // degrees from bottom to top; 0: parallel
    float Height = 10; // of the view in world units, when parallel
    float Near = 0.1f, Far = 500;
    int TargetWidth = 0, TargetHeight = 0; // both above 0: into Target() instead of the screen

    Ref<Texture> Target(); // filled by each drawing; its pixels are read back only when asked for

    glm::vec2 PixelSize() const; // of the screen or the target
    glm::mat4 ToClip() const; // from world space
    bool Sees(const std::string& layer) const;

    // Pixels from the top left; viewport from 0, 0 at the lower left to 1, 1. z is the distance ahead.
    glm::vec3 WorldToViewport(const glm::vec3& world) const;
    glm::vec3 WorldToScreen(const glm::vec3& world) const;
    glm::vec3 ScreenToWorld(const glm::vec2& screen, float distance) const;
    Ray ScreenRay(const glm::vec2& screen) const;

    static const Table kTable;

private:
    Ref<Texture> _target;
};

}
