#pragma once

#include "park_view/marks/GroundShapes.h"
#include "park_view/marks/PreviewMessages.h"

namespace park_view {

// Returns the outline of the cone under a planned pass or shot: near left, far left, far right, near right.
// The ball fits into its near end, and its colour fades towards the far one.
std::vector<GroundCorner> ShapeCone(const ShowConeMessage& cone);

}
