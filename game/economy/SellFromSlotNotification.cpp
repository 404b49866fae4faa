/*
 * Fills the popup in which a player picks how many units of a product to sell, and passes the
 * answer on. ProcessData fixes the unit price and the pager's range, and from then on the pager's
 * amount decides the total. Sell gives the product and the amount to the delegate that came with
 * the data, so the sale itself is the delegate's work.
 */
#include "economy/SellFromSlotNotification.h"

#include "feedback/PriceDisplayConfig.h"
#include "feedback/popups/BaseNotification.h"
#include "products/ProductUtils.h"
#include "products/ProductViews.h"
#include "ui/widgets/AmountPager.h"

#include <algorithm>

namespace economy {
namespace {

constexpr int kSlotSize = 99;

class SellFromSlotNotification final : public feedback::AbstractNotification<SellFromSlotNotificationData> {
public:
    void RefreshTotalSellPrice()
    {
        _totalBuyPrice->SetPrice(_unitPrice.Times(_amountPager->CurrentAmount()));
    }

    void Sell()
    {
        if (!IsOpen())
            return;
        // The delegate, the product and the amount are copied before Close(), so the call below
        // does not depend on what closing does to the popup's members.
        const SellFromSlotDelegate sell = _sell;
        const ShopItem item = _card->Product();
        const int amount = _amountPager->CurrentAmount();
        Close();
        if (sell)
            sell(item, amount);
    }

    static const engine::Table kTable;

private:
    void ProcessData(const SellFromSlotNotificationData& data) override
    {
        _card->ShowEntry(data.Item);
        const products::VOProductTemplate& item = *_card->Product();
        _sell = data.ExcecutionCommand;
        // The argument of value_or is worked out even when BuyPrice is filled, so the product
        // needs its shop block in both cases.
        _unitPrice = data.BuyPrice.value_or(VOPrice{Currency::Default, item.ShopInfo.value().SellPrice});
        _frame->SetIcon(products::ProductUtils::GetProductImageName(item));
        _frame->SetText(products::ProductUtils::GetDescriptionTranslation(item.Id));
        _userCount->SetText(std::to_string(kSlotSize) + "x");
        _baseBuyPrice->SetPrice(_unitPrice);
        // A MaxSellAmount of 120 gives an upper bound of 99, one of 30 gives 30, and a missing one
        // gives 99.
        _amountPager->Init(1, std::min(kSlotSize, data.MaxSellAmount.value_or(kSlotSize)), 1);
        RefreshTotalSellPrice();
    }

    engine::Handle<products::ProductCardView> _card;
    engine::Handle<engine::Label> _userCount;
    engine::Handle<feedback::PriceDisplayConfig> _baseBuyPrice, _totalBuyPrice;
    engine::Handle<ui::AmountPager> _amountPager;
    VOPrice _unitPrice;
    SellFromSlotDelegate _sell;
};

const engine::Table SellFromSlotNotification::kTable =
    engine::Describe<SellFromSlotNotification, feedback::BaseNotification>("SellFromSlotNotification",
        {
            {"Card", &SellFromSlotNotification::_card},
            {"UserCount", &SellFromSlotNotification::_userCount},
            {"BaseBuyPrice", &SellFromSlotNotification::_baseBuyPrice},
            {"TotalBuyPrice", &SellFromSlotNotification::_totalBuyPrice},
            {"AmountPager", &SellFromSlotNotification::_amountPager},
        },
        {{"Sell", &SellFromSlotNotification::Sell},
            {"RefreshTotalSellPrice", &SellFromSlotNotification::RefreshTotalSellPrice}});

}
}
