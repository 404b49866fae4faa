#pragma once

#include "engine/scene/Component.h"
#include "model/products/VOProductTemplate.h"
#include "model/products/VOUserProduct.h"

// The bases of what a prefab adds to a product's card. The card names them in `CardInfos` and
// `UserProductViews`, and hands them what it shows.
namespace products {

class BaseProductView : public engine::Component {
public:
    void SetProduct(const engine::Ref<VOProductTemplate>& product);

    static const engine::Table kTable;

protected:
    BaseProductView() = default;

    // Shows the view and returns whether there is a product to draw. An override calls it first.
    virtual bool Refresh();

    engine::Ref<VOProductTemplate> _product; // It is empty while the card is.
};

class BaseUserProductView : public engine::Component {
public:
    void SetProduct(const engine::Ref<VOUserProduct>& entry);

    static const engine::Table kTable;

protected:
    virtual void Refresh() = 0;

    engine::Ref<VOUserProduct> _product; // It is empty while the card shows no entry of the warehouse.
};

}
