#pragma once

#include "core/MessageBus.h"
#include "engine/base/Enum.h"
#include "ui/BaseWindow.h"

// The ways to the two windows where the player gets money. Closing either leads back to the window from which
// he came to the first of them.
namespace economy {

NAMED_ENUM(BankMode, ExchangeGold, ExchangeBoosterPoints)

struct BankWindowAction : ui::BaseWindowAction {
    BankMode Mode{};
};

// Returns false after it has told the player that the bank is still locked.
bool OpenBank(core::IMessageBus& bus, BankMode mode);
void OpenPaymentWindow(core::IMessageBus& bus);

}
