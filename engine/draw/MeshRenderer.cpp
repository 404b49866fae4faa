#include "engine/draw/MeshRenderer.h"

#include "engine/scene/Object.h"

#include <optional>

namespace engine {

const Table MeshRenderer::kTable = Describe<MeshRenderer, Component>("MeshRenderer",
    {
        {"Mesh", &MeshRenderer::Mesh},
        {"Material", &MeshRenderer::Material},
    });

const Table SkinnedMeshRenderer::kTable = Describe<SkinnedMeshRenderer, MeshRenderer>("SkinnedMeshRenderer",
    {
        {"Bones", &SkinnedMeshRenderer::Bones},
    });

const Table ShapeRenderer::kTable = Describe<ShapeRenderer, Component>("ShapeRenderer");

Material& MeshRenderer::OwnMaterial()
{
    if (!_hasOwnMaterial) {
        const Ref<engine::Material>& shared = Material.Get();
        Material = shared ? MakeRef<engine::Material>(*shared) : MakeRef<engine::Material>();
        _hasOwnMaterial = true;
    }
    return *Material;
}

Bounds MeshRenderer::Bounds() const
{
    return Mesh ? Mesh->Bounds().Moved(Transform().ToWorld()) : engine::Bounds();
}

Bounds SkinnedMeshRenderer::Bounds() const
{
    const engine::Bounds rest = MeshRenderer::Bounds();
    std::optional<engine::Bounds> reach;
    for (const Handle<Object>& bone : Bones) {
        if (!bone)
            continue;
        const glm::vec3 place = bone->Transform().Position();
        if (reach)
            reach->Include(place);
        else
            reach = engine::Bounds{place, place};
    }
    if (!reach)
        return rest;
    const glm::vec3 flesh(glm::length(rest.Size()) / 5); // around the bones
    return {reach->Least - flesh, reach->Most + flesh};
}

void SkinnedMeshRenderer::CollectJoints(std::vector<glm::mat4>& joints) const
{
    const std::vector<glm::mat4>& toJoint = Mesh->ToJoint;
    for (size_t i = 0; i < toJoint.size(); ++i) {
        const bool isThere = i < Bones.size() && Bones[i];
        joints.push_back(isThere ? Bones[i]->Transform().ToWorld() * toJoint[i] : Transform().ToWorld());
    }
}

}
