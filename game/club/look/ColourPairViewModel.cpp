#include "club/look/ColourPairViewModel.h"

#include "engine/scene/Object.h"
#include "ui/Colours.h"

namespace club {

const engine::Table ColourPair::kTable = engine::Describe<ColourPair>("ColourPair",
    {{"PrimaryColour", &ColourPair::PrimaryColour}, {"SecondaryColour", &ColourPair::SecondaryColour}});

const engine::Table ColourPairViewModel::kTable =
    engine::Describe<ColourPairViewModel, engine::Component>("ColourPairViewModel",
        {
            {"ColourImagePrimary", &ColourPairViewModel::_colourImagePrimary},
            {"ColourImageSecondary", &ColourPairViewModel::_colourImageSecondary},
        },
        {{"OnClick", &ColourPairViewModel::OnClick}});

void ColourPairViewModel::SetColourPair(const engine::Ref<ColourPair>& pair)
{
    _pair = pair;
    GetObject().SetActive(static_cast<bool>(pair));
    if (!pair)
        return;
    _colourImagePrimary->SetColour(ui::ColourOf(pair->PrimaryColour));
    _colourImageSecondary->SetColour(ui::ColourOf(pair->SecondaryColour));
}

void ColourPairViewModel::OnClick() { GetObject().SendUpwards("OnColourClicked", _pair); }

}
