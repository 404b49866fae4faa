#include "engine/draw/Material.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "engine/draw/AssetCache.h"

#include <glm/geometric.hpp>

#include <algorithm>

namespace engine {
namespace {

Ref<Texture> MakeSpot()
{
    constexpr int kSize = 64;
    const Ref<Texture> spot = MakeRef<Texture>(kSize, kSize);
    const std::span<Pixel> pixels = spot->Edit();
    for (int y = 0; y < kSize; ++y) {
        for (int x = 0; x < kSize; ++x) {
            const glm::vec2 place(
                (static_cast<float>(x) + 0.5f) / kSize, (static_cast<float>(y) + 0.5f) / kSize);
            const float near = std::clamp(1 - 2 * glm::distance(place, glm::vec2(0.5f)), 0.f, 1.f);
            pixels[y * kSize + x] = {255, 255, 255, static_cast<uint8_t>(255 * near * near * (3 - 2 * near))};
        }
    }
    return spot;
}

}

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
        {"IsOnTop", &Material::IsOnTop},
    });

bool Material::Exists(const std::string& name) { return content::Exists(name + ".material"); }

Ref<Material> Material::Load(const std::string& name)
{
    static AssetCache<Material> materials;
    return materials.Get(name, [&] {
        const std::optional<std::string> text = content::Read(name + ".material");
        return text ? MakeRef<Material>(FromJson<Material>(*text)) : Ref<Material>();
    });
}

const Ref<Texture>& SoftSpot()
{
    static const Ref<Texture> spot = MakeSpot();
    return spot;
}

}
