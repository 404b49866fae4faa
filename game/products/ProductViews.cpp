/*
 * Draws products on images, cards and popups. DrawProduct picks the sprite and its two colours,
 * and both the popup picture and ProductImage go through it. A card is filled in one pass by
 * SetData: the picture and the info views get the product first, the card hides itself if there is
 * none, and then come the texts, the worth, the limit and finally either the progress or the count
 * and price. The card keeps no product of its own but asks its ProductImage for it.
 */
#include "products/ProductViews.h"

#include "core/Localization.h"
#include "core/StringUtils.h"
#include "economy/PriceViews.h"
#include "engine/base/Text.h"
#include "feedback/PriceDisplayConfig.h"
#include "feedback/popups/NotificationData.h"
#include "feedback/popups/NotificationPicture.h"
#include "model/economy/ShopChanges.h"
#include "model/products/VOProductTemplate.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "products/BaseProductView.h"
#include "products/ProductUtils.h"
#include "ui/Colours.h"
#include "ui/Pieces.h"
#include "ui/widgets/ProgressBar.h"

namespace products {
namespace {

// The shop gives this limit to what has none; nobody wants to read "0/999".
constexpr int kNoLimit = 999;

// Shows the product that a standard popup is about.
class NotificationProduct final : public engine::Component, public feedback::INotificationPicture {
public:
    bool ShowPicture(const feedback::StandardNotificationData& data) override
    {
        GetObject().SetActive(static_cast<bool>(data.Product));
        if (data.Product)
            DrawProduct(*_image, *data.Product);
        // The object's own active flag doubles as the answer, so this is true exactly when the
        // popup's data carries a product.
        return GetObject().IsActiveSelf();
    }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Image> _image;
};

const engine::Table NotificationProduct::kTable = engine::Describe<NotificationProduct, engine::Component>(
    "NotificationProduct", {{"Image", &NotificationProduct::_image}});

}

void DrawProduct(engine::Image& image, const VOProductTemplate& product)
{
    // The order of the cases matters: a product with a Colour is drawn as a colour pair even if
    // IsLook() holds for it as well.
    if (product.Colour) {
        // Only the Avatar category gets the kit sprite; every other category of colours is drawn
        // on the emblem.
        const bool isKit = product.Colour->Category == club::ColourCategory::Avatar;
        image.SetSprite(engine::Sprite::Load(isKit ? "colours_kit" : "colours_emblem"));
        image.SetColour(ui::ColourOf(product.Colour->PrimaryColour));
        image.SetSecond(ui::ColourOf(product.Colour->SecondaryColour));
    } else if (product.IsLook()) {
        // The sprite's name is built from the product's id, so each look needs a sprite named
        // after it.
        image.SetSprite(engine::Sprite::Load("icon_" + product.Id.Value()));
        image.SetColour(ui::StyleColour("text")); // The cards of rare things are blue.
        image.SetSecond(ui::StyleColour("secondary"));
    } else {
        image.SetSprite(ProductUtils::GetProductImageSprite(product));
        // Every branch sets both colours, because the same image may have shown a tinted product
        // before and would keep its colours.
        image.SetColour({});
        image.SetSecond({});
    }
}

const engine::Table ProductImage::kTable = engine::Describe<ProductImage, engine::Component>(
    "ProductImage", {{"Image", &ProductImage::_image}, {"PlaceholderIcon", &ProductImage::_placeholderIcon}});

void ProductImage::SetProduct(const engine::Ref<VOProductTemplate>& product)
{
    // This is stored even when it is null, because ProductCardView::Product() reads the card's
    // product from here.
    _product = product;
    _image->GetObject().SetActive(product || _placeholderIcon);
    if (product) {
        DrawProduct(*_image, *product);
        return;
    }
    _image->SetSprite(_placeholderIcon.Get());
    // Takes away the colours that the last product may have left, so that the placeholder is not
    // tinted by them.
    _image->SetColour({});
    _image->SetSecond({});
}

const engine::Table ProductCardView::kTable =
    engine::Describe<ProductCardView, engine::Component>("ProductCardView",
        {
            {"Background", &ProductCardView::_background},
            {"Glow", &ProductCardView::_glow},
            {"ProductImage", &ProductCardView::_productImage},
            {"Name", &ProductCardView::_name},
            {"Description", &ProductCardView::_description},
            {"Rarity", &ProductCardView::_rarity},
            {"Amount", &ProductCardView::_amount},
            {"Limit", &ProductCardView::_limit},
            {"LimitBase", &ProductCardView::_limitBase},
            {"Count", &ProductCardView::_count},
            {"CountBase", &ProductCardView::_countBase},
            {"PuzzleIcon", &ProductCardView::_puzzleIcon},
            {"Price", &ProductCardView::_price},
            {"PriceStandIn", &ProductCardView::_priceStandIn},
            {"KeepsPrice", &ProductCardView::_keepsPrice},
            {"Progress", &ProductCardView::_progress},
            {"ProgressBar", &ProductCardView::_progressBar},
            {"CardInfos", &ProductCardView::_cardInfos},
            {"UserProductViews", &ProductCardView::_userProductViews},
        });

void ProductCardView::ShowEntry(const engine::Ref<VOUserProduct>& entry)
{
    // A null entry skips the search and reaches Show as a null product, which hides the card. The
    // views below are then handed the null entry too, so they have to cope with it.
    Show(entry ? FindProduct(_changes->Club(), entry->ProductId) : nullptr);
    for (const engine::Handle<BaseUserProductView>& view : _userProductViews)
        view->SetProduct(entry);
}

void ProductCardView::SetData(const engine::Ref<VOProductTemplate>& product,
    const engine::Ref<VOProductTemplate>& infoTemplate, int forceCount)
{
    // Picture, worth, limit and count come from `product`, while name, description and progress
    // come from `infoTemplate` if there is one.
    _productImage->SetProduct(product);
    GetObject().SetActive(static_cast<bool>(product));
    // This loop stands before the early return so that the info views also hear of a null product
    // and do not keep the last one.
    for (const engine::Handle<BaseProductView>& view : _cardInfos)
        view->SetProduct(product);
    if (!product)
        return;

    // A card with a bar says already that it is about parts, so it has the plain name of what they make.
    const VOProductTemplate& info = infoTemplate ? *infoTemplate : *product;
    // The bar needs a style with a progress label and something convertible. `infoTemplate` is not
    // required: a product that is itself convertible gets a bar as well.
    const bool hasBar = _progress && info.ConvertibleInfo;
    ui::SetText(
        _name, ProductUtils::GetTranslation(hasBar ? core::MongoId(info.ConvertibleInfo->Result) : info.Id));
    if (_description)
        _description->SetText(ProductUtils::GetDescriptionTranslation(info.Id));
    // The puzzle icon marks a convertible product only where no bar does. In a style without a
    // progress label, a part thus keeps its own name and gets the icon.
    ui::SetShown(_puzzleIcon, product->ConvertibleInfo && !hasBar);
    ShowWorth(*product);
    ShowLimit(*product, infoTemplate && infoTemplate->ConvertibleInfo);
    if (hasBar)
        ShowProgress(info);
    else
        ShowCountOrPrice(*product, forceCount);
}

void ProductCardView::ShowWorth(const VOProductTemplate& product)
{
    const std::string rarity = engine::NameOf(product.Rarity);
    const std::optional<club::PlayerQuality> quality = product.ConsumableQuality();
    ui::PaintCard(_background, rarity);
    ui::SetIcon(_glow, quality ? "icon_glow_" + engine::ToLower(engine::NameOf(*quality)) : "");
    if (_rarity)
        _rarity->SetText(core::Loca::Get("product_rarity_" + rarity));
    // In styles with an amount label, exactly one of amount and name is active. The name is
    // switched on again explicitly, since the card may have shown money before. Such a style must
    // have a name label too, because it is used here without a test.
    if (_amount) {
        _amount->GetObject().SetActive(product.BalanceInfo.has_value());
        _name->GetObject().SetActive(!product.BalanceInfo);
        if (product.BalanceInfo)
            _amount->SetText(core::StringUtils::FormatNumber(product.BalanceInfo->Amount));
    }
}

void ProductCardView::ShowLimit(const VOProductTemplate& product, bool showsPart)
{
    if (!_limit)
        return;
    const model::Club& club = _changes->Club();
    // A limit of 0 stands for "show none", and the club is asked for a limit only if the product
    // is in the shop, is no look and the card is not about a part.
    const int limit = product.ShopInfo && !showsPart && !product.IsLook() // A look is owned or not.
        ? economy::GetCurrentBuyLimit(club, product, club.User->CurrentLevel)
        : 0;
    // Limits from 1 to 998 are shown. With a limit of 5 and a buy amount of 3 the label gets the
    // fraction of 3 and 5; with 0 or 999 the base is hidden and the label's text is left alone.
    _limitBase->SetActive(limit >= 1 && limit < kNoLimit);
    if (_limitBase->IsActiveSelf())
        _limit->SetText(ui::Fraction(economy::GetBuyAmount(club, product), limit));
}

void ProductCardView::ShowProgress(const VOProductTemplate& part)
{
    // SetData comes here only when the card has a progress label and the part has ConvertibleInfo,
    // so neither is tested again.
    const int held = GetProductCount(_changes->Club(), part.Id),
              needed = part.ConvertibleInfo->RequiredAmount;
    _progress->SetText(ui::Fraction(held, needed));
    // The text may go past the goal, but the bar may not: 12 held of 10 needed are written as 12
    // and 10, while the bar gets 10 of 10.
    ui::SetAmount(_progressBar, std::min(held, needed), needed);
}

void ProductCardView::ShowCountOrPrice(const VOProductTemplate& product, int forceCount)
{
    // A style without a count label counts as 0 even if `forceCount` is given, so the price is not
    // pushed aside by a number that nobody could see.
    const int count = !_count ? 0
        : forceCount >= 1     ? forceCount
                              : GetProductCount(_changes->Club(), product.Id);
    ui::SetShown(_countBase, count >= 1);
    ui::SetText(_count, std::to_string(count) + "x");
    if (!_price)
        return;
    // With a count of 3 the price gives way unless _keepsPrice is set; with 0 it is shown. A
    // product without ShopInfo has no price in either case.
    const bool showsPrice = (count < 1 || _keepsPrice) && product.ShopInfo;
    if (showsPrice)
        economy::ShowPrice(*_price, _changes->Club(), product.ShopInfo->Price);
    else
        _price->SetPrice(std::nullopt);
    ui::SetShown(_priceStandIn, !showsPrice);
}

}
