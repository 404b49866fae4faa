#include "club/team/PlayerDragSource.h"

#include "club/players/PlayerCard.h"
#include "core/Localization.h"
#include "ui/drag/DragDropInputMode.h"

namespace club {
namespace {

// Shows the dragged footballer above the pointer.
class PlayerDragCursor final : public ui::DragDropCursor {
public:
    void SetData(const std::any& item) override { _card->Show(*std::any_cast<engine::Ref<VOPlayer>>(item)); }

    static const engine::Table kTable;

private:
    engine::Handle<PlayerCard> _card;
};

const engine::Table PlayerDragCursor::kTable = engine::Describe<PlayerDragCursor, ui::DragDropCursor>(
    "PlayerDragCursor", {{"Card", &PlayerDragCursor::_card}});

// Has words of its own for a place that does not take the footballer.
class DragPlayerMode final : public ui::DragDropDragMode {
public:
    using DragDropDragMode::DragDropDragMode;

private:
    std::string GetErrorMessage() const override
    {
        return core::Loca::Get("popup_discard_slotted_player_text");
    }
};

// Drags a footballer within the screens: the camera stays where it is.
class DragPlayerControl final : public ui::DragDropControle {
public:
    DragPlayerControl() { ShouldScrollAtBorder = false; }

    engine::Ref<world::IInputMode> CreateInputMode(
        ui::DragDropManager& manager, core::IMessageBus& bus) override
    {
        return engine::MakeRef<DragPlayerMode>(manager, bus, *this);
    }
};

}

const engine::Table PlayerDragSource::kTable =
    engine::Describe<PlayerDragSource, engine::Component>("PlayerDragSource");

engine::Ref<ui::DragDropControle> PlayerDragSource::DragControle() const
{
    return engine::MakeRef<DragPlayerControl>();
}

}
