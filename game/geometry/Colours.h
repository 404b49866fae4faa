#pragma once

#include "engine/base/Colour.h"
#include "geometry/Vector2D.h"

#include <cstdint>
#include <string>
#include <string_view>

// Computes with engine::Colour. Nothing here keeps a channel between 0 and 1.
namespace geometry::Colours {

using engine::Colour;

inline constexpr Colour Transparent{0, 0, 0, 0};
inline constexpr Colour White{1, 1, 1, 1};
inline constexpr Colour Black{0, 0, 0, 1};
inline constexpr Colour Blue{0, 0, 1, 1};
inline constexpr Colour Cyan{0, 1, 1, 1};
inline constexpr Colour Grey{0.5f, 0.5f, 0.5f, 1};
inline constexpr Colour Green{0, 1, 0, 1};
inline constexpr Colour Magenta{1, 0, 1, 1};
inline constexpr Colour Red{1, 0, 0, 1};
inline constexpr Colour Yellow{1, 1, 0, 1};
inline constexpr Colour Orange{1, 0.7f, 0.1f, 1};

constexpr Colour FromAlpha(float alpha) { return {1, 1, 1, alpha}; }

// These bytes are truncated, whereas the text form of prefabs and engine::ToPixel round. NaN gives 0.
uint8_t ToByte(float channel);
constexpr float FromByte(uint8_t byte) { return static_cast<float>(byte) / 255; }
inline uint8_t RedByte(const Colour& colour) { return ToByte(colour.R); }
inline uint8_t GreenByte(const Colour& colour) { return ToByte(colour.G); }
inline uint8_t BlueByte(const Colour& colour) { return ToByte(colour.B); }
inline uint8_t AlphaByte(const Colour& colour) { return ToByte(colour.A); }

// In spite of their names, these two pack a colour as 0xAARRGGBB.
uint32_t RGBA(const Colour& colour);
Colour FromRGBA(uint32_t packed);

// Hue, saturation and brightness go from 0 to 1, and FromHSV clamps them. The hue of a grey is NaN.
float Hue(const Colour& colour);
float Saturation(const Colour& colour);
float Brighness(const Colour& colour);
Colour FromHSV(float hue, float saturation, float value, float alpha);
// These also make the colour opaque. A grey has no hue, so the last two leave NaN in its blue channel.
void SetHue(Colour& colour, float hue);
void SetSaturation(Colour& colour, float saturation);
void SetBrighness(Colour& colour, float brightness);
// Returns the hue of a direction on the screen: 0 for upwards, and growing clockwise.
float HueFromVector(Vector2D v);

// The text is "#FF8000", without the opacity. One of another length gives Transparent, and one with a pair
// that is no hexadecimal byte throws. The first character is not looked at.
Colour FromHexString(std::string_view text);
std::string ToHexString(const Colour& colour);
std::string ToString(const Colour& colour);

}

// The operators work on all four channels. They stand in the colour's namespace, where the compiler looks.
namespace engine {

inline Colour operator+(const Colour& a, const Colour& b)
{
    return {a.R + b.R, a.G + b.G, a.B + b.B, a.A + b.A};
}
inline Colour operator*(const Colour& a, const Colour& b)
{
    return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A};
}
inline Colour operator/(const Colour& a, const Colour& b)
{
    return {a.R / b.R, a.G / b.G, a.B / b.B, a.A / b.A};
}
inline Colour operator-(const Colour& a) { return {-a.R, -a.G, -a.B, -a.A}; }
inline Colour operator-(const Colour& a, const Colour& b) { return a + -b; }
inline Colour operator*(const Colour& a, float s) { return a * Colour{s, s, s, s}; }
inline Colour operator/(const Colour& a, float s) { return a / Colour{s, s, s, s}; }

}
