#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Values.h"
#include "model/club/VOPlayer.h"
#include "model/core/MongoId.h"

#include <vector>

namespace boosters {

// A card of a booster pack.
struct VOBoosterItem {
    core::MongoId Id;
    core::MongoId ProductId;
    bool Opened = false; // turned over
    engine::Ref<club::VOPlayer> Specialinfo; // the footballer on the card

    static const engine::Table kTable;
};

// A booster pack of the player.
struct VOBooster {
    core::MongoId Id;
    core::MongoId TemplateId;
    int UserLevel = 0; // the player's when he got it: decides what may be inside
    bool Opened = false;
    std::vector<engine::Ref<VOBoosterItem>> Items; // none before it is opened

    static const engine::Table kTable;
};

}
