#pragma once

#include "engine/base/Values.h"

namespace engine {

// Red, green, blue and opacity from 0 to 1; written "#0E1B33" or, with opacity, "#0E1B3380".
struct Colour {
    float R = 1, G = 1, B = 1, A = 1;
    bool operator==(const Colour&) const = default;
};

// Returns the colour between the two that has this share of b.
inline Colour Mixed(const Colour& a, const Colour& b, float share)
{
    return {a.R + (b.R - a.R) * share, a.G + (b.G - a.G) * share, a.B + (b.B - a.B) * share,
        a.A + (b.A - a.A) * share};
}

template <>
struct Form<Colour> {
    static bool Read(std::string_view text, Colour& value);
    static std::string Write(const Colour& value);
};

}
