#include "model/boosters/BoosterChanges.h"

#include "model/Change.h"
#include "model/app/StatisticRules.h"
#include "model/boosters/BoosterRoll.h"
#include "model/boosters/VOBoosterTemplate.h"
#include "model/products/WarehouseRules.h"

#include <algorithm>
#include <cmath>

namespace boosters {
namespace {

engine::Ref<VOBooster> OpenBoosterOf(const model::Club& club, const core::MongoId& id)
{
    const engine::Ref<VOBooster> booster = core::FindById(club.User->Boosters, id);
    if (!booster || !booster->Opened)
        throw engine::Error("the club has no open pack " + id.Value());
    return booster;
}

// A used key may be bought again, whatever the shop's limit is.
void UseKey(model::Club& club)
{
    products::RemoveProduct(club, PRODUCT_ID_BOOSTER_KEY, 1);
    int& bought = products::GetProduct(club, PRODUCT_ID_BOOSTER_KEY)->BuyCount;
    bought = std::max(bought - 1, 0);
}

}

core::MongoId AddBooster(model::Club& club, const core::MongoId& templateId, const core::MongoId& id)
{
    if (core::FindById(club.User->Boosters, id))
        throw engine::Error("the id " + id.Value() + " is in use");
    const auto booster = engine::MakeRef<VOBooster>(
        VOBooster{.Id = club.NewId(id), .TemplateId = templateId, .UserLevel = club.User->CurrentLevel});
    club.User->Boosters.push_back(booster);
    club.Tell(BoosterAmountChangedMessage{&club});
    return booster->Id;
}

int GetBoosterAmount(const model::Club& club, const core::MongoId& templateId)
{
    return static_cast<int>(std::ranges::count_if(club.User->Boosters,
        [&](const auto& booster) { return !booster->Opened && booster->TemplateId == templateId; }));
}

engine::Ref<VOBooster> FindOpenBooster(const model::Club& club)
{
    const auto open =
        std::ranges::find_if(club.User->Boosters, [](const auto& booster) { return booster->Opened; });
    return open == club.User->Boosters.end() ? nullptr : *open;
}

int CountRevealed(const VOBooster& booster)
{
    return static_cast<int>(
        std::ranges::count_if(booster.Items, [](const auto& card) { return card->Opened; }));
}

int CountFreeCardsLeft(const model::Club& club, const VOBooster& booster)
{
    const auto free = static_cast<int>(std::ceil(club.Templates->Constant("booster_free_cards_amount")));
    return std::max(std::min(free, static_cast<int>(booster.Items.size())) - CountRevealed(booster), 0);
}

const engine::Table BuyBoosterRequest::kTable =
    model::DescribeChange<BuyBoosterRequest, economy::Paid>("buyBooster",
        {
            {"template_id", &BuyBoosterRequest::TemplateId},
            {"booster_instance_id", &BuyBoosterRequest::BoosterInstanceId},
        });

// Nobody pays for a pack that could not be opened.
economy::PaymentFailure BuyBoosterRequest::Check(const model::Club& club) const
{
    const bool isForSale = !FindRollFault(club, club.User->CurrentLevel, TemplateId)
        && core::FindById(club.Templates->Boosters, TemplateId)->BasePrice;
    return isForSale ? economy::PaymentFailure::None : economy::PaymentFailure::Invalid;
}

economy::Price BuyBoosterRequest::Price(const model::Club& club) const
{
    return core::FindById(club.Templates->Boosters, TemplateId)->GetPrice();
}

void BuyBoosterRequest::Apply(model::Club& club)
{
    BoosterInstanceId = AddBooster(club, TemplateId, BoosterInstanceId);
}

const engine::Table OpenBoosterCommand::kTable = model::DescribeChange<OpenBoosterCommand>("openBooster",
    {
        {"booster_instance_id", &OpenBoosterCommand::BoosterInstanceId},
        {"booster_template_id", &OpenBoosterCommand::BoosterTemplateId},
        {"booster_item_ids", &OpenBoosterCommand::BoosterItemIds},
    });

void OpenBoosterCommand::Apply(model::Club& club)
{
    const engine::Ref<VOBooster> booster = core::FindById(club.User->Boosters, BoosterInstanceId);
    if (!booster)
        throw engine::Error("the club has no pack " + BoosterInstanceId.Value());
    if (FindOpenBooster(club))
        throw engine::Error("a pack is open already");
    BoosterTemplateId = booster->TemplateId;
    booster->Items = RollBoosterItems(club, booster->UserLevel, booster->TemplateId, BoosterItemIds);
    booster->Opened = true;
    const std::string opened = app::StatisticTypes::TYPE_BOOSTER_OPENED;
    app::IncrementStat(club, opened + "_" + booster->TemplateId.Value());
    app::IncrementStat(club, opened);
    club.Tell(BoosterAmountChangedMessage{&club});
}

const engine::Table RevealItemCommand::kTable = model::DescribeChange<RevealItemCommand>("revealBoosterItem",
    {
        {"booster_id", &RevealItemCommand::BoosterId},
        {"item_id", &RevealItemCommand::ItemId},
        {"used_key", &RevealItemCommand::UsedKey},
        {"forced_special_id", &RevealItemCommand::ForcedSpecialId},
    });

void RevealItemCommand::Apply(model::Club& club)
{
    const engine::Ref<VOBooster> booster = OpenBoosterOf(club, BoosterId);
    const engine::Ref<VOBoosterItem> card = core::FindById(booster->Items, ItemId);
    if (!card)
        throw engine::Error("the pack has no card " + ItemId.Value());
    UsedKey = !card->Opened && CountFreeCardsLeft(club, *booster) == 0;
    ForcedSpecialId = card->Specialinfo ? card->Specialinfo->Id : core::MongoId();
    if (UsedKey)
        UseKey(club);
    card->Opened = true;
}

const engine::Table RedeemItemsCommand::kTable =
    model::DescribeChange<RedeemItemsCommand>("redeemBoosterItems",
        {
            {"booster_id", &RedeemItemsCommand::BoosterId},
            {"user_product_ids", &RedeemItemsCommand::UserProductIds},
        });

void RedeemItemsCommand::Apply(model::Club& club)
{
    const engine::Ref<VOBooster> booster = OpenBoosterOf(club, BoosterId);
    UserProductIds.resize(CountRevealed(*booster));
    auto id = UserProductIds.begin();
    for (const engine::Ref<VOBoosterItem>& card : booster->Items) {
        if (!card->Opened)
            continue;
        const auto product = products::FindProduct(club, card->ProductId);
        if (product && product->IsPlayer())
            *id = card->Id;
        *id = products::AddProduct(club, card->ProductId, 1, *id, card->Specialinfo)->Id;
        ++id;
    }
    std::erase(club.User->Boosters, booster);
}

}
