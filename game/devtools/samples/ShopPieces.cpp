/*
 * Fills shop and warehouse pieces with made-up amounts, prices, limits and offers. ShopPieces
 * works from product and offer templates, adjusts them to reach a certain state and hands them to
 * the views when it is initialised. Two small views add a rarity dot and a bought count to product
 * cards. A click on an offer publishes a request for the offers popup.
 */
#include "core/Localization.h"
#include "economy/LevelUpItemViewModel.h"
#include "economy/PriceViews.h"
#include "economy/ShopItemToolTip.h"
#include "economy/SpecialOfferPreviewViewModel.h"
#include "economy/SpecialOffersManager.h"
#include "feedback/popups/PopupMessages.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "products/BaseProductView.h"
#include "products/ProductAmountViews.h"
#include "products/ProductUtils.h"
#include "ui/lists/ListProvider.h"

#include <array>

namespace devtools {
namespace {

using economy::Currency;
using economy::ShopItem;
using Offer = engine::Ref<economy::VOSpecialOffer>;

// A dot on a card, in the colour of the product's rarity.
class SampleRarityView final : public products::BaseProductView {
public:
    static const engine::Table kTable;

private:
    bool Refresh() override
    {
        // The base class decides whether there is a product to draw. If it says no, the colour
        // stays as it is and _product is not touched.
        if (!BaseProductView::Refresh())
            return false;
        GetObject().Get<engine::Image>()->SetColour(products::ProductUtils::GetColor(_product->Rarity));
        return true;
    }
};

// A label on a card that says how many of the entry were bought.
class SampleBoughtView final : public products::BaseUserProductView {
public:
    static const engine::Table kTable;

private:
    void Refresh() override
    {
        // A card without an entry gets an empty text, so no count from an earlier entry is left
        // standing.
        GetObject().Get<engine::Label>()->SetText(
            _product ? core::Loca::Get("sample_bought", {{"amount", _product->BuyCount}}) : "");
    }
};

// Fills the pieces of shop and warehouse that no screen has, on the page of products in scenes/kit.
class ShopPieces final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        ShowAmounts();
        ShowPrices();
        ShowCards();
        ShowToolTips();
        ShowOffers();
    }

    // Returns a copy, which the sample may change.
    ShopItem CopyOf(const char* id) const
    {
        // The id has to name a product of the club's templates, as the result is copied at once.
        return engine::MakeRef<products::VOProductTemplate>(products::ProductOf(_changes->Club(), id));
    }

    void ShowAmounts()
    {
        _entry->SetProductEntry(products::VOProductEntry{"product_drink_gold", 3});
        // Both lines ask for five keys, one with 2 held and one with 5, so one shows too few and
        // the other just enough.
        _quantities->Show<products::ProductQuantity>(std::array{2, 5}, [this](auto& line, int held) {
            line.SetProductCount(products::ProductUserCount{{CopyOf("product_booster_key"), 5}, held});
        });
    }

    void ShowPrices()
    {
        _oneAmount->SetPrice({Currency::Premium, 12});
        _twoAmounts->SetPrice({Currency::Default, 2500});
        _twoAmounts->SetSecondPrice({Currency::Premium, 3});
        // A price may also be paid in products. This one costs two scarves and is shown for two
        // pieces, so the display gets the doubled price.
        economy::Price scarves;
        scarves.Type = economy::PriceType::Product;
        scarves.Products = {{"product_souvenir_scarf", 2}};
        economy::ShowPrice(*_inProducts, _changes->Club(), scarves.Times(2));
    }

    // The drink opens at level 3, and every second level allows two more.
    void ShowCards()
    {
        const ShopItem drink = CopyOf("product_drink_gold");
        products::ProductShopInfo& info = *drink->ShopInfo;
        info.MinLevel = 3;
        // One assignment sets all three values to 2: the limit at the start, the levels between
        // two raises, and the size of a raise.
        info.BuyLimitStart = info.BuyLimitIncrease = info.BuyLimitIncreaseAmount = 2;
        // The same drink is shown at its opening level and at the two after it, so that at least
        // one raise of the limit falls among the cards.
        _levelUpItems->Show<economy::LevelUpItemViewModel>(
            std::array{3, 4, 5}, [&](auto& card, int level) { card.Show(drink, level); });

        // The card is filled from an entry of the user and not from a template, because only the
        // entry has a bought count. A SampleBoughtView on it can then show the 2.
        const auto entry = engine::MakeRef<products::VOUserProduct>();
        entry->ProductId = "product_souvenir_cup";
        entry->BuyCount = 2;
        _card->ShowEntry(entry);
    }

    void ShowToolTips()
    {
        // Three plates for three cases: the first item keeps its own values, the second asks for
        // level 99, and the third costs 90,000 in the premium currency.
        const std::array items{
            CopyOf("product_drink_bronze"), CopyOf("product_contract_gold"), CopyOf("product_training_gold")};
        items[1]->ShopInfo->MinLevel = 99;
        items[2]->ShopInfo->Price = {Currency::Premium, 90'000};
        _toolTips->Show<feedback::BaseToolTipView>(items,
            [](auto& plate, auto& item) { plate.ReadData(economy::ShopItemToolTipConfig(item, nullptr)); });
    }

    void ShowOffers()
    {
        _offers->Show<economy::SpecialOfferPreviewViewModel>(
            std::array{"offer_drinks", "offer_keys_big"}, [this](auto& card, const char* id, int index) {
                // The template is copied before its feature type is set, because the manager hands
                // out its own. The id has to be known to the manager, since the result is used
                // directly.
                const auto kind =
                    engine::MakeRef<economy::VOSpecialOfferTemplate>(*_manager->GetTemplate(id));
                // The first card is a plain offer and the second a featured one, whatever their
                // templates say.
                kind->FeatureType =
                    index == 0 ? triggers::FeaturedType::None : triggers::FeaturedType::Featured;
                // The offer itself carries only its id; everything else the card shows comes from
                // the adjusted template.
                card.Show(engine::MakeRef<economy::VOSpecialOffer>(economy::VOSpecialOffer{.Id = id}), kind);
            });
    }

    // The offer is not open to the club, so its popup sells nothing.
    void OpenOffer(const Offer& offer)
    {
        const auto data = engine::MakeRef<economy::SpecialOffersNotificationData>();
        data->Offers = {offer};
        _bus->Publish(feedback::ShowPopupMessage(this, {"SpecialOffersNotification", {}, data}));
    }

    engine::Handle<products::ProductEntryViewModel> _entry;
    engine::Handle<economy::CurrencyLabel> _oneAmount, _twoAmounts;
    engine::Handle<feedback::PriceDisplayConfig> _inProducts;
    engine::Handle<products::ProductCardView> _card;
    engine::Handle<ui::ListConfig> _quantities, _levelUpItems, _toolTips, _offers;
    // The club is read through this service each time, so the templates are those of the current
    // state.
    core::EnsuredService<net::IChanges> _changes;
    core::EnsuredService<economy::ISpecialOffersManager> _manager;
};

const engine::Table SampleRarityView::kTable =
    engine::Describe<SampleRarityView, products::BaseProductView>("SampleRarityView");

const engine::Table SampleBoughtView::kTable =
    engine::Describe<SampleBoughtView, products::BaseUserProductView>("SampleBoughtView");

// The last two names lead to the same method, so a click on the offer and a click on its buy
// button both open the popup.
const engine::Table ShopPieces::kTable = engine::Describe<ShopPieces, ui::ViewModelBehavior>("ShopPieces",
    {
        {"Entry", &ShopPieces::_entry},
        {"Quantities", &ShopPieces::_quantities},
        {"OneAmount", &ShopPieces::_oneAmount},
        {"TwoAmounts", &ShopPieces::_twoAmounts},
        {"InProducts", &ShopPieces::_inProducts},
        {"LevelUpItems", &ShopPieces::_levelUpItems},
        {"Card", &ShopPieces::_card},
        {"ToolTips", &ShopPieces::_toolTips},
        {"Offers", &ShopPieces::_offers},
    },
    {{"OnOfferClicked", &ShopPieces::OpenOffer}, {"BuySpecialOffer", &ShopPieces::OpenOffer}});

}
}
