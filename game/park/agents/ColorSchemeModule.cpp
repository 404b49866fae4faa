#include "park/agents/ColorSchemeModule.h"

#include "engine/draw/Material.h"

namespace park {

void ColorSchemeModule::SetColor(ColorPart part, const engine::Colour& colour)
{
    _colors[static_cast<size_t>(part)] = colour;
    Write(part);
}

void ColorSchemeModule::SetColorableMaterial(const engine::Ref<engine::Material>& material)
{
    _colorableMaterial = material;
    for (size_t part = 0; part < _colors.size(); ++part)
        Write(static_cast<ColorPart>(part));
}

void ColorSchemeModule::Write(ColorPart part) const
{
    if (_colorableMaterial && Color(part))
        _colorableMaterial->Colours["_Color" + std::string(engine::NameOf(part))] = *Color(part);
}

}
