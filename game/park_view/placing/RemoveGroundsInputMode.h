#pragma once

#include "park_view/placing/GroundChoice.h"
#include "world/InputManager.h"

namespace park_view {

// Chooses tiles by taps, and removes them with its commit. A drag that begins on a tile takes the choice
// over. Any other cancel closes the panel of the removal.
class RemoveGroundsInputMode final : public world::InputMode {
public:
    static constexpr const char* HINT_TYPE = "hint_remove_grounds_input_mode";

    explicit RemoveGroundsInputMode(GroundChoice choice = {})
        : _choice(std::move(choice))
    {
    }

    void Start() override;
    void OnEntitySelected(engine::Handle<world::GameEntity> entity) override;
    void OnEntityHeldDown(engine::Handle<world::GameEntity> entity) override;
    bool IsHotZone(world::Cell) const override { return false; }
    bool ShouldScrollAtBorder() const override { return true; }

private:
    void CommitInternal() override { _choice.RemoveAll(); }
    void CancelInternal() override;
    void CleanUp() override;

    GroundChoice _choice;
    bool _handsOver = false;
    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<world::IInputManager> _inputManager;
};

}
