#pragma once

#include "engine/draw/Texture.h"

#include <glm/vec2.hpp>

// Rows of pixels count from the top.
namespace animation {

namespace TextureCombine {

// Whether the background shines through the overlay, or is replaced by its pixels as they are.
enum class Alpha { Merge, Copy };

// Writes the overlay into the background, clipped to that, and returns the background.
engine::Texture& Combine(
    engine::Texture& background, const engine::Texture& overlay, glm::vec2 overlayOffset, Alpha alpha);

}

// Both throw ArgumentError for a size below 1 or above 8192.
namespace TextureScale {

engine::Ref<engine::Texture> ScaleBilinear(const engine::Texture& source, int targetWidth, int targetHeight);
engine::Ref<engine::Texture> ScalePoint(const engine::Texture& source, int targetWidth, int targetHeight);

}

}
