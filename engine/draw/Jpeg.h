#pragma once

#include <string>

namespace engine {

class Texture;

// Returns the picture as a JPEG file, which has no opacity. Texture::FromPng reads it.
std::string ToJpeg(const Texture& picture);

}
