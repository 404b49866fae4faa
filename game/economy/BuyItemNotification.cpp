#include "core/Localization.h"
#include "economy/PaymentManager.h"
#include "economy/PriceViews.h"
#include "economy/ShopManager.h"
#include "engine/scene/Object.h"
#include "feedback/Icons.h"
#include "feedback/PriceDisplayConfig.h"
#include "feedback/hints/HintViewModel.h"
#include "feedback/popups/BaseNotification.h"
#include "products/ProductUtils.h"
#include "products/ProductViews.h"
#include "ui/widgets/AmountPager.h"

#include <algorithm>

namespace economy {
namespace {

using core::Loca;

// Asks how many of an item the player wants, or says why he cannot have it.
class BuyItemNotification final : public feedback::AbstractNotification<BuyItemNotificationData> {
public:
    void RefreshTotalBuyPrice() { ShowPrice(*_totalBuyPrice, _changes->Club(), Total()); }

    void Buy()
    {
        if (!IsOpen())
            return;
        const BuyItemNotificationData data = _offer;
        const int amount = _amountPager->CurrentAmount();
        Close();
        if (data.LockedState != ShopItemLockedReason::Unlocked)
            Explain();
        else if (_shop->BuyItem(data.Item, amount) && data.BuyCommandAddedCallback)
            data.BuyCommandAddedCallback();
    }

    static const engine::Table kTable;

private:
    void ProcessData(const BuyItemNotificationData& data) override
    {
        _offer = data;
        const int most = std::min(data.MaxBuyAmount, GetRemainingBuyAmount(_changes->Club(), *data.Item));
        if (most < 1 && data.LockedState == ShopItemLockedReason::Unlocked)
            _offer.LockedState = ShopItemLockedReason::BuyLimitReached;
        const bool isUnlocked = _offer.LockedState == ShopItemLockedReason::Unlocked;

        _frame->SetIcon(products::ProductUtils::GetProductImageName(*data.Item));
        _frame->SetText(products::ProductUtils::GetDescriptionTranslation(data.Item->Id));
        if (data.Item->IsLook())
            _frame->SetTitle(Loca::Get("buy_shop_item_title"));
        _productCardView->Show(data.Item);
        _choice->SetActive(!data.Item->IsLook() || !isUnlocked);
        _amountPager->GetObject().SetActive(!data.Item->IsLook());
        ShowPrice(*_baseBuyPrice, _changes->Club(), data.Item->ShopInfo->Price);
        _amountPager->Init(1, most, 1);
        RefreshTotalBuyPrice();
        _buyButton->GetObject().SetActive(isUnlocked);
        _buyLockedButton->GetObject().SetActive(!isUnlocked);
        _buyButtonText->SetText(Loca::Get(ReasonKey()));
        _hint->Show({"hint_buy", Loca::Get(data.Item->IsLook() ? "hint_buy_look" : "hint_buy")});
    }

    void DeInit() override
    {
        AbstractNotification::DeInit();
        if (_bus.Ensured())
            _bus->Publish(feedback::HideHintMessage{this, "hint_buy"});
    }

    Price Total() const { return _offer.Item->ShopInfo->Price.Times(_amountPager->CurrentAmount()); }

    const char* ReasonKey() const
    {
        return _offer.LockedState == ShopItemLockedReason::MinLevel       ? "buy_locked_min_level"
            : _offer.LockedState == ShopItemLockedReason::BuyLimitReached ? "buy_locked_buy_limit"
                                                                          : "buy_locked_insufficient_balance";
    }

    void Explain()
    {
        if (_offer.LockedState == ShopItemLockedReason::MinLevel)
            ShowPopup(Loca::Get("shop_level_required_text", {{"level", _offer.Item->ShopInfo->MinLevel}}),
                Loca::Get("shop_level_required_title"), feedback::Icons::XP);
        else if (_offer.LockedState == ShopItemLockedReason::BuyLimitReached)
            ShowPopup(Loca::Get("popup_buy_limit_reached_text"), Loca::Get("popup_buy_limit_reached_title"));
        else
            _payments->ShowFailMessage(PaymentFailure::Balance, Total());
    }

    engine::Handle<products::ProductCardView> _productCardView;
    engine::Handle<feedback::PriceDisplayConfig> _baseBuyPrice, _totalBuyPrice;
    engine::Handle<engine::Object> _choice;
    engine::Handle<ui::AmountPager> _amountPager;
    engine::Handle<engine::Button> _buyButton, _buyLockedButton;
    engine::Handle<engine::Label> _buyButtonText;
    engine::Handle<feedback::HintViewModel> _hint;
    BuyItemNotificationData _offer;
    core::EnsuredService<net::IChanges> _changes;
    core::EnsuredService<IShopManager> _shop;
    core::EnsuredService<IPaymentManager> _payments;
};

const engine::Table BuyItemNotification::kTable =
    engine::Describe<BuyItemNotification, feedback::BaseNotification>("BuyItemNotification",
        {
            {"ProductCardView", &BuyItemNotification::_productCardView},
            {"BaseBuyPrice", &BuyItemNotification::_baseBuyPrice},
            {"TotalBuyPrice", &BuyItemNotification::_totalBuyPrice},
            {"Choice", &BuyItemNotification::_choice},
            {"AmountPager", &BuyItemNotification::_amountPager},
            {"BuyButton", &BuyItemNotification::_buyButton},
            {"BuyLockedButton", &BuyItemNotification::_buyLockedButton},
            {"BuyButtonText", &BuyItemNotification::_buyButtonText},
            {"Hint", &BuyItemNotification::_hint},
        },
        {{"Buy", &BuyItemNotification::Buy},
            {"RefreshTotalBuyPrice", &BuyItemNotification::RefreshTotalBuyPrice}});

}
}
