#pragma once

// Between the overlay and its layout functions.
namespace engine::overlay {

constexpr float kFontPixels = 24; // as the letters are drawn; styles scale them

void BeginFrame();

}
