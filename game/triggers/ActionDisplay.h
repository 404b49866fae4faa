#pragma once

#include "core/MessageBus.h"
#include "engine/base/Enum.h"
#include "model/club/ProductBlocks.h"
#include "model/triggers/VOAction.h"

#include <glm/vec3.hpp>

#include <optional>
#include <string>
#include <vector>

namespace products {
struct VOProductTemplate;
}

namespace triggers {

NAMED_ENUM(ActionSortValue, Follower, Products, Balance, Xp)

// What a card shows of a reward. Texts are in the player's language, and pictures are names of sprites.
struct ActionDisplay {
    std::string Icon;
    std::string SubIcon; // It is empty unless the reward is a part of something.
    std::optional<club::ColourInfo> IconColours; // of a pair of colours for kit or emblem
    engine::Ref<products::VOProductTemplate> Product; // It is empty unless the reward is one known product.
    std::string Name;
    std::string Description;
    std::string AmountText; // "3x", or "1,500" for money
    std::string AmountWithName;
    std::string ToolTipTitle;
    std::string ToolTipText;
    ActionSortValue SortValue = ActionSortValue::Products;
};

using VisualizableActions = std::vector<engine::Ref<IVisualizableAction>>;

ActionDisplay DisplayOf(const IVisualizableAction& action); // Needs the services of the running game.
VisualizableActions Visualizable(const Actions& actions); // Returns those that can be shown, in their order.
VisualizableActions SortedForDisplay(const Actions& actions); // Returns the same by their SortValue.

// Lets the reward fly from a place in world space to where it is kept. This changes nothing in the club.
// Returns false for a pack, which has a window of its own.
bool PlayExecuteEffect(core::IMessageBus& bus, const IVisualizableAction& action, const glm::vec3& start);

}
