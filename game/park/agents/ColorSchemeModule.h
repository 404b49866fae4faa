#pragma once

#include "engine/base/Colour.h"
#include "world/EntityModules.h"

#include <array>
#include <optional>

namespace engine {
struct Material;
}

namespace park {

// The parts of a figure that have a colour of their own. A material knows them as "_ColorHair" and so on.
NAMED_ENUM(ColorPart, Hair, Skin, Shirt, Shirt2, Trousers, Trousers2, Socks, Socks2, Misc)

// The colours of an agent's body and kit. They may be set before his model exists and are written into its
// material as soon as there is one. A part without a colour keeps that of the model.
class ColorSchemeModule final : public world::IGameEntityModule {
public:
    const std::optional<engine::Colour>& Color(ColorPart part) const
    {
        return _colors[static_cast<size_t>(part)];
    }
    void SetColor(ColorPart part, const engine::Colour& colour);
    // The material must be the figure's own copy.
    void SetColorableMaterial(const engine::Ref<engine::Material>& material);

private:
    void Write(ColorPart part) const;

    std::array<std::optional<engine::Colour>, static_cast<size_t>(ColorPart::Misc) + 1> _colors;
    engine::Ref<engine::Material> _colorableMaterial;
};

}
