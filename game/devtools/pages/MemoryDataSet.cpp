#include "devtools/pages/MemoryDataSet.h"

#include "engine/base/KeptAssets.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/TextureCensus.h"
#include "engine/movement/Clip.h"
#include "engine/scene/Object.h"
#include "engine/sound/SoundClip.h"

#include <set>

namespace devtools {
namespace {

template <class Items>
size_t BytesOf(const Items& items)
{
    return items.size() * sizeof(typename Items::value_type);
}

size_t SizeOf(const engine::Mesh& mesh)
{
    return sizeof(mesh) + BytesOf(mesh.Vertices) + BytesOf(mesh.Indices) + BytesOf(mesh.ToJoint);
}

size_t SizeOf(const engine::Texture& texture)
{
    return sizeof(texture) + static_cast<size_t>(texture.Width() * texture.Height()) * sizeof(engine::Pixel);
}

size_t SizeOf(const engine::SoundClip& clip)
{
    return sizeof(clip) + BytesOf(clip.Samples) + clip.Ogg.size();
}

size_t SizeOf(const engine::Clip& clip)
{
    size_t size = sizeof(clip) + BytesOf(clip.Tracks) + BytesOf(clip.Events);
    for (const engine::Clip::Track& track : clip.Tracks)
        size += BytesOf(track.Times) + BytesOf(track.Values) + BytesOf(track.Ways);
    return size;
}

template <class T>
size_t SizeOf(const T& thing)
{
    const engine::Table* const table = engine::Table::Find(typeid(thing));
    return table ? table->Traits.Size : sizeof(thing);
}

class Inventory {
public:
    std::vector<MemoryDataSet> Sets;

    // Something that is shared counts once.
    template <class T>
    void Add(MemoryDataType type, const T* thing, const std::string& name)
    {
        if (thing && _known.insert(thing).second) {
            Sets.push_back({name == "AudioManager" ? MemoryDataType::AudioManager : type, name,
                engine::TypeName(typeid(*thing)), static_cast<int64_t>(SizeOf(*thing))});
        }
    }

    void AddLiving(const engine::Living& living)
    {
        if (const auto* const object = dynamic_cast<const engine::Object*>(&living))
            Add(MemoryDataType::SceneObject, object, object->Name);
        else if (const auto* const component = dynamic_cast<const engine::Component*>(&living))
            AddComponent(*component);
        else
            Add(MemoryDataType::Other, &living, "");
    }

private:
    void AddComponent(const engine::Component& component)
    {
        const std::string& name = component.GetObject().Name;
        const bool isOfEngine = engine::TypeName(typeid(component)).starts_with("engine::");
        Add(isOfEngine ? MemoryDataType::Components : MemoryDataType::Script, &component, name);
        if (const auto* const renderer = dynamic_cast<const engine::MeshRenderer*>(&component)) {
            Add(MemoryDataType::Mesh, renderer->Mesh.Get().Get(), name);
            Add(MemoryDataType::Materials, renderer->Material.Get().Get(), name);
        }
    }

    std::set<const void*> _known;
};

}

std::vector<MemoryDataSet> FindEngineObjects()
{
    Inventory inventory;
    for (const engine::Living* const living : engine::HandleBase::All())
        inventory.AddLiving(*living);
    for (const auto& [texture, note] : engine::TextureCensus())
        inventory.Add(
            note.IsTarget ? MemoryDataType::RenderTexture : MemoryDataType::Texture, texture, note.Name);
    for (const auto& [name, clip] : engine::KeptAssets<engine::SoundClip>())
        inventory.Add(MemoryDataType::Audio, clip.Get(), name);
    for (const auto& [name, clip] : engine::KeptAssets<engine::Clip>())
        inventory.Add(MemoryDataType::Animation, clip.Get(), name);
    return std::move(inventory.Sets);
}

}
