#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/draw/AssetCache.h"
#include "engine/draw/Texture.h"

#include <map>

namespace engine {
namespace {

// The icons, drawn onto one picture when the program was built; it lies beside the program.
std::map<std::string, Ref<Sprite>, std::less<>> ReadAtlas()
{
    std::map<std::string, Ref<Sprite>, std::less<>> sprites;
    const std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    const std::optional<std::string> places = ReadFile(folder / "icons.json"),
                                     png = ReadFile(folder / "icons.png");
    const Ref<Texture> picture = png ? Texture::FromPng(*png) : Ref<Texture>();
    if (!places || !picture)
        throw Error("icons.json and icons.png are missing or damaged beside the program: build it again");
    const JsonDocument document(*places);
    const auto unit = static_cast<float>(document.Root()["unit"].AsReal(1));
    document.Root()["icons"].ForEachMember([&](std::string_view name, JsonValue place) {
        const auto number = [&](size_t i) { return static_cast<int>(place[i].AsInteger()); };
        sprites.emplace(name,
            MakeRef<Sprite>(Sprite{picture, number(0), number(1), number(2), number(3), number(4), number(5),
                number(6), number(7), 1 / unit}));
    });
    return sprites;
}

const std::map<std::string, Ref<Sprite>, std::less<>>& Atlas()
{
    static const std::map<std::string, Ref<Sprite>, std::less<>> sprites = ReadAtlas();
    return sprites;
}

}

Ref<Sprite> Sprite::Load(const std::string& name)
{
    const auto icon = Atlas().find(name);
    if (icon != Atlas().end())
        return icon->second;
    static AssetCache<Sprite> pictures;
    return pictures.Get(name, [&] {
        const Ref<engine::Texture> picture = Texture::Load(name);
        if (!picture)
            return Ref<Sprite>();
        return MakeRef<Sprite>(Sprite{picture, 0, 0, picture->Width(), picture->Height()});
    });
}

bool Sprite::Exists(const std::string& name) { return Atlas().contains(name) || Texture::Exists(name); }

}
