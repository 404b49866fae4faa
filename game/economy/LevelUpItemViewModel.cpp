#include "economy/LevelUpItemViewModel.h"

#include "economy/PriceViews.h"
#include "net/Changes.h"
#include "products/ProductToolTip.h"

namespace economy {
namespace {

// Opens the tooltip of the product that such a view shows.
class LevelUpItemToolTipTrigger final : public products::BaseProductToolTipTrigger {
public:
    static const engine::Table kTable;

private:
    ShopItem Product() const override { return _levelUpItem->Item(); }

    engine::Handle<LevelUpItemViewModel> _levelUpItem;
};

const engine::Table LevelUpItemToolTipTrigger::kTable =
    engine::Describe<LevelUpItemToolTipTrigger, feedback::BaseToolTipTrigger>(
        "LevelUpItemToolTipTrigger", {{"LevelUpItem", &LevelUpItemToolTipTrigger::_levelUpItem}});

}

const engine::Table LevelUpItemViewModel::kTable =
    engine::Describe<LevelUpItemViewModel, engine::Component>("LevelUpItemViewModel",
        {
            {"Icon", &LevelUpItemViewModel::_icon},
            {"Limit", &LevelUpItemViewModel::_limit},
            {"LimitBase", &LevelUpItemViewModel::_limitBase},
            {"NewIcon", &LevelUpItemViewModel::_newIcon},
            {"Price", &LevelUpItemViewModel::_price},
        });

void LevelUpItemViewModel::Show(const ShopItem& item, int level)
{
    _icon->SetProduct(item);
    GetObject().SetActive(static_cast<bool>(item));
    if (!item)
        return;
    const model::Club& club = _changes->Club();
    const bool isNew = level == item->ShopInfo->MinLevel;
    const int rise = GetCurrentBuyLimit(club, *item, level) - GetCurrentBuyLimit(club, *item, level - 1);
    _newIcon->SetActive(isNew);
    _limitBase->SetActive(!isNew && rise >= 1);
    _limit->SetText("+" + std::to_string(rise));
    ShowPrice(*_price, club, item->ShopInfo->Price);
}

}
