#pragma once

#include "engine/draw/MeshRenderer.h"

#include <span>
#include <vector>

namespace animation {

struct SkinnedPart {
    const engine::Mesh* Mesh;
    std::span<const engine::Handle<engine::Object>> Bones; // in the order of the mesh's joints
};

struct MergedSkin {
    engine::Ref<engine::Mesh> Mesh;
    std::vector<engine::Handle<engine::Object>> Bones;
};

// Returns the skinned renderers at and below the object that are seen whenever it is, also while it is
// hidden.
std::vector<engine::SkinnedMeshRenderer*> ShownPartsOf(const engine::Object& figure);

// Makes one mesh of several. A bone that parts share is listed once, with the rest pose of the first of them,
// and so is a colour's name. Throws when the mesh would have too many of either.
MergedSkin MergeSkinned(std::span<const SkinnedPart> parts);
MergedSkin MergeSkinned(const std::vector<engine::SkinnedMeshRenderer*>& renderers);

}
