#pragma once

#include "ui/Navigator.h"

namespace ui {

// A page stands before the darkened game, with the money in its corner.
inline constexpr WindowMode kPageMode = WindowMode::ShowOverlay | WindowMode::ShowBalance;

// Opens a window from which the player comes back to the one that he sees now.
inline void OpenWindow(core::IMessageBus& bus, const std::string& type,
    const engine::Ref<BaseWindowAction>& action = {}, WindowMode mode = kPageMode)
{
    Navigate destination{&bus, type, NavigateAction::Show, mode, action};
    destination.KeepWindowAction = true;
    bus.Publish(destination);
}

}
