#pragma once

#include "feedback/tooltips/ToolTipManager.h"
#include "model/products/VOProductTemplate.h"

#include <string>
#include <utility>

namespace products {

// The tooltip that says what a product is and what it does.
struct ProductToolTipConfig final : feedback::IToolTipConfig {
    ProductToolTipConfig(engine::Ref<VOProductTemplate> product, feedback::BaseToolTipTrigger* trigger)
        : Product(std::move(product))
    {
        Trigger = trigger;
    }

    std::string PrefabName() const override { return "ProductToolTip"; }

    engine::Ref<VOProductTemplate> Product;
};

// The base of the triggers that open this tooltip. In its table a derived class names `BaseToolTipTrigger`.
class BaseProductToolTipTrigger : public feedback::BaseToolTipTrigger {
protected:
    virtual engine::Ref<VOProductTemplate> Product() const = 0; // Without one no tooltip opens.

    bool MayTrigger() const final { return static_cast<bool>(Product()); }
    void CreateToolTip(const glm::vec2& position) override
    {
        feedback::ToolTipManager::Instance().ShowToolTip(ProductToolTipConfig(Product(), this), position);
    }
};

}
