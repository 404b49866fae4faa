#include "geometry/Colours.h"

#include "engine/base/Text.h"
#include "geometry/Angle.h"
#include "geometry/CgMath.h"

#include <fmt/format.h>

#include <charconv>

namespace geometry::Colours {
namespace {

using CgMath::Max;
using CgMath::Min;

float Darkest(const Colour& colour) { return Min(colour.R, Min(colour.G, colour.B)); }

float ParseChannel(std::string_view pair)
{
    const std::string_view digits = engine::Trim(pair);
    const char* const end = digits.data() + digits.size();
    uint8_t byte = 0;
    const auto [last, error] = std::from_chars(digits.data(), end, byte, 16);
    if (error != std::errc() || last != end)
        throw engine::ArgumentError(fmt::format("\"{}\" is no hexadecimal byte", pair));
    return FromByte(byte);
}

}

uint8_t ToByte(float channel)
{
    return static_cast<uint8_t>(engine::ToInt32(CgMath::Saturate(channel) * 255.0));
}

uint32_t RGBA(const Colour& colour)
{
    uint32_t packed = 0;
    for (const uint8_t byte : {AlphaByte(colour), RedByte(colour), GreenByte(colour), BlueByte(colour)})
        packed = packed << 8 | byte;
    return packed;
}

Colour FromRGBA(uint32_t packed)
{
    const auto channel = [&](int shift) { return FromByte(static_cast<uint8_t>(packed >> shift)); };
    return {channel(16), channel(8), channel(0), channel(24)};
}

float Hue(const Colour& colour)
{
    const auto [r, g, b, a] = colour;
    const float max = Brighness(colour);
    const auto sixths = [spread = max - Darkest(colour)](float lead) { return lead * (1.0f / 6) / spread; };
    if (max == r)
        return sixths(g - b) + (g < b ? 1.0f : 0.0f);
    return max == g ? sixths(b - r) + 1.0f / 3 : sixths(r - g) + 2.0f / 3;
}

float Saturation(const Colour& colour)
{
    const float max = Brighness(colour);
    return max == 0 ? 0 : 1 - Darkest(colour) / max;
}

float Brighness(const Colour& colour) { return Max(colour.R, Max(colour.G, colour.B)); }

Colour FromHSV(float hue, float saturation, float value, float alpha)
{
    const float sector = CgMath::Saturate(hue) * 6;
    const float chroma = CgMath::Saturate(saturation) * CgMath::Saturate(value);
    const float low = CgMath::Saturate(value) - chroma;
    const float middle = chroma * (1 - std::abs(std::fmod(sector, 2.0f) - 1)) + low;
    const float high = chroma + low;
    if (sector < 1)
        return {high, middle, low, alpha};
    if (sector < 2)
        return {middle, high, low, alpha};
    if (sector < 3)
        return {low, high, middle, alpha};
    if (sector < 4)
        return {low, middle, high, alpha};
    if (sector < 5)
        return {middle, low, high, alpha};
    return {high, low, middle, alpha};
}

void SetHue(Colour& colour, float hue) { colour = FromHSV(hue, Saturation(colour), Brighness(colour), 1); }

void SetSaturation(Colour& colour, float saturation)
{
    colour = FromHSV(Hue(colour), saturation, Brighness(colour), 1);
}

void SetBrighness(Colour& colour, float brightness)
{
    colour = FromHSV(Hue(colour), Saturation(colour), brightness, 1);
}

float HueFromVector(Vector2D v)
{
    return Angle::NormalizeRad2(v.PolarAngleRadian() - Angle::HalfPI) / Angle::TwoPI;
}

Colour FromHexString(std::string_view text)
{
    if (text.size() != 7)
        return Transparent;
    return {
        ParseChannel(text.substr(1, 2)), ParseChannel(text.substr(3, 2)), ParseChannel(text.substr(5, 2)), 1};
}

std::string ToHexString(const Colour& colour) { return fmt::format("#{:06X}", RGBA(colour) & 0xFFFFFF); }

std::string ToString(const Colour& colour)
{
    return fmt::format("(r={}, g={}, b={}, a={})", colour.R, colour.G, colour.B, colour.A);
}

}
