#include "match/GameMessages.h"
#include "match/pieces/PlayerDataProvider.h"
#include "park_view/marks/ContextMenuBase.h"
#include "world/GameEntity.h"

namespace match_flow {
namespace {

// The menu of a footballer, who is selected while it is open.
class PlayerContextMenu final : public park_view::ContextMenuBase {
public:
    void Fill() override
    {
        ContextMenuBase::Fill();
        Entity->GetModule<match::BasePlayerDataProvider>()->SetSelected(true);
    }

    static const engine::Table kTable;

private:
    void DeInit() override { _bus->Publish(match::DeselectPlayersMessage{this}); }
};

const engine::Table PlayerContextMenu::kTable =
    engine::Describe<PlayerContextMenu, park_view::ContextMenuBase>("PlayerContextMenu");

}
}
