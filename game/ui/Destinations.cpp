#include "ui/Destinations.h"

#include "core/Localization.h"
#include "engine/scene/Prefab.h"
#include "feedback/PopupMessages.h"

namespace ui {

void OpenWindow(core::IMessageBus& bus, const std::string& type, const engine::Ref<BaseWindowAction>& action,
    WindowMode mode)
{
    Navigate destination{&bus, type, NavigateAction::Show, mode, action};
    destination.KeepWindowAction = true;
    GoTo(bus, destination);
}

void GoTo(core::IMessageBus& bus, const Navigate& destination)
{
    if (engine::Prefab::Exists(WindowTemplate(destination.ScreenType)))
        bus.Publish(destination);
    else
        TellNotBuilt(bus);
}

void TellNotBuilt(core::IMessageBus& bus)
{
    bus.Publish(feedback::ShowTextMessage(&bus, core::Loca::Get("window_not_built_content"),
        core::Loca::Get("window_not_built_title"), "category_construction_icon"));
}

}
