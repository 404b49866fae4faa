#pragma once

#include "engine/base/Colour.h"

// Converts colours with the hue in degrees. Saturation and value go from 0 to 1.
namespace ui::ColorUtil {

struct HSV {
    float H = 0, S = 0, V = 0; // A grey has the hue -1.
};

engine::Colour ColorFromHSV(float h, float s, float v, float alpha = 1);
HSV ColorToHSV(const engine::Colour& colour);
// Adds the correction to the value, as far as black or full brightness. The result is opaque.
engine::Colour ChangeColorBrightness(const engine::Colour& colour, float correction);

}
