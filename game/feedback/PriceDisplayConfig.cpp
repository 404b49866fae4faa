#include "feedback/PriceDisplayConfig.h"

#include "core/StringUtils.h"
#include "engine/scene/Object.h"
#include "feedback/Icons.h"
#include "net/Changes.h"
#include "ui/Pieces.h"

namespace feedback {

const engine::Table PriceDisplayConfig::kTable =
    engine::Describe<PriceDisplayConfig, ui::ViewModelBehavior>("PriceDisplayConfig",
        {
            {"Icon", &PriceDisplayConfig::_icon},
            {"PriceLabel", &PriceDisplayConfig::_priceLabel},
            {"Plate", &PriceDisplayConfig::_plate},
            {"Type", &PriceDisplayConfig::Type},
            {"InvalidColor", &PriceDisplayConfig::_invalidColor},
            {"CheckForSufficentBalance", &PriceDisplayConfig::CheckForSufficentBalance},
        });

void PriceDisplayConfig::Init()
{
    ViewModelBehavior::Init();
    On<economy::BalanceChanged>([this](auto&) { Refresh(); });
    Refresh(); // The balance may have changed while it was hidden.
}

void PriceDisplayConfig::SetPrice(const std::optional<economy::VOPrice>& price)
{
    _price = price;
    _priceInProducts.reset();
    Refresh();
    GetObject().SetActive(static_cast<bool>(price));
}

void PriceDisplayConfig::SetPriceInProducts(
    const economy::ProductPrice& price, const engine::Ref<engine::Sprite>& icon)
{
    _price.reset();
    _priceInProducts = price;
    _icon->SetSprite(icon);
    _priceLabel->SetColour(_originalColor.value_or(_priceLabel->Colour()));
    _priceLabel->SetText(core::StringUtils::FormatNumber(price.Amount));
    Refresh();
    GetObject().SetActive(true);
}

void PriceDisplayConfig::Refresh()
{
    if (_plate) {
        _plateColor = _plateColor.value_or(_plate->Colour());
        _plate->SetColour(!_price || IsAffordable() ? *_plateColor : ui::StyleColour("raised"));
    }
    if (!_price)
        return;
    if (!_originalColor)
        _originalColor = _priceLabel->Colour();
    _icon->SetSprite(engine::Sprite::Load(Icons::GetIconForCurrency(_price->Currency)));
    _priceLabel->SetColour(IsAffordable() ? *_originalColor : _invalidColor);
    _priceLabel->SetText(core::StringUtils::FormatNumber(_price->Amount));
}

bool PriceDisplayConfig::IsAffordable() const
{
    return Type == PriceBuyType::Sell || !CheckForSufficentBalance || !_changes.Ensured()
        || !_changes->Club().User || !economy::FindShortage(_changes->Club(), *_price);
}

}
