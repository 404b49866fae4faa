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
    bool Opened = false; // It is turned over.
    engine::Ref<club::VOPlayer> Specialinfo; // The footballer on the card, if it has one.

    static const engine::Table kTable;
};

// A booster pack of the player.
struct VOBooster {
    core::MongoId Id;
    core::MongoId TemplateId;
    int UserLevel = 0; // The club's level when it got the pack, which decides what may be inside.
    bool Opened = false;
    std::vector<engine::Ref<VOBoosterItem>> Items; // There are none before it is opened.

    static const engine::Table kTable;
};

}
