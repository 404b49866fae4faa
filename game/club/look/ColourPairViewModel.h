#pragma once

#include "engine/canvas/Image.h"
#include "model/club/VOColour.h"

namespace club {

// Two colours that belong together and are no product.
struct ColourPair {
    engine::Ref<VOColour> PrimaryColour, SecondaryColour;

    static const engine::Table kTable;
};

// Shows such a pair. It is hidden without one, and reports "OnColourClicked" to the objects above it.
class ColourPairViewModel final : public engine::Component {
public:
    const engine::Ref<ColourPair>& Pair() const { return _pair; }
    void SetColourPair(const engine::Ref<ColourPair>& pair);
    void OnClick();

    static const engine::Table kTable;

private:
    engine::Handle<engine::Image> _colourImagePrimary, _colourImageSecondary;
    engine::Ref<ColourPair> _pair;
};

}
