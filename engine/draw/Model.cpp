#include "engine/draw/Model.h"

#include "engine/base/Errors.h"
#include "engine/draw/Gltf.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/scene/Prefab.h"

#include <fmt/format.h>
#include <glm/gtc/color_space.hpp>

#include <algorithm>
#include <map>

namespace engine {
namespace {

// Files tell amounts of light, everything here colours as they are seen.
glm::vec4 ToSeen(const glm::vec4& light) { return {glm::convertLinearToSRGB(glm::vec3(light)), light.a}; }

Pixel ToPixel(const glm::vec4& colour)
{
    const glm::vec4 bytes = glm::clamp(colour, 0.f, 1.f) * 255.f + 0.5f;
    return {static_cast<uint8_t>(bytes.r), static_cast<uint8_t>(bytes.g), static_cast<uint8_t>(bytes.b),
        static_cast<uint8_t>(bytes.a)};
}

// Makes the objects and renderers of one file. Triangles of a mesh that share texture and blending become one
// renderer: its materials are then colours of one material, so that a figure is drawn in one go.
class ModelBuilder {
public:
    explicit ModelBuilder(const Gltf& file)
        : _file(file)
        , _objects(file.Nodes.size())
    {
    }

    // A file with one outermost node is that node.
    std::unique_ptr<Object> Build(const std::string& name)
    {
        const bool isOne = _file.Roots.size() == 1;
        auto root = std::make_unique<Object>(isOne ? NameOf(_file.Roots[0]) : name);
        if (isOne)
            Fill(_file.Roots[0], *root);
        else
            AddNodes(_file.Roots, *root);
        for (size_t node = 0; node < _file.Nodes.size(); ++node) {
            if (_file.Nodes[node].Mesh >= 0)
                AddRenderers(_file.Nodes[node], *_objects[node]);
        }
        return root;
    }

private:
    std::string NameOf(int node) const
    {
        const std::string& name = _file.Nodes[node].Name;
        return name.empty() ? "Node" + std::to_string(node) : name;
    }

    void AddNodes(const std::vector<int>& nodes, Object& parent)
    {
        for (const int node : nodes)
            Fill(node, parent.AddChild(NameOf(node)));
    }

    void Fill(int index, Object& object)
    {
        const Gltf::Node& node = _file.Nodes[index];
        object.Transform().SetLocalPosition(node.Position);
        object.Transform().SetLocalRotation(node.Rotation);
        object.Transform().SetLocalScale(node.Scale);
        _objects[index] = &object;
        AddNodes(node.Children, object);
    }

    const Gltf::Material& MaterialOf(const Gltf::Primitive& primitive) const
    {
        static const Gltf::Material plain;
        return primitive.Material < 0 ? plain : _file.Materials.at(primitive.Material);
    }

    void AddRenderers(const Gltf::Node& node, Object& object)
    {
        const std::vector<Gltf::Primitive>& primitives = _file.Meshes.at(node.Mesh).Primitives;
        std::vector<const Gltf::Material*> done;
        for (const Gltf::Primitive& first : primitives) {
            const Gltf::Material& look = MaterialOf(first);
            const auto isAlike = [&](const Gltf::Material* other) {
                return other->Image == look.Image && other->Blends == look.Blends
                    && other->Shines == look.Shines;
            };
            if (std::ranges::any_of(done, isAlike))
                continue;
            done.push_back(&look);

            const Ref<Mesh> mesh = MakeRef<Mesh>();
            const Ref<Material> material = MakeRef<Material>();
            for (const Gltf::Primitive& primitive : primitives) {
                if (isAlike(&MaterialOf(primitive)))
                    AddPrimitive(primitive, *mesh, *material);
            }
            material->Blend = look.Blends ? Blend::Mixed : Blend::Solid;
            material->Shines = look.Shines;
            if (look.Image >= 0)
                material->Texture = Picture(look.Image);

            if (mesh->Parts.size() > kMostParts)
                throw Error(fmt::format("{} has more than {} materials", object.Name, kMostParts));
            if (node.Skin < 0)
                object.AddComponent<MeshRenderer>().Show(mesh, material);
            else
                AddSkin(_file.Skins.at(node.Skin), object, mesh, material);
        }
    }

    void AddSkin(const Gltf::Skin& skin, Object& object, const Ref<Mesh>& mesh, const Ref<Material>& material)
    {
        if (skin.Joints.size() > kMostJoints)
            throw Error(fmt::format("{} has more than {} bones", object.Name, kMostJoints));
        mesh->ToJoint = skin.ToJoint;
        SkinnedMeshRenderer& renderer = object.AddComponent<SkinnedMeshRenderer>();
        renderer.Show(mesh, material);
        for (const int joint : skin.Joints)
            renderer.Bones.push_back(_objects.at(joint));
    }

    void AddPrimitive(const Gltf::Primitive& primitive, Mesh& mesh, Material& material) const
    {
        const Gltf::Material& look = MaterialOf(primitive);
        const std::string name = "_Color" + look.Name;
        const auto known = std::ranges::find(mesh.Parts, name);
        const auto part = static_cast<uint32_t>(known - mesh.Parts.begin());
        if (known == mesh.Parts.end()) {
            mesh.Parts.push_back(name);
            const glm::vec4 colour = ToSeen(look.Colour);
            material.Colours[name] = {colour.r, colour.g, colour.b, colour.a};
        }

        const auto first = static_cast<uint32_t>(mesh.Vertices.size());
        for (size_t i = 0; i < primitive.Positions.size(); ++i) {
            MeshVertex& vertex = mesh.Vertices.emplace_back();
            vertex.Position = primitive.Positions[i];
            vertex.Part = part;
            if (!primitive.Normals.empty())
                vertex.Normal = primitive.Normals[i];
            if (!primitive.Textures.empty())
                vertex.Texture = primitive.Textures[i];
            if (!primitive.Colours.empty())
                vertex.Colour = ToPixel(ToSeen(primitive.Colours[i]));
            if (primitive.Joints.empty() || primitive.Weights.empty())
                continue;
            const Pixel weights = ToPixel(primitive.Weights[i]);
            vertex.Weights = {weights.R, weights.G, weights.B, weights.A};
            for (int joint = 0; joint < 4; ++joint)
                vertex.Joints[joint] = static_cast<uint8_t>(primitive.Joints[i][joint]);
        }
        for (const uint32_t index : primitive.Indices)
            mesh.Indices.push_back(first + index);
    }

    Ref<Texture> Picture(int image)
    {
        Ref<Texture>& picture = _pictures[image];
        if (!picture)
            picture = Texture::FromPng(_file.Images.at(image));
        if (!picture)
            throw Error("a picture in the model file is neither PNG nor JPEG");
        return picture;
    }

    const Gltf& _file;
    std::vector<Object*> _objects; // by node
    std::map<int, Ref<Texture>> _pictures;
};

}

static const TreeSource models([](const std::string& name) -> const Object* {
    const Ref<Model> model = Model::Load(name);
    return model ? &model->Template() : nullptr;
});

bool Model::Exists(const std::string& name) { return Gltf::Exists(name); }

Ref<Model> Model::Load(const std::string& name)
{
    // Never taken apart: objects must not outlive what handles stand on.
    static auto& known = *new std::map<std::string, Ref<Model>>;
    const auto found = known.find(name);
    if (found != known.end())
        return found->second;
    const Ref<Gltf> file = Gltf::Load(name);
    if (!file)
        return {};
    const Ref<Model> model = MakeRef<Model>();
    model->_root = ModelBuilder(*file).Build(name.substr(name.rfind('/') + 1));
    return known[name] = model;
}

Ref<Mesh> Model::FirstMesh() const
{
    const MeshRenderer* renderer = _root->GetBelow<MeshRenderer>(Inactive::Include);
    return renderer ? renderer->Mesh.Get() : Ref<Mesh>();
}

}
