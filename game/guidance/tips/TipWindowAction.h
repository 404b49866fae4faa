#pragma once

#include "ui/BaseWindow.h"

#include <string>

namespace guidance {

// Lets "TipWindow" open at one tip.
struct TipWindowAction : ui::BaseWindowAction {
    std::string TipId;
};

}
