#pragma once

#include "engine/draw/Mesh.h"
#include "engine/scene/Object.h"

#include <memory>
#include <string>

namespace engine {

// A tree of objects as an artist made it: one object a node of the file, with renderers for its meshes. Bones
// are such objects too. Prefab texts take one in with "< models/footballer". The colour of the file's
// material "Shirt" is "_ColorShirt" of the renderer's material.
class Model {
public:
    // From content/NAME.glb, read once: all copies share its meshes.
    static Ref<Model> Load(const std::string& name);
    static bool Exists(const std::string& name);

    // Asleep, to be copied with Instantiate.
    const Object& Template() const { return *_root; }
    Ref<Mesh> FirstMesh() const;

private:
    std::unique_ptr<Object> _root;
};

}
