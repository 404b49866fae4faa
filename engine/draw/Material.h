#pragma once

#include "engine/base/Asset.h"
#include "engine/base/Colour.h"
#include "engine/base/Enum.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Vectors.h"
#include "engine/draw/Texture.h"

#include <string>

namespace engine {

NAMED_ENUM(Blend, Solid, Mixed, Added)

// How a surface looks. Renderers may share one; who wants a look of his own copies it:
// MakeRef<Material>(*old).
struct Material {
    engine::Colour Colour; // of everything
    // Of the parts that a mesh names: "_ColorShirt". "_ColorShirt2" is the second colour of its pattern.
    OrderedMap<std::string, engine::Colour> Colours;
    Asset<engine::Texture> Texture;
    glm::vec2 TextureOffset{0}, TextureScale{1};
    bool IsPattern = false; // the texture's red mixes from the first to the second colour, its green darkens
    engine::Blend Blend = engine::Blend::Solid;
    bool Shines = false; // not lit
    bool IsOnTop = false; // hidden by nothing

    // From content/NAME.material, a JSON text of these members; kept while anybody holds it.
    static Ref<Material> Load(const std::string& name);
    static bool Exists(const std::string& name);

    static const Table kTable;
};

// A white round spot that fades towards its edge: shadows, glows, particles.
const Ref<Texture>& SoftSpot();

}
