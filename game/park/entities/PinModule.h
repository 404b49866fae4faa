#pragma once

#include "park_view/marks/PinConfig.h"
#include "world/EntityModules.h"

namespace park {

class IInstanceManager;

// Pins stand above the middle of the entity's cells, or above its model wherever that moves.
NAMED_ENUM(PinPosition, Default, Transform)

// Shows and hides the pins of its entity, and hands their clicks to the entity's IPinActionHandler modules.
class PinModule final : public world::IGameEntityModule, public park_view::IPinProvider {
public:
    using Config = engine::Ref<park_view::PinConfig>;

    PinModule(core::Service<core::IMessageBus> messageBus, core::Service<IInstanceManager> instanceManager,
        PinPosition pinPosition)
        : _messageBus(messageBus)
        , _instanceManager(instanceManager)
        , _pinPosition(pinPosition)
    {
    }

    void ShowPin(const Config& config); // On grounds other than the current ones it hides the pin instead.
    void HidePin(const Config& config) override;
    void UpdatePin(const Config& config);
    void HideAllPins();
    void SetOffset(float x, float y) { _offsetX = x, _offsetY = y; }

    void PinClicked(park_view::Pin& pin) override;
    float GetOffsetX() const override { return _offsetX; }
    float GetOffsetY() const override { return _offsetY; }
    glm::vec3 GetPinPosition() override;

    void Dispose() override;

private:
    core::Service<core::IMessageBus> _messageBus;
    core::Service<IInstanceManager> _instanceManager;
    PinPosition _pinPosition;
    float _offsetX = 0, _offsetY = 0;
};

}
