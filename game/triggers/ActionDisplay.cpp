#include "triggers/ActionDisplay.h"

#include "core/Localization.h"
#include "core/StringUtils.h"
#include "economy/PriceTexts.h"
#include "engine/base/Text.h"
#include "feedback/Icons.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/RewardActions.h"
#include "net/Changes.h"
#include "products/ProductUtils.h"

#include <algorithm>

namespace triggers {
namespace {

using core::Loca;
using products::ProductCategory;
namespace ProductUtils = products::ProductUtils;

// Returns the name for that amount. A text has a second form where the other number needs one.
std::string Counted(const std::string& key, int amount)
{
    const std::string form = key + (amount == 1 ? "_one" : "_many");
    return Loca::Get(core::EnsuredService<core::ILocalization>()->HasKey(form) ? form : key);
}

// Returns the display of so many things of one kind.
ActionDisplay Things(
    int amount, const std::string& icon, const std::string& name, const std::string& description)
{
    const std::string amountText = std::to_string(amount) + "x";
    return {.Icon = icon,
        .Name = name,
        .Description = description,
        .AmountText = amountText,
        .AmountWithName = amountText + " " + name,
        .ToolTipTitle = name,
        .ToolTipText = description};
}

ActionDisplay Display(const GrantBalanceAction& action)
{
    const std::string name = Counted(economy::GetCurrencyLocaKey(action.Currency), action.Amount);
    const std::string amount = core::StringUtils::FormatNumber(action.Amount);
    ActionDisplay display = Things(action.Amount, feedback::Icons::GetIconForCurrency(action.Currency), name,
        Loca::Get("balance_action_text", {{"currency", name}, {"amount", amount}}));
    display.AmountText = amount;
    display.SortValue = ActionSortValue::Balance;
    return display;
}

ActionDisplay Display(const GrantXpAction& action)
{
    return {.Icon = feedback::Icons::XP,
        .Name = std::string(engine::Trim(Loca::Get("xp_amount", {{"amount", ""}}))),
        .AmountText = core::StringUtils::FormatNumber(action.Amount),
        .AmountWithName = Loca::Get("xp_amount", {{"amount", action.Amount}}),
        .ToolTipTitle = Loca::Get("grant_xp_action_title"),
        .ToolTipText = Loca::Get("grant_xp_action_text", {{"amount", action.Amount}}),
        .SortValue = ActionSortValue::Xp};
}

ActionDisplay Display(const AddProductAction& action)
{
    ActionDisplay display =
        Things(action.Amount, "card_dummy", Counted("product_" + action.ProductId + "_name", action.Amount),
            ProductUtils::GetDescriptionTranslation(action.ProductId));
    display.Product = products::FindProduct(core::EnsuredService<net::IChanges>()->Club(), action.ProductId);
    if (const auto& product = display.Product) {
        display.Icon = product->Has(ProductCategory::avatar_colour) ? "icon_trikot_color"
            : product->Has(ProductCategory::emblem_colour)          ? "icon_wappenfarbe"
                                                           : ProductUtils::GetProductImageName(*product);
        display.SubIcon = product->ConvertibleInfo ? feedback::Icons::CARD_PART : "";
        display.IconColours = product->Colour;
    }
    return display;
}

ActionDisplay Display(const AddRandomProductOfCategoryAction& action)
{
    const std::string name = Loca::Get("category_" + engine::NameOf(action.Category));
    ActionDisplay display = Things(action.Amount, ProductUtils::GetProductCategoryImageName(action.Category),
        name,
        Loca::Get("random_product_by_category_action_text", {{"amount", action.Amount}, {"category", name}}));
    display.ToolTipTitle = Loca::Get("random_product_by_category_action_title");
    return display;
}

ActionDisplay Display(const AddBoosterAction& action)
{
    const std::string stem = "booster_" + action.BoosterId;
    return Things(action.Packs(), "icon_" + action.BoosterId + "_tiny",
        Counted(stem + "_name", action.Packs()), Loca::Get(stem + "_description"));
}

}

ActionDisplay DisplayOf(const IVisualizableAction& action)
{
    if (const auto* const money = dynamic_cast<const GrantBalanceAction*>(&action))
        return Display(*money);
    if (const auto* const xp = dynamic_cast<const GrantXpAction*>(&action))
        return Display(*xp);
    if (const auto* const product = dynamic_cast<const AddProductAction*>(&action))
        return Display(*product);
    if (const auto* const random = dynamic_cast<const AddRandomProductOfCategoryAction*>(&action))
        return Display(*random);
    if (const auto* const pack = dynamic_cast<const AddBoosterAction*>(&action))
        return Display(*pack);
    throw engine::Error(action.Type() + " has no text and no picture");
}

VisualizableActions Visualizable(const Actions& actions)
{
    VisualizableActions shown;
    for (const engine::Ref<VOAction>& action : actions) {
        if (const auto reward = engine::RefCast<IVisualizableAction>(action))
            shown.push_back(reward);
    }
    return shown;
}

VisualizableActions SortedForDisplay(const Actions& actions)
{
    VisualizableActions rewards = Visualizable(actions);
    std::ranges::stable_sort(rewards, {}, [](const auto& reward) { return DisplayOf(*reward).SortValue; });
    return rewards;
}

}
