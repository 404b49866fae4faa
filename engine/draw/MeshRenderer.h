#pragma once

#include "engine/draw/Camera.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/scene/ActiveList.h"

#include <vector>

namespace engine {

// Draws a mesh where its object is.
class MeshRenderer : public ActiveList<MeshRenderer> {
public:
    Asset<engine::Mesh> Mesh;
    Asset<engine::Material> Material;

    void Show(const Ref<engine::Mesh>& mesh, const Ref<engine::Material>& material)
    {
        Mesh = mesh;
        Material = material;
    }

    // A look of this renderer alone: a copy of the shared material, made at the first call.
    engine::Material& OwnMaterial();

    // In world space; of what is drawn now.
    virtual engine::Bounds Bounds() const;
    // Where each joint takes the mesh; empty for a mesh that does not bend.
    virtual void CollectJoints(std::vector<glm::mat4>&) const { }

    static const Table kTable;

private:
    bool _hasOwnMaterial = false;
};

// Draws a mesh that follows bones, which are ordinary objects. An empty bone leaves its corners at rest.
class SkinnedMeshRenderer : public MeshRenderer {
public:
    std::vector<Handle<Object>> Bones; // in the order of the mesh's joints

    engine::Bounds Bounds() const override;
    void CollectJoints(std::vector<glm::mat4>& joints) const override;

    static const Table kTable;
};

// Something whose shape is made anew for each camera, after the solid world and from far to near.
class ShapeRenderer : public ActiveList<ShapeRenderer> {
public:
    // In world space.
    virtual void Shape(const Camera& camera, engine::Mesh& mesh) const = 0;
    virtual const engine::Material& Look() const = 0;

    static const Table kTable;
};

}
