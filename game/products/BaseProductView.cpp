/*
 * Stores what a card hands to its views and redraws at once through the virtual Refresh, so a new
 * or empty product replaces the old drawing.
 */
#include "products/BaseProductView.h"

#include "engine/base/Table.h"
#include "engine/scene/Object.h"

namespace products {

const engine::Table BaseProductView::kTable =
    engine::Describe<BaseProductView, engine::Component>("BaseProductView");

void BaseProductView::SetProduct(const engine::Ref<VOProductTemplate>& product)
{
    _product = product;
    Refresh();
}

bool BaseProductView::Refresh()
{
    // This happens without a product too, so hiding an empty view is left to the override.
    GetObject().SetActive(true);
    return static_cast<bool>(_product);
}

const engine::Table BaseUserProductView::kTable =
    engine::Describe<BaseUserProductView, engine::Component>("BaseUserProductView");

void BaseUserProductView::SetProduct(const engine::Ref<VOUserProduct>& entry)
{
    _product = entry;
    Refresh();
}

}
