/*
 * Reads and writes colours as hexadecimal text, packing the four parts into 32 bits with red
 * highest and opacity lowest.
 */
#include "engine/base/Colour.h"

#include "engine/base/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>

namespace engine {
namespace {

// Clamping keeps parts outside 0 to 1 within two digits; 0.5 gives 127.5, rounded to 128 and
// written "80".
int ToByte(float part) { return std::clamp(ToInt32(RoundHalfToEven(part * 255.0)), 0, 255); }

}

bool Form<Colour>::Read(std::string_view text, Colour& value)
{
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9))
        return false;
    uint32_t bits = 0;
    const char* const end = text.data() + text.size();
    const auto [last, error] = std::from_chars(text.data() + 1, end, bits, 16);
    // Parsing must reach the end, so "#12G456" is refused.
    if (error != std::errc() || last != end)
        return false;
    // Six digits mean full opacity.
    if (text.size() == 7)
        bits = bits << 8 | 255;
    const auto part = [&](int shift) { return static_cast<float>(bits >> shift & 255) / 255; };
    value = {part(24), part(16), part(8), part(0)};
    return true;
}

std::string Form<Colour>::Write(const Colour& value)
{
    const std::string text =
        fmt::format("#{:02X}{:02X}{:02X}", ToByte(value.R), ToByte(value.G), ToByte(value.B));
    const int opacity = ToByte(value.A);
    return opacity == 255 ? text : text + fmt::format("{:02X}", opacity);
}

}
