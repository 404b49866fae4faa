/*
 * Shows or hides the panel for removing tiles and keeps the input mode in step with it. Toggle
 * messages and the handlers for confirming and cancelling meet in ToggleVisible, which swaps the
 * panel with the objects in `_hideOnShow` and starts or cancels a mode.
 */
#include "engine/scene/Object.h"
#include "park_view/placing/PlacingMessages.h"
#include "park_view/placing/RemoveGroundsInputMode.h"

#include <vector>

namespace park_view {
namespace {

// The panel that is shown while tiles are chosen for removal. It listens while it is hidden too.
class RemoveGroundsUI final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Created() override
    {
        _toggling = _bus->Subscribe<ToggleRemoveGroundsUIMessage>(
            [this](auto& message) { ToggleVisible(message.Show); });
        GetObject().SetActive(false);
    }

    void ToggleVisible(bool visible)
    {
        // This ends a loop: hiding cancels the mode, and its cancel publishes the toggle message
        // with false again. The panel is inactive by then, so the second call returns here.
        if (visible == GetObject().IsActiveSelf())
            return;
        GetObject().SetActive(visible);
        for (const engine::Handle<engine::Object>& other : _hideOnShow)
            other->SetActive(!visible);
        if (visible)
            _inputManager->StartInputMode(engine::MakeRef<RemoveGroundsInputMode>());
        else
            _inputManager->StopInputMode(world::InputModeStop::Cancel);
    }

    void CommitRemoval()
    {
        // The commit comes first, because ToggleVisible stops the mode with a cancel, which
        // removes no tiles.
        _inputManager->StopInputMode(world::InputModeStop::Commit);
        ToggleVisible(false);
    }

    void CancelRemoval() { ToggleVisible(false); }

    std::vector<engine::Handle<engine::Object>> _hideOnShow;
    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<world::IInputManager> _inputManager;
    engine::Subscription _toggling;
};

const engine::Table RemoveGroundsUI::kTable = engine::Describe<RemoveGroundsUI, engine::Component>(
    "RemoveGroundsUI", {{"HideOnShow", &RemoveGroundsUI::_hideOnShow}},
    {{"CommitRemoval", &RemoveGroundsUI::CommitRemoval}, {"CancelRemoval", &RemoveGroundsUI::CancelRemoval}});

}
}
