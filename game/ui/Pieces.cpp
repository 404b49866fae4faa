#include "ui/Pieces.h"

#include "engine/scene/PrefabText.h"
#include "ui/widgets/ProgressBar.h"

namespace ui {

engine::Colour StyleColour(std::string_view name)
{
    const std::string* const text = engine::FindStyleValue(name);
    engine::Colour colour;
    if (!text || !engine::Form<engine::Colour>::Read(*text, colour))
        throw engine::Error("content/styles/values.txt has no colour " + std::string(name));
    return colour;
}

void PaintCard(const engine::Handle<engine::Image>& card, std::string_view worth)
{
    if (!card)
        return;
    const bool isGolden = worth == "gold" || worth == "legendary";
    card->SetColour(StyleColour(isGolden ? "gold" : worth));
    card->SetSecond(StyleColour(isGolden ? "gold_field" : "panel"));
}

void SetShown(const engine::Handle<engine::Object>& part, bool isShown)
{
    if (part)
        part->SetActive(isShown);
}

void SetText(const engine::Handle<engine::Label>& label, const std::string& text)
{
    if (label)
        label->SetText(text);
}

void SetText(const engine::Handle<engine::Label>& label, const std::string& text, Tone tone)
{
    if (!label)
        return;
    label->SetText(text);
    label->SetColour(StyleColour(tone == Tone::Warning ? "warning" : "text"));
}

void SetIcon(const engine::Handle<engine::Image>& image, const std::string& sprite)
{
    if (!image)
        return;
    image->GetObject().SetActive(!sprite.empty());
    if (!sprite.empty())
        image->SetSprite(engine::Sprite::Load(sprite));
}

void SetAmount(const engine::Handle<ProgressBar>& bar, int64_t current, int64_t max)
{
    if (bar)
        bar->UpdateCurrentAndMaxAmount(static_cast<float>(current), static_cast<float>(max));
}

std::string Fraction(int64_t part, int64_t whole)
{
    return std::to_string(part) + "/" + std::to_string(whole);
}

}
