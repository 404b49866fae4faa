#include "core/Localization.h"
#include "core/StringUtils.h"
#include "engine/base/Text.h"
#include "engine/canvas/DropDown.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Toggle.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/hints/HintViewModel.h"
#include "feedback/popups/BaseNotification.h"
#include "model/products/CraftingChanges.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "products/CraftingManagers.h"
#include "products/ProductUtils.h"
#include "products/ProductViews.h"
#include "ui/BaseWindow.h"
#include "ui/Pieces.h"
#include "ui/lists/SwipeList.h"
#include "ui/widgets/ProgressBar.h"

#include <algorithm>
#include <set>

namespace products {
namespace {

using core::Loca;
using economy::ShopCategory;
using Part = engine::Ref<VOProductTemplate>;

// Returns how much of one set the club has; 1 is a full set.
float ShareOf(const model::Club& club, const VOProductTemplate& part)
{
    return static_cast<float>(GetProductCount(club, part.Id))
        / static_cast<float>(part.ConvertibleInfo->RequiredAmount);
}

// The bar of a full set is green.
void ColourBar(ui::ProgressBar& bar, float share)
{
    bar.Color = ui::StyleColour(share >= 1 ? "success" : "primary");
}

struct ConvertibleDetailNotificationData final : feedback::BaseNotificationData {
    Part Product;
};

// One kind of parts: what they make, how many there are, and what can be done with them.
class ConvertibleDetailNotification final
    : public feedback::AbstractNotification<ConvertibleDetailNotificationData> {
public:
    void Redeem()
    {
        if (IsOpen())
            _converter->ConvertProduct(_part);
    }

    void Mill()
    {
        if (IsOpen())
            _crafting->MillCraftable(_part, GetProductCount(_changes->Club(), _part->Id));
    }

    static const engine::Table kTable;

private:
    void ProcessData(const ConvertibleDetailNotificationData& data) override
    {
        const model::Club& club = _changes->Club();
        _part = data.Product;
        const float share = ShareOf(club, *_part);
        ColourBar(*_bar, share);
        _cardView->SetData(FindResultOf(club, *_part), _part, 0);
        _redeemText->SetText(
            Loca::Get(share >= 1 ? "convertible_detail_convert" : "convertible_detail_complete"));
        _millButton->SetActive(_part->CraftingInfo.has_value());
        if (share < 1)
            _hint->Show({"convertible_detail", Loca::Get("convertible_detail_hint")});
        else
            _hint->Hide();
    }

    engine::Handle<ProductCardView> _cardView;
    engine::Handle<ui::ProgressBar> _bar;
    engine::Handle<engine::Label> _redeemText;
    engine::Handle<engine::Object> _millButton;
    engine::Handle<feedback::HintViewModel> _hint;
    core::EnsuredService<IProductConverterManager> _converter;
    core::EnsuredService<ICraftingManager> _crafting;
    core::EnsuredService<net::IChanges> _changes;
    Part _part;
};

const engine::Table ConvertibleDetailNotification::kTable =
    engine::Describe<ConvertibleDetailNotification, feedback::BaseNotification>(
        "ConvertibleDetailNotification",
        {
            {"CardView", &ConvertibleDetailNotification::_cardView},
            {"CollectionProgress", &ConvertibleDetailNotification::_bar},
            {"RedeemText", &ConvertibleDetailNotification::_redeemText},
            {"MillButton", &ConvertibleDetailNotification::_millButton},
            {"Hint", &ConvertibleDetailNotification::_hint},
        },
        {{"Redeem", &ConvertibleDetailNotification::Redeem}, {"Mill", &ConvertibleDetailNotification::Mill}});

// One kind of parts in the list. A press opens its detail.
class UserPartViewModel final : public engine::Component {
public:
    void Show(const Part& part)
    {
        _part = part;
        ColourBar(*_bar, ShareOf(_changes->Club(), *part));
        _card->Show(part);
    }

    void OnClick()
    {
        const core::MongoId result = _part->ConvertibleInfo->Result;
        const auto data = engine::MakeRef<ConvertibleDetailNotificationData>();
        data->Title = ProductUtils::GetTranslation(result);
        data->Content = ProductUtils::GetDescriptionTranslation(result);
        data->Product = _part;
        _bus->Publish(feedback::ShowPopupMessage(this, {"ConvertibleDetailNotification", {}, data}));
    }

    static const engine::Table kTable;

private:
    engine::Handle<ProductCardView> _card;
    engine::Handle<ui::ProgressBar> _bar;
    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<net::IChanges> _changes;
    Part _part;
};

const engine::Table UserPartViewModel::kTable =
    engine::Describe<UserPartViewModel, engine::Component>("UserPartViewModel",
        {{"Card", &UserPartViewModel::_card}, {"CollectionProgress", &UserPartViewModel::_bar}},
        {{"OnClick", &UserPartViewModel::OnClick}});

// The club's parts, the rarest and fullest first, and its dust.
class ProductPartsWindow final : public ui::BaseWindow {
public:
    void SetCategoryFilter(int option)
    {
        _activeCategory = _categories.at(option);
        RefreshRarityFilter();
    }

    void RefreshRarityFilter() { RefreshParts(ui::ListPlace::Start); }

    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        On<ProductsChangedMessage>([this](auto&) { RefreshParts(ui::ListPlace::Keep); });
        On<economy::CurrencyChangedMessage>([this](auto& message) {
            if (message.Currency != economy::Currency::Dust)
                return;
            feedback::EffectsHelper::PlayMove(*_bus.Service(), "icon_currency_dust",
                static_cast<int>(message.To - message.From), Transform().Position(),
                _dustAmount->Transform().Position(), {}, "XPSparcleEffect");
            RefreshDust();
        });
        if (_categories.empty())
            OfferCategories();
        RefreshDust();
        RefreshRarityFilter();
    }

    std::vector<ShopCategory> CategoriesOf(const VOProductTemplate& part) const
    {
        const Part result = FindResultOf(_changes->Club(), part);
        return result && result->ShopInfo ? result->ShopInfo->Categories : std::vector<ShopCategory>();
    }

    // The choice has the categories in which anything is made of parts, and is hidden when there is none.
    void OfferCategories()
    {
        std::set<ShopCategory> found;
        for (const Part& product : _changes->Club().Templates->Products->Templates) {
            for (const ShopCategory category : CategoriesOf(*product))
                found.insert(category);
        }
        found.erase(ShopCategory::All);
        _categories = {ShopCategory::All};
        _categories.insert(_categories.end(), found.begin(), found.end());
        std::vector<std::string> names;
        for (const ShopCategory category : _categories)
            names.push_back(Loca::Get("shop_category_" + engine::ToLower(engine::NameOf(category))));
        _categoryFilter->SetOptions(names);
        _categoryFilter->GetObject().SetActive(!found.empty());
    }

    void RefreshDust()
    {
        _dustAmount->SetText(
            core::StringUtils::FormatNumber(BalanceOf(_changes->Club(), economy::Currency::Dust)));
    }

    void RefreshParts(ui::ListPlace place)
    {
        const model::Club& club = _changes->Club();
        std::vector<Part> parts;
        for (const auto& entry : club.User->Warehouse) {
            const Part part = FindProduct(club, entry->ProductId);
            if (entry->Count < 1 || !part || !FindResultOf(club, *part))
                continue;
            if (_activeCategory == ShopCategory::All
                || std::ranges::count(CategoriesOf(*part), _activeCategory) > 0)
                parts.push_back(part);
        }
        if (parts.empty())
            _hint->Hide(); // The empty list says why.
        else if (!_hint->Config())
            _hint->Show({"product_parts_window", Loca::Get("product_parts_window_hint")});
        _emptyText->SetText(Loca::Get(
            parts.empty() ? "product_parts_window_no_parts_hint" : "product_parts_window_filtered_hint"));

        for (const ProductRarity rarity : engine::AllOf<ProductRarity>()) {
            const engine::Toggle& filter = *_rarityFilters.at(static_cast<size_t>(rarity));
            const auto isOfIt = [rarity](const Part& part) { return part->Rarity == rarity; };
            filter.GetObject()
                .GetBelow<engine::Label>(engine::Inactive::Include)
                ->SetText(Loca::Get("product_rarity_" + engine::NameOf(rarity)) + " ("
                    + std::to_string(std::ranges::count_if(parts, isOfIt)) + ")");
            if (!filter.IsOn())
                std::erase_if(parts, isOfIt);
        }
        std::ranges::stable_sort(parts, std::greater(),
            [&](const Part& part) { return std::pair(part->Rarity, ShareOf(club, *part)); });
        _partsList->Show<UserPartViewModel>(
            parts, [](auto& cell, auto& part) { cell.Show(part); }, place);
    }

    engine::Handle<engine::Label> _dustAmount, _emptyText;
    engine::Handle<feedback::HintViewModel> _hint;
    std::vector<engine::Handle<engine::Toggle>> _rarityFilters; // From common to legendary.
    engine::Handle<engine::DropDown> _categoryFilter;
    engine::Handle<ui::SwipeListConfig> _partsList;
    core::EnsuredService<net::IChanges> _changes;
    std::vector<ShopCategory> _categories; // As the choice lists them.
    ShopCategory _activeCategory = ShopCategory::All;
};

const engine::Table ProductPartsWindow::kTable =
    engine::Describe<ProductPartsWindow, ui::BaseWindow>("ProductPartsWindow",
        {
            {"DustAmount", &ProductPartsWindow::_dustAmount},
            {"EmptyText", &ProductPartsWindow::_emptyText},
            {"Hint", &ProductPartsWindow::_hint},
            {"RarityFilters", &ProductPartsWindow::_rarityFilters},
            {"CategoryFilter", &ProductPartsWindow::_categoryFilter},
            {"PartsList", &ProductPartsWindow::_partsList},
        },
        {
            {"SetCategoryFilter", &ProductPartsWindow::SetCategoryFilter},
            {"RefreshRarityFilter", &ProductPartsWindow::RefreshRarityFilter},
        });

}
}
