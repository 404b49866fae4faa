#pragma once

#include "core/Flags.h"

namespace ui {

// What is drawn around a window or popup.
NAMED_FLAGS(WindowMode, None = 0, ShowOverlay = 1, ShowBalance = 2, ShowAdvisor = 4, ShowSidebar = 8,
    AnimateBalance = 16, AnimateSidebar = 32)

inline constexpr WindowMode kMainWindowMode = WindowMode::ShowBalance | WindowMode::ShowSidebar
    | WindowMode::AnimateBalance | WindowMode::AnimateSidebar;

}
