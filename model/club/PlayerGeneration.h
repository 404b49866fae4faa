#pragma once

#include "model/Club.h"
#include "model/club/ProductBlocks.h"

#include <string>

namespace products {
struct VOProductTemplate;
}

// New footballers, who are not yet in the squad. Without an id they get a new one.
namespace club {

// Draws a footballer from the "player_info" of a product. The number and the order of the draws are what game
// and server agree on.
engine::Ref<VOPlayer> CreatePlayer(
    model::Club& club, const products::VOProductTemplate& product, const core::MongoId& forcedId = {});

// Builds the star in the "special_player_info" of a product. It draws nothing, so cards may call it.
engine::Ref<VOPlayer> CreateSpecialPlayer(
    const model::Club& club, const products::VOProductTemplate& product, const core::MongoId& forcedId = {});

std::string DrawPlayerName(model::Club& club); // two draws
engine::Ref<VOAvatar> GetZeRandomAvatar(model::Club& club); // ten draws

}
