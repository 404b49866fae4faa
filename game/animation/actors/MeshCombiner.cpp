#include "animation/actors/MeshCombiner.h"

#include "animation/actors/SkinnedMerge.h"
#include "engine/scene/Object.h"

#include <utility>

namespace animation {

const engine::Table MeshCombiner::kTable = engine::Describe<MeshCombiner, engine::Component>("MeshCombiner",
    {
        {"DestroyOldSkinnedMeshRendererGameObject", &MeshCombiner::DestroyOldSkinnedMeshRendererGameObject},
        {"DestroyOldSkinnedMeshRenderer", &MeshCombiner::DestroyOldSkinnedMeshRenderer},
        {"DisableOldSkinnedMeshRenderer", &MeshCombiner::DisableOldSkinnedMeshRenderer},
        {"ComponentsSet", &MeshCombiner::_componentsSet},
    });

void MeshCombiner::Combine(const engine::Ref<engine::Material>& material)
{
    _material = material;
    _combineMeshes = true;
    TryMeshCombine();
}

void MeshCombiner::SetComponentsSet(bool areComplete)
{
    _componentsSet = areComplete;
    TryMeshCombine();
}

void MeshCombiner::TryMeshCombine()
{
    if (!_componentsSet || !std::exchange(_combineMeshes, false))
        return;
    auto parts = ShownPartsOf(GetObject());
    std::erase_if(parts, [](auto* part) { return part->GetObject().Tag == "ignoreMeshCombine"; });
    if (parts.empty())
        return;
    if (!_material)
        _material = parts.front()->Material.Get();
    MergedSkin merged = MergeSkinned(parts);

    for (engine::SkinnedMeshRenderer* const part : parts) {
        // What is destroyed would still be drawn in this frame.
        if (DestroyOldSkinnedMeshRendererGameObject || DestroyOldSkinnedMeshRenderer
            || DisableOldSkinnedMeshRenderer)
            part->SetEnabled(false);
        if (DestroyOldSkinnedMeshRendererGameObject && &part->GetObject() != &GetObject())
            part->GetObject().Destroy();
        else if (DestroyOldSkinnedMeshRenderer)
            part->Destroy();
    }
    auto& whole = GetObject().AddComponent<engine::SkinnedMeshRenderer>();
    whole.Show(merged.Mesh, _material);
    whole.Bones = std::move(merged.Bones);
}

}
