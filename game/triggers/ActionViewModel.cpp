#include "triggers/ActionViewModel.h"

#include "core/Localization.h"
#include "model/products/VOProductTemplate.h"
#include "products/ProductViews.h"
#include "triggers/ActionDisplay.h"
#include "ui/Pieces.h"

namespace triggers {

const engine::Table ActionViewModel::kTable =
    engine::Describe<ActionViewModel, engine::Component>("ActionViewModel",
        {
            {"Icon", &ActionViewModel::_icon},
            {"SubIcon", &ActionViewModel::_subIcon},
            {"Card", &ActionViewModel::_card},
            {"CollectedBg", &ActionViewModel::_collectedBg},
            {"SparkleEffect", &ActionViewModel::_sparkleEffect},
            {"Amount", &ActionViewModel::_amount},
            {"Name", &ActionViewModel::_name},
            {"Description", &ActionViewModel::_description},
            {"Chance", &ActionViewModel::_chance},
            {"ChanceBase", &ActionViewModel::_chanceBase},
        });

void ActionViewModel::Show(const engine::Ref<VOAction>& action, Look look)
{
    _action = engine::RefCast<IVisualizableAction>(action);
    _isUnsure = false;
    GetObject().SetActive(static_cast<bool>(_action));
    if (!_action)
        return;

    const ActionDisplay display = DisplayOf(*_action);
    if (display.Product) {
        products::DrawProduct(*_icon, *display.Product);
    } else {
        _icon->SetSprite(engine::Sprite::Load(display.Icon));
        _icon->SetColour({});
        _icon->SetSecond({});
    }
    ui::SetIcon(_subIcon, display.SubIcon);
    ui::SetText(_name, display.Name);
    ui::SetText(_description, display.Description);
    _amount->SetText(display.AmountText);
    _amount->GetObject().SetActive(true);
    ui::SetShown(_chanceBase, false);
    ui::PaintCard(_card, look == Look::Plain ? "common" : "gold");
    ui::SetShown(_collectedBg, look != Look::Plain);
    ui::SetShown(_sparkleEffect, look == Look::Sparkling);
}

void ActionViewModel::Show(const VOActionWithChance& reward)
{
    Show(reward.Action);
    if (!_action)
        return;
    _isUnsure = reward.Chance < 100;
    const bool showsAmount = !_isUnsure && _action->Amount >= 2;
    _amount->GetObject().SetActive(showsAmount);
    _chanceBase->SetActive(!showsAmount);
    _chance->SetText(std::to_string(reward.Chance) + "%");
}

glm::vec3 ActionViewModel::IconPosition() const { return _icon->Transform().Position(); }

std::string ActionViewModel::ToolTipTitle() const { return _action ? DisplayOf(*_action).ToolTipTitle : ""; }

std::string ActionViewModel::ToolTipText() const
{
    if (!_action)
        return "";
    const std::string text = DisplayOf(*_action).ToolTipText;
    return _isUnsure ? text + "\n" + core::Loca::Get("action_with_chance_chance_description") : text;
}

}
