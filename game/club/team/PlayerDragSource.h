#pragma once

#include "ui/drag/DragDropManager.h"

namespace club {

struct VOPlayer;

// Says which footballer the DragObject beside it lifts. The dragged item is a Ref<VOPlayer>.
class PlayerDragSource final : public engine::Component, public ui::IDragObjectDataProvider {
public:
    engine::Ref<VOPlayer> Player; // Nothing can be dragged while this is empty.

    std::any DragSource() const override { return Player; }
    bool MayDrag() const override { return static_cast<bool>(Player); }
    ui::DragCursorType DragCursorType() const override { return ui::DragCursorType::Player; }
    engine::Ref<ui::DragDropControle> DragControle() const override;

    static const engine::Table kTable;
};

}
