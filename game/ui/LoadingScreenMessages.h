#pragma once

#include "core/MessageBus.h"

#include <string>

namespace ui {

struct ShowLoadingScreenMessage : core::MessageBase {
    std::string Message{};
};

struct HideLoadingScreenMessage : core::MessageBase { };

// It is gone: the first screen may open.
struct LoadingScreenHiddenMessage : core::MessageBase { };

struct ShowLoadingIndicatorMessage : core::MessageBase { };
struct HideLoadingIndicatorMessage : core::MessageBase { };

}
