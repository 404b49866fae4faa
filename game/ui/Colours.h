#pragma once

#include "engine/base/Colour.h"

#include <cmath>

namespace ui {

inline engine::Colour Mixed(const engine::Colour& from, const engine::Colour& to, float part)
{
    return {std::lerp(from.R, to.R, part), std::lerp(from.G, to.G, part), std::lerp(from.B, to.B, part),
        std::lerp(from.A, to.A, part)};
}

}
