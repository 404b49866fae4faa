#pragma once

#include "engine/base/Ref.h"
#include "model/core/MongoId.h"

namespace model {
struct Club;
}
namespace products {
struct VOProductTemplate;
}

// What happens when the club gets one footballer or one look as a product. AddProduct calls these in place of
// storing it.
namespace club {

struct VOPlayer;

// Adds the footballer to the squad. `drawn` is the one that a pack's card has shown; without it he is made
// now and gets the id.
void ReceivePlayer(model::Club& club, const products::VOProductTemplate& product, const core::MongoId& id,
    const engine::Ref<VOPlayer>& drawn);

// Unlocks the pattern, colour or emblem part. One that the club owns already pays booster points instead.
void ReceiveLook(model::Club& club, const products::VOProductTemplate& product);
bool OwnsLook(const model::Club& club, const products::VOProductTemplate& product);

}
