#include "club/Figure.h"

#include "animation/actors/SkinnedMerge.h"
#include "club/LookManagers.h"
#include "engine/draw/AssetCache.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Model.h"
#include "model/club/VOAvatar.h"

#include <algorithm>
#include <cctype>

namespace club {
namespace {

using Equipment = engine::Ref<VOAvatarEquipment>;

constexpr int kPatternSize = 128; // pixels

// Returns the mesh of that name in the wardrobe, or null.
const engine::Mesh* FindPart(const engine::Object& wardrobe, const std::string& name)
{
    for (const auto& part : wardrobe.Children()) {
        if (const auto* const renderer = part->Get<engine::MeshRenderer>(); renderer && part->Name == name)
            return renderer->Mesh.Get().Get();
    }
    return nullptr;
}

// Returns an empty definition for a part that is missing, and in scenes without the game's services.
EquipmentDefinition DefinitionOf(const Equipment& part, EquipmentType type)
{
    const core::EnsuredService<IAvatarManager> avatars;
    return part && avatars.Ensured() ? avatars->GetDefinitionOrFallback(part->EquipmentId, type)
                                     : EquipmentDefinition();
}

// The name may come from another club's record, and it becomes a path.
std::string PatternOf(const Equipment& part, EquipmentType type)
{
    if (!part)
        return {};
    std::string name = part->TextureName.empty() ? DefinitionOf(part, type).Texture : part->TextureName;
    if (name.empty())
        name = part->EquipmentId;
    const bool isPlain =
        std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
    return isPlain ? name : std::string();
}

// Returns the picture with the patterns of shirt, shorts and socks. All figures in one kit share it.
engine::Ref<engine::Texture> PatternsOf(const VOAvatar& kit)
{
    static engine::AssetCache<engine::Texture> pictures;
    const std::string names[] = {PatternOf(kit.Shirt, EquipmentType::Shirt),
        PatternOf(kit.Trousers, EquipmentType::Trousers), PatternOf(kit.Socks, EquipmentType::Socks)};
    return pictures.Get(names[0] + ' ' + names[1] + ' ' + names[2], [&] {
        const auto picture =
            engine::MakeRef<engine::Texture>(2 * kPatternSize, 2 * kPatternSize, engine::Pixel{0, 0, 0, 255});
        for (int i = 0; i < 3; ++i) {
            if (const auto pattern = engine::Texture::Load("Textures/" + names[i]))
                picture->Paste(
                    *pattern, 0, 0, kPatternSize, kPatternSize, i % 2 * kPatternSize, i / 2 * kPatternSize);
        }
        return picture;
    });
}

void Paint(engine::Material& material, const std::string& name, const engine::Ref<VOColour>& colour)
{
    if (colour)
        material.Colours[name] = {colour->R / 255.f, colour->G / 255.f, colour->B / 255.f, 1};
}

engine::Ref<engine::Material> MaterialOf(const VOAvatar& player, const VOAvatar& kit)
{
    const auto material = engine::MakeRef<engine::Material>(*engine::Material::Load("models/footballer"));
    material->Texture = PatternsOf(kit);
    for (const auto& [name, part] : {std::pair("_ColorSkin", player.Skin), {"_ColorHair", player.Hair}}) {
        if (part)
            Paint(*material, name, part->PrimaryColour);
    }
    for (const auto& [name, part] : {std::pair<std::string, Equipment>("_ColorShoes", player.Shoes),
             {"_ColorShirt", kit.Shirt}, {"_ColorTrousers", kit.Trousers}, {"_ColorSocks", kit.Socks}}) {
        if (!part)
            continue;
        Paint(*material, name, part->PrimaryColour);
        Paint(*material, name + '2', part->SecondaryColour);
    }
    return material;
}

}

engine::Ref<engine::Material> Dress(
    engine::Object& figure, const VOAvatar& player, const VOAvatar& kit, Seen seen)
{
    const auto renderers = figure.GetAllBelow<engine::SkinnedMeshRenderer>(engine::Inactive::Include);
    if (renderers.empty())
        throw engine::Error(figure.Path() + " has no footballer to dress");

    const auto model = engine::Model::Load(seen == Seen::Far ? "models/wardrobe_far" : "models/wardrobe");
    const engine::Object& wardrobe = model->Template();
    // All parts bend with the same bones in the same order.
    const std::vector<engine::Handle<engine::Object>>& bones = renderers.front()->Bones;
    std::vector<animation::SkinnedPart> parts;
    const auto wear = [&](const Equipment& part, EquipmentType type, const std::string& plain) {
        const engine::Mesh* const own = FindPart(wardrobe, DefinitionOf(part, type).Skin);
        parts.push_back({own ? own : FindPart(wardrobe, plain), bones});
    };
    wear(player.Head, EquipmentType::Head, "footballer_1");
    wear(player.Hair, EquipmentType::Hair, "short");
    wear(player.Shoes, EquipmentType::Shoes, "shoes_01");
    wear(kit.Socks, EquipmentType::Socks, "socks");
    wear(kit.Trousers, EquipmentType::Trousers, "trousers");
    wear(kit.Shirt, EquipmentType::Shirt, "shirt");
    parts.push_back({FindPart(wardrobe, "skin"), bones});

    // The first renderer of the plain figure draws all of the dressed one.
    const engine::Ref<engine::Material> material = MaterialOf(player, kit);
    renderers.front()->Show(animation::MergeSkinned(parts).Mesh, material);
    for (size_t i = 1; i < renderers.size(); ++i)
        renderers[i]->SetEnabled(false);
    return material;
}

}
