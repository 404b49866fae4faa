#include "ui/ColorUtil.h"

#include "geometry/Colours.h"

#include <algorithm>

namespace ui::ColorUtil {

engine::Colour ColorFromHSV(float h, float s, float v, float alpha)
{
    return s == 0 ? engine::Colour{v, v, v, alpha} : geometry::Colours::FromHSV(h / 360, s, v, alpha);
}

HSV ColorToHSV(const engine::Colour& colour)
{
    constexpr float kNothing = 1e-6f;
    const auto [smallest, largest] = std::minmax({colour.R, colour.G, colour.B});
    if (largest < kNothing || largest - smallest < kNothing)
        return {-1, 0, largest};
    return {geometry::Colours::Hue(colour) * 360, (largest - smallest) / largest, largest};
}

engine::Colour ChangeColorBrightness(const engine::Colour& colour, float correction)
{
    const HSV hsv = ColorToHSV(colour);
    return ColorFromHSV(hsv.H, hsv.S, std::clamp(hsv.V + correction, 0.f, 1.f));
}

}
