#include "products/ProductAmountViews.h"

#include "net/Changes.h"
#include "products/ProductToolTip.h"
#include "ui/Pieces.h"

namespace products {
namespace {

// Opens the tooltip of the product that an entry shows.
class ProductEntryToolTipTrigger final : public BaseProductToolTipTrigger {
public:
    static const engine::Table kTable;

private:
    engine::Ref<VOProductTemplate> Product() const override
    {
        const std::optional<VOProductEntry>& entry = _productEntryVM->ProductEntry();
        return entry ? entry->ProductTemplate(_changes->Club()) : nullptr;
    }

    engine::Handle<ProductEntryViewModel> _productEntryVM;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table ProductEntryToolTipTrigger::kTable =
    engine::Describe<ProductEntryToolTipTrigger, feedback::BaseToolTipTrigger>(
        "ProductEntryToolTipTrigger", {{"ProductEntryVM", &ProductEntryToolTipTrigger::_productEntryVM}});

}

const engine::Table ProductEntryViewModel::kTable =
    engine::Describe<ProductEntryViewModel, engine::Component>("ProductEntryViewModel",
        {{"ProductImage", &ProductEntryViewModel::_productImage}, {"Count", &ProductEntryViewModel::_count}});

void ProductEntryViewModel::SetProductEntry(const std::optional<VOProductEntry>& entry)
{
    _productEntry = entry;
    GetObject().SetActive(entry.has_value());
    if (!entry)
        return;
    if (_productImage)
        _productImage->SetProduct(entry->ProductTemplate(_changes->Club()));
    ui::SetText(_count, std::to_string(entry->Amount) + "x");
}

const engine::Table ProductQuantity::kTable =
    engine::Describe<ProductQuantity, engine::Component>("ProductQuantity",
        {
            {"Count", &ProductQuantity::_count},
            {"Image", &ProductQuantity::_image},
            {"HighlightValidCount", &ProductQuantity::HighlightValidCount},
            {"ShowUserCount", &ProductQuantity::ShowUserCount},
        });

void ProductQuantity::SetProductCount(const std::optional<ProductUserCount>& amount)
{
    GetObject().SetActive(amount.has_value());
    if (!amount)
        return;
    const std::string numbers =
        ShowUserCount ? ui::Fraction(amount->UserCount, amount->Count) : std::to_string(amount->Count) + "x";
    _count->SetText(amount->UnlockableProductText.empty() ? numbers : amount->UnlockableProductText);
    _image->SetProduct(amount->Product);
    _originalColor = _originalColor.value_or(_count->Colour());
    const bool isShort = HighlightValidCount && amount->UserCount < amount->Count;
    _count->SetColour(isShort ? ui::StyleColour("warning") : *_originalColor);
}

}
