#pragma once

#include "ui/drag/DragDropInputMode.h"

namespace products {

// Drags a product within the screens: the camera stays where it is, and the drag ends when the pointer leaves
// the canvas.
class DragProductControl final : public ui::DragDropControle {
public:
    DragProductControl() { ShouldScrollAtBorder = false; }

    engine::Ref<world::IInputMode> CreateInputMode(
        ui::DragDropManager& manager, core::IMessageBus& bus) override;
};

}
