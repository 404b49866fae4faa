#pragma once

#include "engine/base/Colour.h"
#include "engine/base/Ref.h"
#include "model/club/VOColour.h"

namespace ui {

// Returns the colour as it is drawn; white for none.
inline engine::Colour ColourOf(const engine::Ref<club::VOColour>& colour)
{
    const auto part = [](int channel) { return static_cast<float>(channel) / 255; };
    return colour ? engine::Colour{part(colour->R), part(colour->G), part(colour->B), 1} : engine::Colour();
}

}
