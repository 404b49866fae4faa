/*
 * Uses a product on a player if the rules allow it, and otherwise shows a popup with the reason.
 * Consume looks the product up in the current club, gathers a possible refusal, and then either
 * shows it or issues the command. Nothing is changed on the way to a refusal.
 */
#include "products/ConsumablesManager.h"

#include "core/Localization.h"
#include "feedback/popups/PopupMessages.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"

namespace products {
namespace {

class ConsumablesManager final : public IConsumablesManager {
public:
    ConsumablesManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : _bus(bus)
        , _changes(changes)
    {
    }

    bool Consume(const core::MongoId& productId, const club::VOPlayer& player) override
    {
        const model::Club& club = _changes->Club();
        const VOProductTemplate& product = ProductOf(club, productId);
        // The effects are dereferenced only once IsConsumable has agreed. Other products get a
        // fixed refusal, so both cases end in the same popup.
        const std::optional<triggers::Refusal> refusal = product.IsConsumable()
            ? triggers::MayExecute(club, *product.ConsumableEffects, player)
            : triggers::Refusal{"popup_cant_use_item_reason_no_effect"};
        if (refusal) {
            Show(*refusal);
            return false;
        }
        _changes->Make(ConsumeProductCommand{.PlayerId = player.Id, .ProductId = productId});
        return true;
    }

private:
    void Show(const triggers::Refusal& refusal)
    {
        core::LocaTokens tokens;
        for (const triggers::Refusal::Token& token : refusal.Tokens)
            tokens.emplace_back(token.Name, core::Loca::Get(token.TextKey));
        _bus->Publish(feedback::ShowErrorMessage(
            this, core::Loca::Get(refusal.TextKey, tokens), core::Loca::Get("popup_cant_use_item")));
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
};

}

std::unique_ptr<IConsumablesManager> MakeConsumablesManager(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<ConsumablesManager>(bus, changes);
}

}
