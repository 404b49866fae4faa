#pragma once

#include "model/triggers/VOAction.h"
#include "ui/Navigator.h"

#include <optional>
#include <vector>

namespace match {
class Game;
}

namespace match_flow {

// What the result window opens with.
struct GameRewardWindowAction : ui::BaseWindowAction {
    engine::Ref<match::Game> Game; // It has ended; the window takes it off the pitch.
    std::optional<ui::Navigate> NavigateWhenClosing; // none: the main window
};

// Returns copies of the rewards that can be shown. Those that differ only in their amounts become one.
std::vector<engine::Ref<triggers::IVisualizableAction>> CombineRewards(const triggers::Actions& rewards);

}
