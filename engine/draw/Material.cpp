#include "engine/draw/Material.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "engine/draw/Kept.h"

namespace engine {

const Table Material::kTable = Describe<Material>("Material",
    {
        {"Colour", &Material::Colour},
        {"Colours", &Material::Colours},
        {"Texture", &Material::Texture},
        {"TextureOffset", &Material::TextureOffset},
        {"TextureScale", &Material::TextureScale},
        {"IsPattern", &Material::IsPattern},
        {"Blend", &Material::Blend},
        {"Shines", &Material::Shines},
    });

bool Material::Exists(const std::string& name) { return content::Exists(name + ".material"); }

Ref<Material> Material::Load(const std::string& name)
{
    static Kept<Material> materials;
    return materials.Get(name, [&] {
        const std::optional<std::string> text = content::Read(name + ".material");
        return text ? MakeRef<Material>(FromJson<Material>(*text)) : Ref<Material>();
    });
}

}
