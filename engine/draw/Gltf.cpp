/*
 * Turns the bytes of a binary glTF file into the plain lists of Gltf. Parse splits the file into
 * its JSON and binary chunks, and Reader walks the JSON, following accessors to buffer views to
 * bytes. Numbers widens whatever is stored there to floats, which Vectors groups for meshes and
 * animations. Places, normals, turns and matrices are mirrored in x on the way, all by the same
 * rule, so they still fit each other. Damaged input throws an Error, to which Load adds the file's
 * name.
 */
#include "engine/draw/Gltf.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/draw/AssetCache.h"

#include <fmt/format.h>
#include <glm/gtc/type_ptr.hpp>

#include <algorithm>
#include <cstring>

namespace engine {
namespace {

constexpr uint32_t kMagic = 0x46546C67, kJsonChunk = 0x4E4F534A, kBinaryChunk = 0x004E4942;
// Most nodes allowed on the way from a node up to its root, both counted. The same limit ends the
// walk when parents form a circle.
constexpr int kDeepest = 100;

template <class T>
T At(std::string_view bytes, size_t place)
{
    // Subtracting after the first test avoids a sum that could overflow: with 10 bytes, place 8
    // and a 4-byte T, 10 - 8 = 2 is less than 4 and throws.
    if (place > bytes.size() || bytes.size() - place < sizeof(T))
        throw Error("the model file ends too early");
    T value;
    // Copied rather than cast, since the place need not be aligned for T.
    std::memcpy(&value, bytes.data() + place, sizeof(T));
    return value;
}

int Index(const JsonValue& value) { return static_cast<int>(value.AsInteger(-1)); }

// Components the list does not have keep those of the value passed in, which is how defaults work:
// [2, 3] read over (1, 1, 1) gives (2, 3, 1).
template <class V>
V Vector(const JsonValue& list, V value)
{
    for (size_t i = 0; i < list.Count() && i < static_cast<size_t>(value.length()); ++i)
        value[static_cast<int>(i)] = static_cast<float>(list[i].AsReal());
    return value;
}

// From the file's right-handed space to ours: x changes its sign.
glm::vec3 Mirrored(const glm::vec3& place) { return {-place.x, place.y, place.z}; }
// Mirroring x flips the axis's x and also the sense of the turn. Together that leaves x as it was
// and negates y and z.
glm::vec4 MirroredTurn(const glm::vec4& turn) { return {turn.x, -turn.y, -turn.z, turn.w}; }
glm::mat4 Mirrored(glm::mat4 move)
{
    // Same as mirroring before and after the move: the first row and first column change sign,
    // including the x of the translation in move[3][0]. Their shared corner move[0][0] would
    // change twice and so stays.
    for (int i = 1; i < 4; ++i) {
        move[0][i] = -move[0][i];
        move[i][0] = -move[i][0];
    }
    return move;
}

class Reader {
public:
    Reader(const JsonValue& root, std::string_view binary)
        : _root(root)
        , _binary(binary)
    {
    }

    // Expects an empty Gltf, because lists are appended to and indices must match the file's.
    void Read(Gltf& file)
    {
        Each("nodes", file.Nodes, [](const JsonValue& json, Gltf::Node& node) {
            node.Name = json["name"].AsText();
            json["children"].ForEachItem([&](JsonValue child) { node.Children.push_back(Index(child)); });
            node.Position = Mirrored(Vector(json["translation"], node.Position));
            const glm::vec4 turn = MirroredTurn(Vector(json["rotation"], glm::vec4(0, 0, 0, 1)));
            // glm's constructor takes w first, while the file puts it last.
            node.Rotation = glm::quat(turn.w, turn.x, turn.y, turn.z);
            node.Scale = Vector(json["scale"], node.Scale);
            node.Mesh = Index(json["mesh"]);
            node.Skin = Index(json["skin"]);
        });
        // Has to wait for all nodes, as a child may stand later in the file than its parent.
        LinkNodes(file);
        Each("materials", file.Materials, [this](const JsonValue& json, Gltf::Material& material) {
            const JsonValue surface = json["pbrMetallicRoughness"];
            material.Name = json["name"].AsText();
            material.Colour = Vector(surface["baseColorFactor"], material.Colour);
            // The material names a texture, and only that names the image, so two lookups are
            // needed.
            if (const JsonValue texture = surface["baseColorTexture"])
                material.Image = Index(_root["textures"][Need(texture["index"], "texture")]["source"]);
            material.Blends = json["alphaMode"].AsText() == "BLEND";
            material.Shines = json["extensions"]["KHR_materials_unlit"].GetKind() == JsonValue::Kind::Object;
        });
        Each("images", file.Images, [this](const JsonValue& json, std::string& image) {
            // Only images inside the binary chunk are accepted; one without a buffer view throws.
            // The bytes are copied, so they outlive the file's buffer.
            image = View(Need(json["bufferView"], "view of an image"));
        });
        Each("meshes", file.Meshes, [this](const JsonValue& json, Gltf::Mesh& mesh) {
            mesh.Name = json["name"].AsText();
            json["primitives"].ForEachItem(
                [&](JsonValue primitive) { mesh.Primitives.push_back(ReadPrimitive(primitive)); });
        });
        Each("skins", file.Skins, [this](const JsonValue& json, Gltf::Skin& skin) {
            json["joints"].ForEachItem([&](JsonValue joint) { skin.Joints.push_back(Index(joint)); });
            // Without matrices in the file each joint keeps the identity.
            skin.ToJoint.resize(skin.Joints.size(), glm::mat4(1));
            if (const JsonValue matrices = json["inverseBindMatrices"]) {
                const std::vector<float> numbers = Numbers(matrices, 16);
                // Three joints need at least 48 numbers; further ones are ignored.
                if (numbers.size() < 16 * skin.ToJoint.size())
                    throw Error("the model file has a skin with too few matrices");
                for (size_t joint = 0; joint < skin.ToJoint.size(); ++joint)
                    skin.ToJoint[joint] = Mirrored(glm::make_mat4(&numbers[16 * joint]));
            }
        });
        Each("animations", file.Animations, [this](const JsonValue& json, Gltf::Animation& animation) {
            animation.Name = json["name"].AsText();
            json["channels"].ForEachItem([&](JsonValue channel) {
                if (std::optional<Gltf::Channel> read = ReadChannel(channel, json["samplers"])) {
                    // back() is valid because ReadChannel returns nothing for a channel without
                    // times. The longest channel sets the length.
                    animation.Length = std::max(animation.Length, read->Times.back());
                    animation.Channels.push_back(std::move(*read));
                }
            });
        });
    }

private:
    // Adds one item per entry and skips none, so positions equal the file's indices. The reader
    // must not append to the same list, which could move the item it is filling.
    template <class T, class F>
    void Each(std::string_view key, std::vector<T>& items, F read)
    {
        _root[key].ForEachItem([&](JsonValue json) { read(json, items.emplace_back()); });
    }

    // For indices that may not be missing: a negative or absent one throws, with `what` naming it
    // in the message.
    static size_t Need(const JsonValue& index, const char* what)
    {
        if (Index(index) < 0)
            throw Error(fmt::format("the model file names no {}", what));
        return static_cast<size_t>(index.AsInteger());
    }

    static void LinkNodes(Gltf& file)
    {
        const int count = static_cast<int>(file.Nodes.size());
        for (int parent = 0; parent < count; ++parent) {
            for (const int child : file.Nodes[parent].Children) {
                // A parent already set means the child is listed twice, which would make the nodes
                // a graph instead of a tree.
                if (child <= -1 || child >= count || file.Nodes[child].Parent != -1)
                    throw Error("the model file's nodes are no tree");
                file.Nodes[child].Parent = parent;
            }
        }
        // Walks from each node up to its root. With node 1 below node 0, node 1 takes two steps
        // and node 0 one, so only node 0 joins Roots.
        for (int node = 0; node < count; ++node) {
            int steps = 0;
            for (int above = node; above != -1; above = file.Nodes[above].Parent) {
                if (++steps > kDeepest)
                    throw Error("the model file's nodes lie too deep or in a circle");
            }
            if (steps == 1)
                file.Roots.push_back(node);
        }
    }

    std::string_view View(size_t index) const
    {
        const JsonValue view = _root["bufferViews"][index];
        const auto from = static_cast<size_t>(view["byteOffset"].AsInteger());
        // A missing length becomes -1 and thus a huge size, which the test below rejects.
        const auto size = static_cast<size_t>(view["byteLength"].AsInteger(-1));
        // Buffer 0 is the binary chunk, the only data at hand. With 100 bytes, an offset of 80 and
        // a length of 30 fail, as only 20 remain.
        if (Index(view["buffer"]) != 0 || from > _binary.size() || size > _binary.size() - from)
            throw Error("the model file points outside its data");
        return _binary.substr(from, size);
    }

    // An accessor's values one after another, whatever they were stored as; `width` numbers each.
    std::vector<float> Numbers(const JsonValue& index, size_t width) const
    {
        const JsonValue accessor = _root["accessors"][Need(index, "accessor")];
        const size_t viewIndex = Need(accessor["bufferView"], "view of an accessor");
        const std::string_view bytes = View(viewIndex);
        const auto kind = accessor["componentType"].AsInteger();
        // Unknown kinds pass as 4 bytes here and are refused by Number.
        const size_t size = kind == 5120 || kind == 5121 ? 1 : kind == 5122 || kind == 5123 ? 2 : 4;
        const auto count = static_cast<size_t>(accessor["count"].AsInteger());
        const auto from = static_cast<size_t>(accessor["byteOffset"].AsInteger());
        // Bytes from one item to the next. Without an entry the items are packed: three 4-byte
        // numbers make 12. A larger stride skips data interleaved with them.
        const auto stride = static_cast<size_t>(
            _root["bufferViews"][viewIndex]["byteStride"].AsInteger(static_cast<int64_t>(size * width)));
        // Tested before reserve, so that a damaged count cannot demand huge amounts of memory.
        // Whether each number lies inside the view is checked later by At.
        if (count > bytes.size())
            throw Error("the model file points outside its data");
        const bool isShare = accessor["normalized"].AsBool();

        std::vector<float> numbers;
        numbers.reserve(count * width);
        for (size_t item = 0; item < count; ++item) {
            for (size_t part = 0; part < width; ++part)
                numbers.push_back(Number(bytes, from + item * stride + part * size, kind, isShare));
        }
        return numbers;
    }

    // With isShare, whole numbers of one or two bytes become fractions of their greatest value: an
    // unsigned byte 51 gives 51 / 255 = 0.2, otherwise 51. The 4-byte kinds ignore it.
    static float Number(std::string_view bytes, size_t place, int64_t kind, bool isShare)
    {
        switch (kind) {
        case 5120:
            return static_cast<float>(At<int8_t>(bytes, place)) / (isShare ? 127.f : 1.f);
        case 5121:
            return static_cast<float>(At<uint8_t>(bytes, place)) / (isShare ? 255.f : 1.f);
        case 5122:
            return static_cast<float>(At<int16_t>(bytes, place)) / (isShare ? 32767.f : 1.f);
        case 5123:
            return static_cast<float>(At<uint16_t>(bytes, place)) / (isShare ? 65535.f : 1.f);
        case 5125:
            return static_cast<float>(At<uint32_t>(bytes, place));
        case 5126:
            return At<float>(bytes, place);
        }
        throw Error(fmt::format("the model file has numbers of an unknown kind {}", kind));
    }

    // An absent accessor gives an empty list whatever was expected, which makes the optional lists
    // of a mesh possible. An `expected` of 0 leaves the length unchecked.
    template <class V>
    std::vector<V> Vectors(const JsonValue& index, size_t width, size_t expected = 0) const
    {
        std::vector<V> vectors;
        if (!index)
            return vectors;
        const std::vector<float> numbers = Numbers(index, width);
        for (size_t i = 0; i + width <= numbers.size(); i += width) {
            // Components beyond `width` stay 1, so a colour stored as three numbers becomes
            // opaque.
            V& value = vectors.emplace_back(1.f);
            for (size_t part = 0; part < width; ++part)
                value[static_cast<int>(part)] = numbers[i + part];
        }
        if (expected && vectors.size() != expected)
            throw Error("the model file has a mesh with lists of different lengths");
        return vectors;
    }

    Gltf::Primitive ReadPrimitive(const JsonValue& json) const
    {
        if (json["mode"].AsInteger(4) != 4)
            throw Error("the model file has a mesh that is not made of triangles");
        const JsonValue parts = json["attributes"];
        Gltf::Primitive primitive;
        primitive.Material = Index(json["material"]);
        primitive.Positions = Vectors<glm::vec3>(parts["POSITION"], 3);
        // The number of corners; every other list that is present must match it.
        const size_t count = primitive.Positions.size();
        primitive.Normals = Vectors<glm::vec3>(parts["NORMAL"], 3, count);
        for (glm::vec3& place : primitive.Positions)
            place = Mirrored(place);
        for (glm::vec3& normal : primitive.Normals)
            normal = Mirrored(normal);
        primitive.Textures = Vectors<glm::vec2>(parts["TEXCOORD_0"], 2, count);
        if (const JsonValue colours = parts["COLOR_0"]) {
            const JsonValue accessor = _root["accessors"][Need(colours, "accessor")];
            primitive.Colours =
                Vectors<glm::vec4>(colours, accessor["type"].AsText() == "VEC3" ? 3 : 4, count);
        }
        primitive.Joints = Vectors<glm::vec4>(parts["JOINTS_0"], 4, count);
        primitive.Weights = Vectors<glm::vec4>(parts["WEIGHTS_0"], 4, count);
        if (const JsonValue indices = json["indices"]) {
            for (const float index : Numbers(indices, 1))
                primitive.Indices.push_back(static_cast<uint32_t>(index));
        } else {
            // Without indices the corners are used in their order, three to a triangle.
            for (uint32_t index = 0; index < count; ++index)
                primitive.Indices.push_back(index);
        }
        // Users of the mesh can therefore look up Positions by index without a check of their own.
        if (std::any_of(
                primitive.Indices.begin(), primitive.Indices.end(), [&](uint32_t i) { return i >= count; }))
            throw Error("the model file has a triangle with a missing corner");
        return primitive;
    }

    std::optional<Gltf::Channel> ReadChannel(const JsonValue& json, const JsonValue& samplers) const
    {
        const JsonValue sampler = samplers[Need(json["sampler"], "sampler")];
        const std::string_view path = json["target"]["path"].AsText(),
                               between = sampler["interpolation"].AsText();
        Gltf::Channel channel;
        channel.Node = Index(json["target"]["node"]);
        // The path is settled before the values are read, since it decides how many numbers each
        // has and how they are mirrored.
        if (path == "rotation")
            channel.Path = Gltf::Path::Rotation;
        else if (path == "scale")
            channel.Path = Gltf::Path::Scale;
        else if (path != "translation")
            return std::nullopt; // morphing faces: nothing here does
        if (between == "STEP")
            channel.Between = Gltf::Between::Step;
        else if (between == "CUBICSPLINE")
            channel.Between = Gltf::Between::Cubic;
        channel.Times = Numbers(sampler["input"], 1);
        channel.Values = Vectors<glm::vec4>(sampler["output"], channel.Path == Gltf::Path::Rotation ? 4 : 3,
            channel.Times.size() * (channel.Between == Gltf::Between::Cubic ? 3 : 1));
        // Tangents are mirrored like the values they belong to. Scales have no direction and stay.
        for (glm::vec4& value : channel.Values) {
            if (channel.Path == Gltf::Path::Rotation)
                value = MirroredTurn(value);
            else if (channel.Path == Gltf::Path::Position)
                value.x = -value.x;
        }
        return channel.Times.empty() ? std::nullopt : std::optional(std::move(channel));
    }

    const JsonValue _root;
    // Points into the caller's bytes, which must live as long as the Reader.
    const std::string_view _binary;
};

}

Ref<Gltf> Gltf::Parse(std::string_view glb)
{
    if (At<uint32_t>(glb, 0) != kMagic || At<uint32_t>(glb, 4) != 2)
        throw Error("this is no binary glTF 2.0 file");
    std::string_view json, binary;
    // Chunks begin after the 12-byte header. Each has 8 bytes of size and kind before its content.
    for (size_t place = 12; place < glb.size();) {
        const size_t size = At<uint32_t>(glb, place);
        const uint32_t kind = At<uint32_t>(glb, place + 4);
        // The two reads above have proved that 8 bytes exist at this place, so the subtraction
        // cannot wrap. In a file of 100 bytes the chunk at 12 may hold up to 80.
        if (size > glb.size() - place - 8)
            throw Error("the model file ends too early");
        const std::string_view chunk = glb.substr(place + 8, size);
        if (kind == kJsonChunk)
            json = chunk;
        else if (kind == kBinaryChunk)
            binary = chunk;
        // Chunks of other kinds are stepped over. The place grows by at least 8, so the loop ends
        // even with empty chunks.
        place += 8 + size;
    }
    const JsonDocument document(json);
    const Ref<Gltf> file = MakeRef<Gltf>();
    Reader(document.Root(), binary).Read(*file);
    return file;
}

bool Gltf::Exists(const std::string& name) { return content::Exists(name + ".glb"); }

Ref<Gltf> Gltf::Load(const std::string& name)
{
    static AssetCache<Gltf> files;
    return files.Get(name, [&] {
        const std::optional<std::string> bytes = content::Read(name + ".glb");
        try {
            // A missing file is no error and gives an empty Ref.
            return bytes ? Parse(*bytes) : Ref<Gltf>();
        } catch (const Error& error) {
            throw Error(fmt::format("{}.glb: {}", name, error.what()));
        }
    });
}

}
