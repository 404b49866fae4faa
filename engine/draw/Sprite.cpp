#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/draw/AssetCache.h"
#include "engine/draw/Texture.h"
#include "engine/draw/TextureCensus.h"

#include <map>

namespace engine {
namespace {

// The build draws each icon into a file of its own beside the program, and lists them all in icons.json.
struct Icon {
    Sprite Shape; // its borders and its scale
    Ref<Sprite> Decoded; // It is empty until the first use, and kept from then on.
};
using Icons = std::map<std::string, Icon, std::less<>>;

std::string ReadBuilt(const std::string& path)
{
    std::optional<std::string> bytes =
        ReadFile(std::filesystem::read_symlink("/proc/self/exe").parent_path() / path);
    if (!bytes)
        throw Error(path + " is missing beside the program: build it again");
    return std::move(*bytes);
}

Icons ReadList()
{
    Icons icons;
    const JsonDocument document(ReadBuilt("icons.json"));
    const auto unit = static_cast<float>(document.Root()["unit"].AsReal(1));
    document.Root()["icons"].ForEachMember([&](std::string_view name, JsonValue entry) {
        const auto border = [&](size_t i) { return static_cast<int>(entry["border"][i].AsInteger()); };
        icons[std::string(name)].Shape = {
            .Left = border(0), .Top = border(1), .Right = border(2), .Bottom = border(3), .Scale = 1 / unit};
    });
    return icons;
}

Icons& AllIcons()
{
    static Icons icons = ReadList();
    return icons;
}

Ref<Sprite> Decode(const std::string& name, Sprite sprite)
{
    sprite.Texture = Texture::FromPng(ReadBuilt("icons/" + name + ".png"));
    if (!sprite.Texture)
        throw Error("the picture of the icon " + name + " is damaged");
    TextureCensus()[sprite.Texture.Get()].Name = name;
    sprite.Width = sprite.Texture->Width();
    sprite.Height = sprite.Texture->Height();
    return MakeRef<Sprite>(sprite);
}

}

Ref<Sprite> Sprite::Load(const std::string& name)
{
    if (const auto found = AllIcons().find(name); found != AllIcons().end()) {
        Icon& icon = found->second;
        if (!icon.Decoded)
            icon.Decoded = Decode(name, icon.Shape);
        return icon.Decoded;
    }
    static AssetCache<Sprite> pictures;
    return pictures.Get(name, [&] {
        const Ref<engine::Texture> picture = Texture::Load(name);
        if (!picture)
            return Ref<Sprite>();
        return MakeRef<Sprite>(Sprite{picture, 0, 0, picture->Width(), picture->Height()});
    });
}

bool Sprite::Exists(const std::string& name) { return AllIcons().contains(name) || Texture::Exists(name); }

}
