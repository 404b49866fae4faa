#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"

namespace ui {

// A label and an image that belong together, so that one handle reaches both.
class ImageText final : public engine::Component {
public:
    engine::Handle<engine::Label> Text;
    engine::Handle<engine::Image> Image;

    static const engine::Table kTable;
};

}
