#include "club/team/PlayerDragSource.h"

#include "club/players/PlayerCard.h"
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

}

const engine::Table PlayerDragSource::kTable =
    engine::Describe<PlayerDragSource, engine::Component>("PlayerDragSource");

engine::Ref<ui::DragDropControle> PlayerDragSource::DragControle() const
{
    const auto control = engine::MakeRef<ui::DragDropControle>();
    control->ShouldScrollAtBorder = false;
    return control;
}

}
