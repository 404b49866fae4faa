#include "ui/text/ImageText.h"

namespace ui {

const engine::Table ImageText::kTable = engine::Describe<ImageText, engine::Component>(
    "ImageText", {{"Text", &ImageText::Text}, {"Image", &ImageText::Image}});

}
