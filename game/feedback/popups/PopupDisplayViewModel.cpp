#include "feedback/popups/PopupDisplayViewModel.h"

#include "ui/Pieces.h"

namespace feedback {

const engine::Table PopupDisplayViewModel::kTable =
    engine::Describe<PopupDisplayViewModel, engine::Component>("PopupDisplayViewModel",
        {
            {"MoneyIcon", &PopupDisplayViewModel::_moneyIcon},
            {"PremiumIcon", &PopupDisplayViewModel::_premiumIcon},
            {"XpIcon", &PopupDisplayViewModel::_xpIcon},
            {"BreedingIcon", &PopupDisplayViewModel::_breedingIcon},
            {"Value", &PopupDisplayViewModel::_value},
            {"Description", &PopupDisplayViewModel::_description},
        });

void PopupDisplayViewModel::SetData(const PopupDisplayData& data)
{
    _data = data;
    ui::SetShown(_moneyIcon, data.ValueType == PopupValueType::Money);
    ui::SetShown(_premiumIcon, data.ValueType == PopupValueType::Premium);
    ui::SetShown(_xpIcon, data.ValueType == PopupValueType::Xp);
    ui::SetShown(_breedingIcon, data.ValueType == PopupValueType::BreedingChance);
    ui::SetText(_value, data.Value);
    ui::SetText(_description, data.Description);
}

}
