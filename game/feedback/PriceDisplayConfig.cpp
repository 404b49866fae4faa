#include "feedback/PriceDisplayConfig.h"

#include "core/StringUtils.h"
#include "engine/scene/Object.h"

namespace feedback {

const engine::Table PriceDisplayConfig::kTable =
    engine::Describe<PriceDisplayConfig, ui::ViewModelBehavior>("PriceDisplayConfig",
        {
            {"Icon", &PriceDisplayConfig::_icon},
            {"PriceLabel", &PriceDisplayConfig::_priceLabel},
            {"Type", &PriceDisplayConfig::Type},
            {"InvalidColor", &PriceDisplayConfig::_invalidColor},
            {"CheckForSufficentBalance", &PriceDisplayConfig::CheckForSufficentBalance},
        });

void PriceDisplayConfig::Init()
{
    ViewModelBehavior::Init();
    On<economy::BalanceChanged>([this](auto&) { Refresh(); });
}

void PriceDisplayConfig::SetPrice(const engine::Ref<economy::IBasePrice>& price)
{
    _price = price;
    Refresh();
    GetObject().SetActive(static_cast<bool>(price));
}

void PriceDisplayConfig::Refresh()
{
    if (!_price)
        return;
    if (!_originalColor)
        _originalColor = _priceLabel->Colour();
    _icon->SetSprite(_price->GetIcon());
    _priceLabel->SetColour(IsAffordable() ? *_originalColor : _invalidColor);
    _priceLabel->SetText(core::StringUtils::FormatNumber(static_cast<float>(_price->Amount())));
}

bool PriceDisplayConfig::IsAffordable() const
{
    return Type == PriceBuyType::Sell || !CheckForSufficentBalance || !_balance.Ensured()
        || _balance->HasSufficientBalance(*_price, 1) == economy::PaymentFailure::None;
}

}
