#include "park/entities/PinModule.h"

#include "engine/scene/Object.h"
#include "park/InstanceManager.h"
#include "park_view/entities/MeshRenderModule.h"
#include "park_view/marks/Pin.h"
#include "world/GameEntity.h"

namespace park {
namespace {

constexpr float kAboveModel = 0.5f;
constexpr float kAboveCells = 2;

}

void PinModule::ShowPin(const Config& config)
{
    const Instance& current = _instanceManager->Current();
    const bool isHere = Owner() && &Owner()->EntityManager() == current.EntityManager.get();
    if (!isHere || (!current.IsOwn() && !config->ShowInForeignPark)) {
        HidePin(config);
        return;
    }
    config->PinProvider = this;
    if (!park_view::IsPinVisible(config))
        _messageBus->Publish(park_view::ShowPinMessage{this, config});
}

void PinModule::HidePin(const Config& config)
{
    config->PinProvider = this;
    if (park_view::IsPinVisible(config))
        _messageBus->Publish(park_view::HidePinMessage{this, config});
}

void PinModule::UpdatePin(const Config& config)
{
    HidePin(config);
    ShowPin(config);
}

void PinModule::HideAllPins() { _messageBus->Publish(park_view::HideAllPinsMessage{this, this}); }

void PinModule::PinClicked(park_view::Pin& pin)
{
    if (!Owner())
        return;
    Owner()->ForEachModule<park_view::IPinActionHandler>(
        [&](auto& handler) { handler.CommitPinAction(pin); });
    if (pin.Config()->RemoveOnClick)
        HidePin(pin.Config());
}

glm::vec3 PinModule::GetPinPosition()
{
    if (!Owner())
        return glm::vec3(0);
    if (_pinPosition == PinPosition::Transform) {
        const auto model = park_view::ModelOf(*Owner());
        return (model ? model->Transform().Position() : glm::vec3(0)) + glm::vec3(0, kAboveModel, 0);
    }
    glm::vec3 position(0, kAboveCells, 0);
    Owner()->Spatial->OccupiedCells().CalcBarycenter(position.x, position.z);
    return position;
}

void PinModule::Dispose()
{
    HideAllPins();
    _messageBus->Publish(park_view::PinProviderRemovedMessage{this, this});
}

}
