#pragma once

#include "engine/base/Ref.h"
#include "model/core/Message.h"
#include "model/core/MongoId.h"
#include "model/products/VOProductTemplate.h"
#include "model/products/VOUserProduct.h"

namespace model {
struct Club;
}

namespace products {

// Units have come into the warehouse or have left it.
struct ProductsChangedMessage : core::MessageBase {
    engine::Ref<VOUserProduct> Entry; // It is empty when only the count of purchases has changed.
    int Difference = 0;
};

// Returns the template with this id, or an empty one.
engine::Ref<VOProductTemplate> FindProduct(const model::Club& club, const core::MongoId& productId);
// Returns the template with this id, and throws when there is none.
const VOProductTemplate& ProductOf(const model::Club& club, const core::MongoId& productId);

// Returns the product's first entry in the warehouse, or an empty one. An entry stays when its count is 0.
engine::Ref<VOUserProduct> GetProduct(const model::Club& club, const core::MongoId& productId);
int GetProductCount(const model::Club& club, const core::MongoId& productId);

// Gives the club at least one unit and returns the entry, whose id the change reports:
//     UserProductId = AddProduct(club, ProductId, Amount, UserProductId)->Id;
// The units join the entry of their product. Only a new entry takes `id`: the game makes one up when it is
// empty, and the server throws when it is missing or in use.
// A special product takes effect `amount` times instead, and the entry that is returned lies nowhere. The
// first footballer gets its id, the others those that follow it. `drawn` is the footballer of a pack's card.
engine::Ref<VOUserProduct> AddProduct(model::Club& club, const core::MongoId& productId, int amount,
    const core::MongoId& id = {}, const engine::Ref<club::VOPlayer>& drawn = {});

// Returns whether AddProduct would take this amount and id. A change asks before it takes anything in return.
bool MayAddProduct(
    const model::Club& club, const core::MongoId& productId, int amount, const core::MongoId& id);

// Units that are `Used` no longer count towards `XpCount`.
enum class Removal { Plain, Used };

// Takes at least one unit, from as many entries as it needs. Throws when the club has too few.
void RemoveProduct(
    model::Club& club, const core::MongoId& productId, int amount, Removal removal = Removal::Plain);

// Opens the product in the shop before its level and returns its entry, which `id` names if it is new.
engine::Ref<VOUserProduct> UnlockProduct(
    model::Club& club, const core::MongoId& productId, const core::MongoId& id = {});

}
