#pragma once

#include "core/MessageBus.h"
#include "park/building/IPlacableModule.h"
#include "world/EntityModules.h"

namespace net {
class IChanges;
}

namespace park_view {
class SlerpRotator;
}

namespace park {

class ParkObjectDataProvider;

// Answers for a tile or a decoration by the club's rule of building. The entity needs a
// ParkObjectDataProvider.
class PlacableModule final : public world::IGameEntityModule,
                             public IPlacableModule,
                             public world::ISpatialStateListener {
public:
    PlacableModule(core::Service<net::IChanges> changes, core::Service<core::IMessageBus> bus)
        : _changes(changes)
        , _bus(bus)
    {
    }

    world::CellSet GetInvalidCells(std::vector<NotPlacableReason>& reasons) const override;
    bool IsCellBlocked(world::Cell cell) const override;
    bool AdjustZoomToBounds() const override { return true; }

    void HighlightEntities() override;
    void ShowRotationEfect(float) override;
    void PlacementStarted() override;
    void PlacementCommit() override { EndRotationEffect(); }
    void PlacementCanceled() override;

    void OnSpatialMoved(world::Cell, world::Cell, const world::CellSet&) override { }
    void OnSpatialRotated(const world::CellSet&, float rotation) override { _lastTurn = rotation; }
    void OnDeformed(const world::CellSet&) override { }

private:
    ParkObjectDataProvider& Provider() const;
    void EndRotationEffect();

    core::Service<net::IChanges> _changes;
    core::Service<core::IMessageBus> _bus;
    engine::Handle<park_view::SlerpRotator>
        _rotator; // on the model, from its first turn to the end of the move
    float _lastTurn = 0; // degrees
};

}
