/*
 * Fills the tooltip of a shop item with its name, its description, a price and the reason that the
 * club cannot buy it, if there is one. SetData gathers the texts and gives them to the display in
 * one call, while ErrorMessage works out the reason from the club's present state.
 */
#include "economy/ShopItemToolTip.h"

#include "core/Localization.h"
#include "feedback/tooltips/BasicToolTipInfo.h"
#include "net/Changes.h"
#include "products/ProductUtils.h"

namespace economy {
namespace {

class ShopItemToolTip final : public feedback::ToolTipViewFor<ShopItemToolTipConfig> {
public:
    static const engine::Table kTable;

private:
    void SetData(const ShopItemToolTipConfig& config) override
    {
        const products::VOProductTemplate& item = *config.Item;
        const Price& price = item.ShopInfo->Price;
        // Of a price with several parts the first alone is shown, and a price without parts shows
        // none.
        _infoDisplay->SetData({products::ProductUtils::GetTranslation(item.Id),
            products::ProductUtils::GetDescriptionTranslation(item.Id), ErrorMessage(item),
            price.Parts.empty() ? std::nullopt : std::optional(price.First())});
    }

    // The level goes before the balance: a club that lacks both reads about the level. The text is
    // empty when neither stands in the way.
    std::string ErrorMessage(const products::VOProductTemplate& item) const
    {
        const model::Club& club = _changes->Club();
        if (GetLockedState(club, item) == ShopItemLockedReason::MinLevel)
            return core::Loca::Get("shop_item_locked_min_level", {{"level", item.ShopInfo->MinLevel}});
        const std::optional<VOPrice> shortage = FindShortage(club, item.ShopInfo->Price);
        if (!shortage)
            return {};
        const PaymentFailure failure = shortage->Currency == Currency::Premium
            ? PaymentFailure::BalancePremium
            : PaymentFailure::Balance;
        return core::Loca::Get("payment_failure_message_" + engine::NameOf(failure));
    }

    engine::Handle<feedback::BasicToolTipInfo> _infoDisplay;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table ShopItemToolTip::kTable = engine::Describe<ShopItemToolTip, feedback::BaseToolTipView>(
    "ShopItemToolTip", {{"InfoDisplay", &ShopItemToolTip::_infoDisplay}});

}
}
