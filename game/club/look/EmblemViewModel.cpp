#include "club/look/EmblemViewModel.h"

#include "model/club/VOEmblemInfo.h"
#include "ui/Colours.h"
#include "ui/Pieces.h"

namespace club {
namespace {

constexpr float kTransparentAlpha = 0.3f;

engine::Colour WithAlpha(engine::Colour colour, float alpha)
{
    colour.A = alpha;
    return colour;
}

// The emblem of another club comes from outside, so any of its fields may be missing or unknown.
void DrawLayer(engine::Image& image, const engine::Ref<VOEmblemPartInfo>& layer, float alpha)
{
    const std::string sprite = layer ? "icon_" + layer->EmblemId : "";
    const bool isKnown = layer && engine::Sprite::Exists(sprite);
    ui::SetIcon(&image, isKnown ? sprite : "");
    if (!isKnown)
        return;
    image.SetColour(WithAlpha(ui::ColourOf(layer->PrimaryColour), alpha));
    image.SetSecond(WithAlpha(ui::ColourOf(layer->SecondaryColour), alpha));
}

}

const engine::Table EmblemViewModel::kTable =
    engine::Describe<EmblemViewModel, engine::Component>("EmblemViewModel",
        {
            {"EmblemBase", &EmblemViewModel::_emblemBase},
            {"EmblemIcon", &EmblemViewModel::_emblemIcon},
            {"EmblemOverlay", &EmblemViewModel::_emblemOverlay},
        });

void EmblemViewModel::SetEmblem(const engine::Ref<VOEmblemInfo>& emblem)
{
    _emblem = emblem;
    GetObject().SetActive(static_cast<bool>(emblem));
    if (!emblem)
        return;
    DrawLayer(*_emblemBase, emblem->EmblemBase, _alpha);
    DrawLayer(*_emblemIcon, emblem->EmblemIcon, _alpha);
    DrawLayer(*_emblemOverlay, emblem->EmblemOverlay, _alpha);
}

void EmblemViewModel::SetTransparent(bool isTransparent)
{
    _alpha = isTransparent ? kTransparentAlpha : 1;
    if (_emblem)
        SetEmblem(_emblem);
}

}
