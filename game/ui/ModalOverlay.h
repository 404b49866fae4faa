#pragma once

#include "engine/canvas/Group.h"
#include "engine/movement/Tween.h"

namespace ui {

// Fades the shade behind a window or popup in or out. What lies behind it can be used while it fades out.
inline void FadeOverlay(engine::Group& overlay, bool isShown)
{
    constexpr float kSeconds = 0.15f;
    overlay.SetCatchesPointer(isShown);
    engine::Tween::CancelAll(overlay.GetObject());
    engine::Tween::Change(overlay.GetObject(), ":Group.Alpha", isShown ? 1.0f : 0.0f, kSeconds).InRealTime();
}

}
