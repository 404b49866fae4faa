#include "app/account/UserLevelProvider.h"
#include "economy/BalanceWidget.h"
#include "feedback/effects/EffectsHelper.h"
#include "model/triggers/RewardActions.h"
#include "products/ProductUtils.h"
#include "triggers/ActionDisplay.h"

namespace triggers {

bool PlayExecuteEffect(core::IMessageBus& bus, const IVisualizableAction& action, const glm::vec3& start)
{
    using feedback::EffectsHelper::Store;
    if (const auto* const money = dynamic_cast<const GrantBalanceAction*>(&action)) {
        economy::PlayMoneyEffect(bus, money->Currency, money->Amount, start);
    } else if (dynamic_cast<const GrantXpAction*>(&action)) {
        app::PlayXpEffect(bus, action.Amount, start);
    } else if (const auto product = DisplayOf(action).Product) {
        feedback::EffectsHelper::PlayDropProduct(bus, products::ProductUtils::GetProductImageSprite(*product),
            product->ConvertibleInfo ? Store::Parts : Store::Warehouse, start, feedback::Drop::Yes);
    }
    return !dynamic_cast<const AddBoosterAction*>(&action);
}

}
