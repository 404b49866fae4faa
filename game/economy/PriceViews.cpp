#include "economy/PriceViews.h"

#include "core/Localization.h"
#include "core/StringUtils.h"
#include "economy/PriceTexts.h"
#include "engine/canvas/Listeners.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "products/ProductToolTip.h"
#include "products/ProductUtils.h"
#include "ui/Pieces.h"

#include <memory>

namespace economy {
namespace {

// Names the currency or the product of the price display beside it.
class PriceToolTipTrigger final : public feedback::BaseToolTipTrigger {
public:
    // A price on a button leaves the press to that button.
    void OnPointerDown(engine::PointerEvent& event) override
    {
        engine::Object* const around = engine::ListenerAt<engine::IPress>(GetObject().Parent());
        if (!around)
            return BaseToolTipTrigger::OnPointerDown(event);
        HideToolTip();
        event.Pressed = around;
        engine::Tell<engine::IPress>(
            around, [&](engine::IPress& listener) { listener.OnPointerDown(event); });
    }

    static const engine::Table kTable;

private:
    bool MayTrigger() const override { return _price->Price() || Product(); }

    void CreateToolTip(const glm::vec2& position) override
    {
        feedback::ToolTipManager::Instance().ShowToolTip(*GetToolTipConfig(), position);
    }

    std::unique_ptr<feedback::IToolTipConfig> GetToolTipConfig()
    {
        if (!_price->Price())
            return std::make_unique<products::ProductToolTipConfig>(Product(), this);
        const std::string currency = core::Loca::Get(GetCurrencyLocaKey(_price->Price()->Currency));
        return std::make_unique<feedback::ToolTipConfig>(currency, "", this);
    }

    engine::Ref<products::VOProductTemplate> Product() const
    {
        const std::optional<ProductPrice>& price = _price->PriceInProducts();
        return price ? products::FindProduct(_changes->Club(), price->ProductId) : nullptr;
    }

    engine::Handle<feedback::PriceDisplayConfig> _price;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table PriceToolTipTrigger::kTable =
    engine::Describe<PriceToolTipTrigger, feedback::BaseToolTipTrigger>(
        "PriceToolTipTrigger", {{"Price", &PriceToolTipTrigger::_price}});

void ShowAmount(const VOPrice& price, engine::Label& value, const engine::Handle<engine::Object>& iconDefault,
    const engine::Handle<engine::Object>& iconPremium)
{
    value.GetObject().SetActive(true);
    value.SetText(core::StringUtils::FormatNumber(price.Amount));
    ui::SetShown(iconDefault, price.Currency == Currency::Default);
    ui::SetShown(iconPremium, price.Currency != Currency::Default);
}

}

void ShowPrice(feedback::PriceDisplayConfig& display, const model::Club& club, const Price& price)
{
    if (!price.Parts.empty() || price.Products.empty())
        return display.SetPrice(price.First());
    ProductPrice total = price.Products.front();
    total.Amount = engine::ToInt32(static_cast<double>(total.Amount) * static_cast<double>(price.Count));
    const auto product = products::FindProduct(club, total.ProductId);
    display.SetPriceInProducts(total,
        products::ProductUtils::GetProductImageSprite(product ? *product : products::VOProductTemplate()));
}

const engine::Table CurrencyLabel::kTable =
    engine::Describe<CurrencyLabel, engine::Component>("CurrencyLabel",
        {
            {"Value", &CurrencyLabel::_value},
            {"IconDefault", &CurrencyLabel::_iconDefault},
            {"IconPremium", &CurrencyLabel::_iconPremium},
            {"SecondValue", &CurrencyLabel::_secondValue},
            {"SecondIconDefault", &CurrencyLabel::_secondIconDefault},
            {"SecondIconPremium", &CurrencyLabel::_secondIconPremium},
        });

void CurrencyLabel::SetPrice(const VOPrice& price) { ShowAmount(price, *_value, _iconDefault, _iconPremium); }

void CurrencyLabel::SetSecondPrice(const VOPrice& price)
{
    ShowAmount(price, *_secondValue, _secondIconDefault, _secondIconPremium);
}

}
