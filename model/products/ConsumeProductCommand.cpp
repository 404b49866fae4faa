#include "model/products/ConsumeProductCommand.h"

#include "model/Change.h"
#include "model/app/StatisticRules.h"
#include "model/club/PlayerRules.h"
#include "model/products/WarehouseRules.h"

namespace products {

const engine::Table ConsumeProductCommand::kTable =
    model::DescribeChange<ConsumeProductCommand>("consumeProduct",
        {
            {"player_id", &ConsumeProductCommand::PlayerId},
            {"product_id", &ConsumeProductCommand::ProductId},
            {"action_params", &ConsumeProductCommand::ActionParams},
            {"amount", &ConsumeProductCommand::Amount},
        });

void ConsumeProductCommand::Apply(model::Club& club)
{
    const engine::Ref<club::VOPlayer> player = club::PlayerOf(club, PlayerId);
    const engine::Ref<VOProductTemplate> product = FindProduct(club, ProductId);
    if (!product || !product->IsConsumable() || Amount != 1
        || triggers::MayExecute(club, *product->ConsumableEffects, *player))
        throw engine::Error("this cannot be used on the footballer");
    RemoveProduct(club, ProductId, 1); // Throws when the club has none.
    triggers::RunActions(club, *product->ConsumableEffects, ActionParams, player);
    app::IncrementStat(club, ProductId.Value() + app::StatisticTypes::TYPE_USED);
    club.Tell(ProductConsumedMessage{&club, product});
}

}
