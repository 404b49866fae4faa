/*
 * Asks for an amount with a pager and hands the chosen number to the callback that came with the
 * data. ProcessData fills the card and the pager when a popup gets its data, and OnConfirm closes
 * the popup and reports the number. The derived popups extend ProcessData: one adds a product
 * count, another the price of the chosen amount. The tables bind the widgets and the handlers by
 * name.
 */
#include "products/AmountNotifications.h"

#include "core/Localization.h"
#include "feedback/PriceDisplayConfig.h"
#include "feedback/popups/BaseNotification.h"
#include "net/Changes.h"
#include "products/ProductAmountViews.h"
#include "ui/widgets/AmountPager.h"

namespace products {
namespace {

// The base of the three popups, which differ in their prefabs.
class AmountNotification : public feedback::AbstractNotification<AmountNotificationData> {
public:
    void OnConfirm()
    {
        // A press that arrives while the popup is not open must not run the callback.
        if (!IsOpen())
            return;
        // Closing comes first, because the callback may publish a popup of its own, as a
        // conversion does when its result is a player.
        Close();
        _onConfirmed(_pager->CurrentAmount());
    }

    static const engine::Table kTable;

protected:
    AmountNotification() = default;

    void ProcessData(const AmountNotificationData& data) override
    {
        _onConfirmed = data.OnConfirmed;
        _card->Show(data.Product);
        // The lower end is 1, so MaxAmount has to be at least 1 and the callback is not meant to
        // get zero.
        _pager->Init(1, data.MaxAmount, data.StartAmount);
    }

    engine::Handle<ui::AmountPager> _pager;

private:
    engine::Handle<ProductCardView> _card;
    std::function<void(int)> _onConfirmed;
};

const engine::Table AmountNotification::kTable =
    engine::Describe<AmountNotification, feedback::BaseNotification>("AmountNotification",
        {{"Card", &AmountNotification::_card}, {"AmountPager", &AmountNotification::_pager}},
        {{"OnConfirm", &AmountNotification::OnConfirm}});

// Differs from its base only in its type and table, which give it a name of its own.
class ConvertManyNotification final : public AmountNotification {
public:
    static const engine::Table kTable;
};

const engine::Table ConvertManyNotification::kTable =
    engine::Describe<ConvertManyNotification, AmountNotification>("ConvertManyNotification");

class DiscardProductNotification final : public AmountNotification {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const AmountNotificationData& data) override
    {
        AmountNotification::ProcessData(data);
        // The count shown is MaxAmount and not the number chosen in the pager, so it does not
        // follow the pager.
        _product->SetProductCount(ProductUserCount{{data.Product, data.MaxAmount}});
    }

    engine::Handle<ProductQuantity> _product;
};

const engine::Table DiscardProductNotification::kTable =
    engine::Describe<DiscardProductNotification, AmountNotification>(
        "DiscardProductNotification", {{"Product", &DiscardProductNotification::_product}});

// Shows the dust that the chosen parts bring, beside the dust that the club has.
class MillCraftableNotification final : public AmountNotification {
public:
    // Shows the total for the chosen number: with a gain of 20 each and 3 chosen, that is 60.
    void RefreshPrice() { _price->SetPrice(_gain.Times(_pager->CurrentAmount())); }

    static const engine::Table kTable;

private:
    void ProcessData(const AmountNotificationData& data) override
    {
        // Whoever opens this popup must set Gain, as value() throws when it is empty. It is stored
        // before the pager is set up, because RefreshPrice multiplies it.
        _gain = data.Gain.value();
        AmountNotification::ProcessData(data);
        _each->SetPrice(_gain);
        _dustCount->SetText(core::Loca::Get(
            "popup_mill_craftable_dust", {{"amount", economy::BalanceOf(_changes->Club(), _gain.Currency)}}));
        // Brings the total in line with the start amount before the player has touched the pager.
        RefreshPrice();
    }

    engine::Handle<feedback::PriceDisplayConfig> _each, _price;
    engine::Handle<engine::Label> _dustCount;
    core::EnsuredService<net::IChanges> _changes;
    economy::VOPrice _gain;
};

const engine::Table MillCraftableNotification::kTable =
    engine::Describe<MillCraftableNotification, AmountNotification>("MillCraftableNotification",
        {
            {"Each", &MillCraftableNotification::_each},
            {"Price", &MillCraftableNotification::_price},
            {"DustCount", &MillCraftableNotification::_dustCount},
        },
        {{"RefreshPrice", &MillCraftableNotification::RefreshPrice}});

}
}
