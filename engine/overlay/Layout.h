#pragma once

#include <glm/vec2.hpp>

// Between the overlay and its layout functions.
namespace engine::overlay {

// How large letters are made; styles take the nearest and scale it. All sizes of a weight follow each other.
constexpr float kFontPixels[] = {14, 16, 20, 24};
constexpr const char* kFontNames[] = {"Inter", "Inter:bold"};

void BeginFrame();
bool IsOnArea(const glm::vec2& pixels); // of the last frame

}
