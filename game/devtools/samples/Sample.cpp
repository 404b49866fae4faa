/*
 * Sets up the message bus, input and interface services for a scene that runs alone, and does
 * nothing when a service locator already exists.
 */
#include "devtools/samples/Sample.h"

#include "ui/UIManager.h"
#include "ui/drag/DragDropManager.h"

namespace devtools {

const engine::Table Sample::kTable = engine::Describe<Sample, engine::Component>("Sample");

void Sample::Created()
{
    if (core::ServiceLocator::Instance())
        return;
    _services.emplace();
    _services->RegisterSingleton(core::MakeMessageBus);
    _services->RegisterSingleton(world::MakeInputManager);
    _services->RegisterSingleton(ui::MakeUIManager);
    // A scene without drag and drop simply goes without this service.
    if (auto* const drags = GetObject().GetBelow<ui::DragDropManager>(engine::Inactive::Include))
        _services->RegisterInstance(*drags);
    core::ServiceLocator::SetInstance(*_services);
}

}
