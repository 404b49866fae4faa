#pragma once

#include "park_view/marks/ContextMenuMessages.h"
#include "world/EntityModules.h"

namespace park {

// Offers to move its entity, which needs an IPlacableModule and a data provider for that.
class EntityPlacementModule final : public world::IGameEntityModule,
                                    public park_view::IContextMenuButtonProvider {
public:
    EntityPlacementModule(bool rotatable, int stepSize)
        : _rotatable(rotatable)
        , _stepSize(stepSize)
    {
    }

    void StartPlacementMode(); // Cancels the mode that runs.
    std::vector<park_view::ContextMenuButtonConfig> GetButtonConfig() override;

private:
    bool _rotatable;
    int _stepSize; // cells
};

}
