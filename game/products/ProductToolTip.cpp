#include "products/ProductToolTip.h"

#include "engine/scene/Object.h"
#include "engine/scene/Operations.h"
#include "products/ProductViews.h"

namespace products {
namespace {

// Says what a product is and what it does.
class ProductToolTip final : public feedback::ToolTipViewFor<ProductToolTipConfig> {
public:
    static const engine::Table kTable;

private:
    void SetData(const ProductToolTipConfig& config) override { _card->Show(config.Product); }

    engine::Handle<ProductCardView> _card;
};

// Opens the tooltip of the product that a picture shows.
//     Card < styles/ProductCard + ProductToolTipTrigger ProductImage=Picture
class ProductToolTipTrigger final : public BaseProductToolTipTrigger {
public:
    static const engine::Table kTable;

private:
    engine::Ref<VOProductTemplate> Product() const override { return _productImage->Product(); }

    void CreateToolTip(const glm::vec2& position) override
    {
        BaseProductToolTipTrigger::CreateToolTip(position);
        _onProductTooltipShown();
    }

    engine::Handle<ProductImage> _productImage;
    engine::Binding _onProductTooltipShown;
};

const engine::Table ProductToolTip::kTable = engine::Describe<ProductToolTip, feedback::BaseToolTipView>(
    "ProductToolTip", {{"Card", &ProductToolTip::_card}});

const engine::Table ProductToolTipTrigger::kTable =
    engine::Describe<ProductToolTipTrigger, feedback::BaseToolTipTrigger>("ProductToolTipTrigger",
        {{"ProductImage", &ProductToolTipTrigger::_productImage},
            {"OnProductTooltipShown", &ProductToolTipTrigger::_onProductTooltipShown}});

}
}
