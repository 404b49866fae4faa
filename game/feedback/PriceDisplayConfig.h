#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "model/economy/Price.h"
#include "ui/ViewModelBehavior.h"

#include <optional>

namespace net {
class IChanges;
}

namespace feedback {

// A price is red when the player cannot pay it; what he gets for a sale never is.
NAMED_ENUM(PriceBuyType, Buy, Sell)

// Shows one price: icon and amount. Without one it is hidden.
class PriceDisplayConfig final : public ui::ViewModelBehavior {
public:
    PriceBuyType Type = PriceBuyType::Buy;
    bool CheckForSufficentBalance = true;

    const std::optional<economy::VOPrice>& Price() const { return _price; }
    void SetPrice(const std::optional<economy::VOPrice>& price);
    // A price in products takes the place of one in money. economy::ShowPrice chooses between the two.
    const std::optional<economy::ProductPrice>& PriceInProducts() const { return _priceInProducts; }
    void SetPriceInProducts(const economy::ProductPrice& price, const engine::Ref<engine::Sprite>& icon);

    static const engine::Table kTable;

private:
    void Init() override;
    void Refresh();
    bool IsAffordable() const;

    engine::Handle<engine::Image> _icon;
    engine::Handle<engine::Label> _priceLabel;
    engine::Colour _invalidColor{1, 0, 0, 1};
    engine::Handle<engine::Image>
        _plate; // optional; the button under the price turns quiet while it is too dear
    std::optional<engine::Colour> _plateColor; // its own, once taken
    std::optional<engine::Colour> _originalColor; // the label's own, once taken
    std::optional<economy::VOPrice> _price;
    std::optional<economy::ProductPrice> _priceInProducts;
    core::EnsuredService<net::IChanges> _changes;
};

}
