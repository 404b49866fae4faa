#pragma once

#include "engine/draw/Texture.h"
#include "engine/scene/Prefab.h"

#include <glm/vec2.hpp>

#include <functional>

namespace engine {

struct PictureOptions {
    glm::ivec2 Size{1280, 720};
    float Seconds = 1; // that pass in steps of 1/30 before the picture is taken
    std::function<void(Runtime&)> Prepare; // before the prefab is loaded
};

// What a prefab looks like, drawn without a display; the same call gives the same picture. Without a camera
// of its own it is shown as a whole on the game's background. No runtime may exist.
Ref<Texture> DrawPicture(const Prefab& prefab, const PictureOptions& options = {});

}
