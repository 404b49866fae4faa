#pragma once

#include "engine/base/Enum.h"

namespace ui {

// What is drawn around a window or popup; several are added up.
NAMED_ENUM(WindowMode, None = 0, ShowOverlay = 1, ShowBalance = 2, ShowAdvisor = 4, ShowSidebar = 8,
    AnimateBalance = 16, AnimateSidebar = 32)

}
