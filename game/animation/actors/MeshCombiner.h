#pragma once

#include "engine/draw/Material.h"
#include "engine/scene/Component.h"

namespace animation {

// Merges the active skinned parts at and below its object into one renderer on that object. A part with the
// tag "ignoreMeshCombine" stays as it is.
class MeshCombiner final : public engine::Component {
public:
    // The first of these that is set says what becomes of the parts.
    bool DestroyOldSkinnedMeshRendererGameObject = true;
    bool DestroyOldSkinnedMeshRenderer = true;
    bool DisableOldSkinnedMeshRenderer = true;

    // Merges once the parts are complete. Without a material, that of the first part is taken. A merge beyond
    // the limits of a mesh throws and leaves the parts alone.
    void Combine(const engine::Ref<engine::Material>& material);
    void SetComponentsSet(bool areComplete);
    const engine::Ref<engine::Material>& Material() const { return _material; }

    static const engine::Table kTable;

private:
    void TryMeshCombine();

    bool _combineMeshes = false;
    bool _componentsSet = false;
    engine::Ref<engine::Material> _material;
};

}
