#pragma once

#include "core/MessageBus.h"

namespace ui {

// A step of a task wants the buttons of the menu. They are always there, so nobody needs to listen yet.
struct ToggleMenuButtonsMessage : core::MessageBase {
    bool Show;
};

// Whether the cursor that carries a dragged thing is seen.
struct ToggleCursorVisibilityMesssage : core::MessageBase {
    bool visibility;
};

}
