#pragma once

#include "core/Services.h"
#include "engine/scene/Component.h"
#include "park_view/marks/PinConfig.h"

namespace park_view {

// Base of the scene components that show pins above their object, which need not belong to an entity.
class PinProvider : public engine::Component, public IPinProvider {
public:
    // On a friend's grounds it hides the pin instead, unless that may be shown there.
    void ShowPin(const engine::Ref<PinConfig>& config);
    void HidePin(const engine::Ref<PinConfig>& config) override;
    glm::vec3 GetPinPosition() override;

    static const engine::Table kTable;

private:
    core::EnsuredService<core::IMessageBus> _bus;
};

}
