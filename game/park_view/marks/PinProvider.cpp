#include "park_view/marks/PinProvider.h"

#include "engine/scene/Object.h"
#include "park/InstanceManager.h"

namespace park_view {

const engine::Table PinProvider::kTable = engine::Describe<PinProvider, engine::Component>("PinProvider");

void PinProvider::ShowPin(const engine::Ref<PinConfig>& config)
{
    if (!core::EnsuredService<park::IInstanceManager>()->IsOwn() && !config->ShowInForeignPark)
        return HidePin(config);
    config->PinProvider = this;
    if (IsPinVisible(config))
        return;
    config->OffsetX = static_cast<int>(GetOffsetX());
    config->OffsetY = static_cast<int>(GetOffsetY());
    _bus->Publish(ShowPinMessage{this, config});
}

void PinProvider::HidePin(const engine::Ref<PinConfig>& config)
{
    config->PinProvider = this;
    if (IsPinVisible(config))
        _bus->Publish(HidePinMessage{this, config});
}

glm::vec3 PinProvider::GetPinPosition() { return Transform().Position(); }

}
