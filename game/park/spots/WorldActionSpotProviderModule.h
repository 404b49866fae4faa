#pragma once

#include "park/paths/PathManager.h"
#include "park_view/entities/MeshRenderModule.h"

#include <optional>

namespace park {

// Files the spots in an object's model while the object is in the state Default. When it takes them out,
// whoever uses them is sent away.
class WorldActionSpotProviderModule final : public world::IGameEntityModule,
                                            public world::IGameEntityStateListener,
                                            public park_view::IRenderListenerModule,
                                            public IActionSpotProviderModule {
public:
    explicit WorldActionSpotProviderModule(PathManager& pathManager)
        : _pathManager(&pathManager)
    {
    }

    const ActionSpotList* ActionSpots() const override { return _actionSpots ? &*_actionSpots : nullptr; }
    void OccupyAllActionSpots(bool enabled) override;

    void OnRendererInit() override;
    void OnRendererDeInit() override { Forget(); }
    void OnEntityStateChanged(world::GameEntityState, world::GameEntityState) override;
    void Dispose() override { Forget(); }

private:
    void Register();
    void Unregister();
    void Forget();

    engine::Handle<PathManager> _pathManager;
    std::optional<ActionSpotList> _actionSpots; // while the object has its model
    bool _registered = false;
};

}
