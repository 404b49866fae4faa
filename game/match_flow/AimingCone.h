#pragma once

#include "match/PreviewMessages.h"
#include "park_view/GroundShapes.h"

namespace match_flow {

// Returns the outline of the cone under a planned pass or shot: near left, far left, far right, near right.
// The ball fits into its near end, and its colour fades towards the far one.
std::vector<park_view::GroundCorner> ShapeCone(const match::ShowConeMessage& cone);

}
