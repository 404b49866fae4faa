#pragma once

#include "ui/Navigator.h"

namespace ui {

// What the buttons of a menu do: opens the window, or tells the player that it is still being built.
void GoTo(core::IMessageBus& bus, const Navigate& destination);
void TellNotBuilt(core::IMessageBus& bus);

}
