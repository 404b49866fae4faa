/*
 * Joins several skinned meshes into one mesh with one list of bones. ShownPartsOf chooses the
 * renderers, one MergeSkinned turns them into parts, and the other hands each part to Append,
 * which adds it to the same MergedSkin. The order of the parts matters: the first to name a colour
 * or bone settles its number, and later parts are renumbered to fit.
 */
#include "animation/actors/SkinnedMerge.h"

#include "engine/scene/Object.h"

#include <fmt/format.h>

#include <algorithm>

namespace animation {
namespace {

// Returns the place of the item in the list, to which it is added if it is new.
template <class T>
uint32_t PlaceIn(std::vector<T>& list, const T& item)
{
    // For an item that is not found the distance to the end equals the size, which is also the
    // place it gets when it is pushed: in a list of two, a new item gets place 2.
    const auto place = static_cast<uint32_t>(std::ranges::find(list, item) - list.begin());
    if (place == list.size())
        list.push_back(item);
    return place;
}

// Builds two tables from the part's own numbers to those of the whole, one for colours and one for
// joints, and then copies the vertices and indices through them.
void Append(const SkinnedPart& part, MergedSkin& merged)
{
    engine::Mesh& whole = *merged.Mesh;
    std::vector<uint32_t> colours, joints;
    for (const std::string& name : part.Mesh->Parts)
        colours.push_back(PlaceIn(whole.Parts, name));
    bool areJointsMoved = false;
    for (size_t joint = 0; joint < part.Mesh->ToJoint.size(); ++joint) {
        // A joint without a bone gets a null handle. All such joints share one place in the merged
        // bones.
        const engine::Handle<engine::Object> bone = joint < part.Bones.size() ? part.Bones[joint] : nullptr;
        joints.push_back(PlaceIn(merged.Bones, bone));
        areJointsMoved |= joints.back() != joint;
        // Bones and ToJoint grow in step, so a place equal to the size of ToJoint means that the
        // bone was added just now and still needs its rest pose.
        if (joints.back() == whole.ToJoint.size())
            whole.ToJoint.push_back(part.Mesh->ToJoint[joint]);
    }
    if (whole.Parts.size() > engine::kMostParts || whole.ToJoint.size() > engine::kMostJoints)
        throw engine::Error(fmt::format(
            "a mesh holds no more than {} bones and {} colours", engine::kMostJoints, engine::kMostParts));

    const size_t first = whole.Vertices.size();
    whole.Vertices.insert(whole.Vertices.end(), part.Mesh->Vertices.begin(), part.Mesh->Vertices.end());
    // Only the new vertices are renumbered; those of earlier parts already carry the numbers of
    // the whole.
    for (engine::MeshVertex& vertex : std::span(whole.Vertices).subspan(first)) {
        if (!colours.empty())
            vertex.Part = colours[vertex.Part];
        // The first part with bones A and B keeps joints 0 and 1, so nothing needs rewriting. A
        // second with B and C gets 1 and 2.
        if (areJointsMoved) {
            for (uint8_t& joint : vertex.Joints)
                joint = static_cast<uint8_t>(joints.at(joint));
        }
    }
    // Indices count from the part's own first vertex. After 100 earlier vertices, index 3 becomes
    // 103.
    for (const uint32_t index : part.Mesh->Indices)
        whole.Indices.push_back(static_cast<uint32_t>(first) + index);
}

}

std::vector<engine::SkinnedMeshRenderer*> ShownPartsOf(const engine::Object& figure)
{
    auto parts = figure.GetAllBelow<engine::SkinnedMeshRenderer>(engine::Inactive::Include);
    std::erase_if(parts, [&](const engine::SkinnedMeshRenderer* part) {
        // Climbs from the renderer to the figure and stops early at an object that is switched
        // off. The figure's own switch is not asked, so a hidden figure still yields its parts.
        const engine::Object* object = &part->GetObject();
        while (object != &figure && object->IsActiveSelf())
            object = object->Parent();
        return object != &figure || !part->IsEnabled();
    });
    return parts;
}

MergedSkin MergeSkinned(std::span<const SkinnedPart> parts)
{
    MergedSkin merged{engine::MakeRef<engine::Mesh>(), {}};
    for (const SkinnedPart& part : parts)
        Append(part, merged);
    return merged;
}

MergedSkin MergeSkinned(const std::vector<engine::SkinnedMeshRenderer*>& renderers)
{
    std::vector<SkinnedPart> parts;
    for (const engine::SkinnedMeshRenderer* const renderer : renderers) {
        // Renderers without a mesh add nothing. The parts only point into the renderers, which
        // must therefore live until the merge is done.
        if (renderer->Mesh)
            parts.push_back({&*renderer->Mesh, renderer->Bones});
    }
    return MergeSkinned(parts);
}

}
