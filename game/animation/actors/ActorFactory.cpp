#include "animation/actors/ActorFactory.h"

#include "animation/actors/SkinnedMerge.h"

#include <algorithm>

namespace animation::ActorFactory {
namespace {

size_t DrawBelow(size_t count) { return std::uniform_int_distribution<size_t>(0, count - 1)(Random()); }

std::vector<engine::Object*> SlotsOf(engine::Object& instance)
{
    std::vector<engine::Object*> slots;
    for (const auto& geometry : instance.Children()) {
        if (!geometry->Name.ends_with("_geometry"))
            continue;
        for (const auto& slot : geometry->Children()) {
            if (!slot->Children().empty())
                slots.push_back(slot.get());
        }
    }
    return slots;
}

void Prune(engine::Object& breakingPoint, const std::vector<engine::SkinnedMeshRenderer*>& renderers)
{
    for (const engine::SkinnedMeshRenderer* const renderer : renderers) {
        engine::Object* holder = &renderer->GetObject();
        while (holder->Parent() != &breakingPoint)
            holder = holder->Parent();
        holder->SetActive(false);
        holder->Destroy();
    }
}

}

std::mt19937& Random()
{
    static std::mt19937 random{std::random_device()()};
    return random;
}

std::optional<engine::Colour> PickRandom(std::span<const engine::Colour> colours)
{
    return colours.empty() ? std::nullopt : std::optional(colours[DrawBelow(colours.size())]);
}

std::vector<std::string> RandomizeVariants(engine::Object& instance, const std::vector<std::string>& without)
{
    std::vector<std::string> names;
    for (engine::Object* const slot : SlotsOf(instance)) {
        std::vector<const engine::Object*> allowed;
        for (const auto& variant : slot->Children()) {
            if (!std::ranges::count(without, variant->Name))
                allowed.push_back(variant.get());
        }
        const engine::Object* const chosen = allowed.empty() ? nullptr : allowed[DrawBelow(allowed.size())];
        for (const auto& variant : slot->Children())
            variant->SetActive(variant.get() == chosen);
        if (chosen)
            names.push_back(chosen->Name);
    }
    return names;
}

void CustomizeVariantWithPartNames(engine::Object& instance, const std::vector<std::string>& activePartNames)
{
    for (engine::Object* const slot : SlotsOf(instance)) {
        for (const auto& variant : slot->Children())
            variant->SetActive(std::ranges::count(activePartNames, variant->Name) > 0);
        if (std::ranges::none_of(slot->Children(), &engine::Object::IsActiveSelf))
            slot->Children().front()->SetActive(true);
    }
}

void MeshBake(engine::Object& instance, const engine::Ref<engine::Material>& material)
{
    auto parts = ShownPartsOf(instance);
    std::erase_if(parts, [&](auto* part) { return &part->GetObject() == &instance; });
    if (parts.empty())
        return;
    MergedSkin merged = MergeSkinned(parts);
    Prune(instance, parts);
    auto& whole = instance.AddChild("baked_geometry").AddComponent<engine::SkinnedMeshRenderer>();
    whole.Show(merged.Mesh, material);
    whole.Bones = std::move(merged.Bones);
}

engine::Object* FindRoot(const std::vector<engine::Handle<engine::Object>>& combinedBones)
{
    engine::Object* root = combinedBones.empty() ? nullptr : combinedBones.front().Get();
    while (root && root->Parent() && std::ranges::count(combinedBones, engine::Handle(root->Parent())))
        root = root->Parent();
    return root;
}

}
