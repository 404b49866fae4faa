/*
 * Draws a pin from its config and reports clicks on it through a callback. SetConfig has to come
 * first, because drawing and clicking both read the config without a check. Whoever changes the
 * config later calls Refresh to bring the picture up to date.
 */
#include "park_view/Pin.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/scene/Object.h"
#include "feedback/sound/Sounds.h"
#include "ui/WorldGUIUtils.h"

namespace park_view {

const engine::Table Pin::kTable = engine::Describe<Pin, engine::Component>("Pin",
    {
        {"IconImage", &Pin::_iconImage},
        {"NewIndicator", &Pin::_newIndicator},
        {"NewIndicatorCount", &Pin::_newIndicatorCount},
    },
    {{"OnClick", &Pin::OnClick}, {"OnPress", &Pin::OnPress}});

void Pin::SetConfig(const engine::Ref<PinConfig>& config)
{
    _config = config;
    Refresh();
}

void Pin::Refresh()
{
    if (_iconImage) {
        const engine::Ref<engine::Sprite> icon = ui::IconUtils::GetIcon(_config->IconName);
        _iconImage->SetSprite(icon);
        // Without a sprite the whole image object is hidden, and a later config with an icon shows
        // it again.
        _iconImage->GetObject().SetActive(static_cast<bool>(icon));
    }
    if (_newIndicator) {
        _newIndicator->SetActive(_config->NewIndicatorAmount > 0);
        _newIndicatorCount->SetText(std::to_string(_config->NewIndicatorAmount));
    }
}

void Pin::OnClick()
{
    feedback::Sounds::PlaySound(_config->ClickSound);
    if (Clicked)
        Clicked(*this);
}

void Pin::OnPress()
{
    // Such a pin plays its sound and reports the click on the press.
    if (_config->ClickOnPress)
        OnClick();
}

}
