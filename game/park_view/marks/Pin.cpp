#include "park_view/marks/Pin.h"

#include "core/DateUtils.h"
#include "economy/PriceTexts.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/scene/Object.h"
#include "feedback/PriceDisplayConfig.h"
#include "feedback/sound/Sounds.h"
#include "ui/lists/ListProvider.h"
#include "ui/over_world/WorldGUIUtils.h"
#include "ui/widgets/ProgressBar.h"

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
    if (_config->ClickOnPress)
        OnClick();
}

namespace {

// Shows the words or the price of its data, or else its type.
class TextPin final : public Pin {
public:
    void Update(float) override { Refresh(); }

    static const engine::Table kTable;

private:
    void Refresh() override
    {
        const auto* const info = std::any_cast<PinInfo>(&Config()->Data);
        const auto* const words = std::any_cast<std::string>(&Config()->Data);
        const auto* const price = std::any_cast<economy::VOPrice>(&Config()->Data);
        _text->SetText(info ? (*info)()
                : words     ? *words
                : price     ? economy::StringWithIcon(*price)
                            : Config()->PinType);
    }

    engine::Handle<engine::Label> _text;
};

const engine::Table TextPin::kTable = engine::Describe<TextPin, Pin>("TextPin", {{"Text", &TextPin::_text}});

class ProgressPin final : public Pin {
public:
    void Update(float) override { Refresh(); }

    static const engine::Table kTable;

private:
    void Refresh() override
    {
        const auto progress = std::any_cast<engine::Ref<PinProgressData>>(Config()->Data);
        const auto current = static_cast<float>(progress->CurrentProgressAmount);
        const auto most = static_cast<float>(progress->MaxProgressAmount);
        _progressBar->Animate = progress->AnimateProgress;
        if (current != _progressBar->CurrentAmount() || most != _progressBar->MaxAmount())
            _progressBar->UpdateCurrentAndMaxAmount(current, most);
        _finishEffect->SetActive(current == most);
        const int64_t seconds = progress->FinishTime ? progress->FinishTime.GetRemainingSeconds() : 0;
        _timeLabel->GetObject().SetActive(seconds > 0);
        _timeLabel->SetText(core::DateUtils::timeSpanString(static_cast<double>(seconds)));
    }

    engine::Handle<ui::ProgressBar> _progressBar;
    engine::Handle<engine::Label> _timeLabel;
    engine::Handle<engine::Object> _finishEffect;
};

const engine::Table ProgressPin::kTable = engine::Describe<ProgressPin, Pin>("ProgressPin",
    {{"ProgressBar", &ProgressPin::_progressBar}, {"TimeLabel", &ProgressPin::_timeLabel},
        {"FinishEffect", &ProgressPin::_finishEffect}});

// Shows each part of the price that is its data, whether or not the club could pay it.
class PricePin final : public Pin {
public:
    void Update(float) override { Refresh(); }

    static const engine::Table kTable;

private:
    void Refresh() override
    {
        const auto* const price = std::any_cast<economy::Price>(&Config()->Data);
        if (!price || *price == _shown)
            return;
        _shown = *price;
        _rows->Show<feedback::PriceDisplayConfig>(price->Totals(), [](auto& row, auto& part) {
            row.CheckForSufficentBalance = false;
            row.SetPrice(part);
        });
    }

    engine::Handle<ui::ListConfig> _rows;
    economy::Price _shown;
};

const engine::Table PricePin::kTable =
    engine::Describe<PricePin, Pin>("PricePin", {{"Rows", &PricePin::_rows}});

}

}
