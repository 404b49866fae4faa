#include "park/InstanceManager.h"
#include "park_view/entities/EntityInteractionModule.h"
#include "park_view/marks/HighlightMessages.h"
#include "ui/drag/DragDropInputMode.h"
#include "world/GameEntity.h"

#include <algorithm>
#include <utility>

namespace park_view {
namespace {

// Asks for arrows above the objects on the grounds that would take the dragged item.
class DragTargetHighlighter final : public engine::Component, public ui::IDragTargetHighlighter {
public:
    void HighlightObjects(const std::any& item) override
    {
        const world::IEntityManager& entities =
            *core::EnsuredService<park::IInstanceManager>()->Current().EntityManager;
        world::Entities takers = entities.GetEntitiesOfRendererLayer(world::LAYER_GAME_OBJECT);
        std::erase_if(takers, [&](const engine::Handle<world::GameEntity>& entity) {
            return std::ranges::none_of(entity->GetModules<IDragTargetEntityModule>(),
                [&](auto& module) { return module->MayDrop(item); });
        });
        _highlightsShown = !takers.empty();
        if (_highlightsShown)
            _bus->Publish(ShowEntityHighlightArrowsMessage{this, takers});
    }

    void ClearArrows() override
    {
        if (std::exchange(_highlightsShown, false))
            _bus->Publish(ShowEntityHighlightArrowsMessage{this});
    }

    static const engine::Table kTable;

private:
    bool _highlightsShown = false;
    core::EnsuredService<core::IMessageBus> _bus;
};

const engine::Table DragTargetHighlighter::kTable =
    engine::Describe<DragTargetHighlighter, engine::Component>("DragTargetHighlighter");

}
}
