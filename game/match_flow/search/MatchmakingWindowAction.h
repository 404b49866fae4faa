#pragma once

#include "ui/BaseWindow.h"

namespace match_flow {

struct VOGameTemplate;

// What the window that waits for an opponent opens with.
struct MatchmakingWindowAction : ui::BaseWindowAction {
    engine::Ref<VOGameTemplate> Template;
    bool Offline = false;
};

}
