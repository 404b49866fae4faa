#pragma once

#include "ui/Navigator.h"

namespace ui {

// A page stands before the darkened game, with the money in its corner.
inline constexpr WindowMode kPageMode = WindowMode::ShowOverlay | WindowMode::ShowBalance;

// Opens a window from which the player comes back to the one that he sees now.
void OpenWindow(core::IMessageBus& bus, const std::string& type,
    const engine::Ref<BaseWindowAction>& action = {}, WindowMode mode = kPageMode);

// What the buttons of a menu do: opens the window, or tells the player that it is still being built.
void GoTo(core::IMessageBus& bus, const Navigate& destination);
void TellNotBuilt(core::IMessageBus& bus);

}
