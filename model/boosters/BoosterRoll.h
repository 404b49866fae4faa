#pragma once

#include "model/boosters/VOBooster.h"

#include <optional>
#include <string>
#include <vector>

namespace model {
struct Club;
}

namespace boosters {

// Returns what in the data keeps such a pack from being rolled, or nothing when all is well. It draws
// nothing.
std::optional<std::string> FindRollFault(const model::Club& club, int level, const core::MongoId& templateId);

// Draws the cards of a pack that the club got at this level. Game and server agree on the number and the
// order of the draws, so any change of them is a change of the protocol. The cards take the `ids` in their
// order; in the game the list starts empty and gets new ones. A footballer has the id of his card.
std::vector<engine::Ref<VOBoosterItem>> RollBoosterItems(
    model::Club& club, int level, const core::MongoId& templateId, std::vector<core::MongoId>& ids);

}
