#pragma once

#include "engine/canvas/Box.h"

namespace match {

class BasePlayerDataProvider;

// Returns the pixels that a footballer or a ghost takes up with his figure and his ring. They count from the
// top left, so the box's Bottom is the crown of his head.
engine::Box FigureOnScreen(const BasePlayerDataProvider& piece);

}
