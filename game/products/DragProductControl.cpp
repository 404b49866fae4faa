#include "products/DragProductControl.h"

namespace products {
namespace {

class DragProductInputMode final : public ui::DragDropDragMode {
public:
    using DragDropDragMode::DragDropDragMode;

    void OnDrag(engine::PointerEvent& event) override
    {
        DragDropDragMode::OnDrag(event);
        if (!event.IsOverInterface)
            _manager->InputManager().StopInputMode(world::InputModeStop::Cancel);
    }
};

}

engine::Ref<world::IInputMode> DragProductControl::CreateInputMode(
    ui::DragDropManager& manager, core::IMessageBus& bus)
{
    return engine::MakeRef<DragProductInputMode>(manager, bus, *this);
}

}
