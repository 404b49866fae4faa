#include "model/products/WarehouseRules.h"

#include "model/Club.h"
#include "model/club/ProductEffects.h"
#include "model/economy/BalanceRules.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <limits>

namespace products {
namespace {

int Sum(int a, int b)
{
    return static_cast<int>(std::min<int64_t>(int64_t{a} + b, std::numeric_limits<int>::max()));
}

// Returns whether something new may get this id. Only the game may leave it empty, and then makes one up.
bool IsFree(const model::Club& club, const core::MongoId& id)
{
    if (!id)
        return !club.IsRepeating;
    return !core::FindById(club.User->Warehouse, id) && !core::FindById(club.User->Players, id);
}

engine::Ref<VOUserProduct> MakeEntry(
    const model::Club& club, const core::MongoId& productId, const core::MongoId& id)
{
    if (!IsFree(club, id))
        throw engine::Error("the id of a new entry is missing or in use");
    return engine::MakeRef<VOUserProduct>(
        VOUserProduct{.Id = club.NewId(id), .ProductId = productId.Value()});
}

engine::Ref<VOUserProduct> EntryFor(
    model::Club& club, const core::MongoId& productId, const core::MongoId& id)
{
    if (const engine::Ref<VOUserProduct> entry = GetProduct(club, productId))
        return entry;
    return club.User->Warehouse.emplace_back(MakeEntry(club, productId, id));
}

// Returns the id with `steps` added to its last six hexadecimal digits.
core::MongoId IdAfter(const core::MongoId& id, int steps)
{
    constexpr size_t kDigits = 6;
    if (steps == 0)
        return id;
    const std::string& text = id.Value();
    const size_t kept = text.size() - std::min(text.size(), kDigits);
    int number = 0;
    std::from_chars(text.data() + kept, text.data() + text.size(), number, 16);
    return fmt::format("{}{:06x}", text.substr(0, kept), (number + steps) & 0xFFFFFF);
}

void HandleEffect(model::Club& club, const VOProductTemplate& product, int amount, const core::MongoId& id,
    const engine::Ref<club::VOPlayer>& drawn)
{
    if (const auto& money = product.BalanceInfo) {
        economy::ChangeBalance(club, money->Currency, int64_t{money->Amount} * amount);
        return;
    }
    for (int i = 0; i < amount; ++i) {
        if (product.IsPlayer())
            club::ReceivePlayer(club, product, IdAfter(id, i), i == 0 ? drawn : nullptr);
        else
            club::ReceiveLook(club, product);
    }
}

}

engine::Ref<VOProductTemplate> FindProduct(const model::Club& club, const core::MongoId& productId)
{
    return core::FindById(club.Templates->Products->Templates, productId);
}

const VOProductTemplate& ProductOf(const model::Club& club, const core::MongoId& productId)
{
    const engine::Ref<VOProductTemplate> product = FindProduct(club, productId);
    if (!product)
        throw engine::Error("there is no product " + productId.Value());
    return *product;
}

engine::Ref<VOUserProduct> GetProduct(const model::Club& club, const core::MongoId& productId)
{
    for (const engine::Ref<VOUserProduct>& entry : club.User->Warehouse) {
        if (entry->ProductId == productId.Value())
            return entry;
    }
    return {};
}

int GetProductCount(const model::Club& club, const core::MongoId& productId)
{
    int count = 0;
    for (const engine::Ref<VOUserProduct>& entry : club.User->Warehouse) {
        if (entry->ProductId == productId.Value())
            count = Sum(count, std::max(entry->Count, 0));
    }
    return count;
}

bool MayAddProduct(
    const model::Club& club, const core::MongoId& productId, int amount, const core::MongoId& id)
{
    if (amount < 1)
        return false;
    const auto product = FindProduct(club, productId);
    if (!product || !product->IsSpecial())
        return GetProduct(club, productId) || IsFree(club, id);
    const int named = id && product->IsPlayer() ? amount : 1;
    for (int i = 0; i < named; ++i) {
        if (!IsFree(club, IdAfter(id, i)))
            return false;
    }
    return true;
}

engine::Ref<VOUserProduct> AddProduct(model::Club& club, const core::MongoId& productId, int amount,
    const core::MongoId& id, const engine::Ref<club::VOPlayer>& drawn)
{
    if (!MayAddProduct(club, productId, amount, id))
        throw engine::Error("the amount or the id of " + productId.Value() + " is impossible");
    if (const auto product = FindProduct(club, productId); product && product->IsSpecial()) {
        const engine::Ref<VOUserProduct> entry = MakeEntry(club, productId, id);
        HandleEffect(club, *product, amount, entry->Id, drawn);
        return entry;
    }
    const engine::Ref<VOUserProduct> entry = EntryFor(club, productId, id);
    entry->Count = Sum(entry->Count, amount);
    entry->XpCount = Sum(entry->XpCount, amount);
    entry->LastUpdated = club.Now;
    club.Tell(ProductsChangedMessage{&club, entry, amount});
    return entry;
}

void RemoveProduct(model::Club& club, const core::MongoId& productId, int amount, Removal removal)
{
    if (amount < 1)
        throw engine::ArgumentError("an amount of products is at least 1");
    if (GetProductCount(club, productId) < amount)
        throw engine::Error("the club has too few of " + productId.Value());
    for (const engine::Ref<VOUserProduct>& entry : club.User->Warehouse) {
        const int taken = entry->ProductId == productId.Value() ? std::min(amount, entry->Count) : 0;
        if (taken < 1)
            continue;
        amount -= taken;
        entry->Count -= taken;
        entry->XpCount = removal == Removal::Used ? std::max(0, entry->XpCount - taken)
                                                  : std::min(entry->XpCount, entry->Count);
        club.Tell(ProductsChangedMessage{&club, entry, -taken});
    }
}

engine::Ref<VOUserProduct> UnlockProduct(
    model::Club& club, const core::MongoId& productId, const core::MongoId& id)
{
    const engine::Ref<VOUserProduct> entry = EntryFor(club, productId, id);
    entry->ManuallyUnlocked = true;
    return entry;
}

}
