#pragma once

#include "core/Services.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"

#include <optional>
#include <vector>

namespace feedback {
class PriceDisplayConfig;
}
namespace net {
class IChanges;
}
namespace ui {
class ProgressBar;
}

// The components that show products on cards and in rows. They draw when they are given data, and not again
// when the club changes: that is the screen's task.
namespace products {

class BaseProductView;
class BaseUserProductView;
struct VOProductTemplate;
struct VOUserProduct;

// Puts a product's picture on an image. Patterns and pairs of colours are drawn in two colours.
void DrawProduct(engine::Image& image, const VOProductTemplate& product);

// Shows a product's picture.
class ProductImage final : public engine::Component {
public:
    const engine::Ref<VOProductTemplate>& Product() const { return _product; }
    // Without a product the placeholder is shown, or nothing.
    void SetProduct(const engine::Ref<VOProductTemplate>& product);

    static const engine::Table kTable;

private:
    engine::Handle<engine::Image> _image;
    engine::Asset<engine::Sprite> _placeholderIcon;
    engine::Ref<VOProductTemplate> _product;
};

// Fills a product's card: styles/ProductCard, ItemCard, StoreCard, PartCard or PackItem. Each style has only
// some of the parts.
//     card.Show(product);
class ProductCardView final : public engine::Component {
public:
    const engine::Ref<VOProductTemplate>& Product() const { return _productImage->Product(); }

    // Without a product the card is hidden. It says how many the club has, or else the price.
    void Show(const engine::Ref<VOProductTemplate>& product) { SetData(product, {}, 0); }
    // Shows the product of an entry of the warehouse, and hands the entry to the views that want one.
    void ShowEntry(const engine::Ref<VOUserProduct>& entry);
    // `infoTemplate` is a part of the product, whose progress the card then shows. A `forceCount` of 1 or
    // more is shown in place of what the club has.
    void SetData(const engine::Ref<VOProductTemplate>& product,
        const engine::Ref<VOProductTemplate>& infoTemplate, int forceCount);

    static const engine::Table kTable;

private:
    void ShowWorth(const VOProductTemplate& product);
    void ShowLimit(const VOProductTemplate& product, bool showsPart);
    void ShowProgress(const VOProductTemplate& part);
    void ShowCountOrPrice(const VOProductTemplate& product, int forceCount);

    engine::Handle<engine::Image> _background, _glow;
    engine::Handle<ProductImage> _productImage;
    engine::Handle<engine::Label> _name, _description, _rarity, _limit, _count, _progress;
    engine::Handle<engine::Label> _amount; // It replaces the name of a product that is money.
    engine::Handle<engine::Object> _limitBase, _countBase, _puzzleIcon;
    engine::Handle<feedback::PriceDisplayConfig> _price;
    engine::Handle<engine::Object> _priceStandIn; // It is shown while the price is not.
    bool _keepsPrice = false; // The price is shown beside the count, too.
    engine::Handle<ui::ProgressBar> _progressBar;
    std::vector<engine::Handle<BaseProductView>> _cardInfos;
    std::vector<engine::Handle<BaseUserProductView>> _userProductViews;
    core::EnsuredService<net::IChanges> _changes;
};

}
