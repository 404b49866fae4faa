/*
 * Draws the ground in square chunks and rebuilds only those that a change has touched. Messages
 * about entities file them into chunks or take them out, and mark the chunks around their cells as
 * dirty. A rebuild first gives each cell of the dirty chunks its material, then works out the
 * borders towards other groups, and last makes the meshes, one for the ground and one for the
 * border of a material. Textures arrive in their own time, and one that a ground uses marks all
 * chunks again. While the component is suspended, dirty chunks just gather.
 */
#include "park_view/ground/GroundRenderComponent.h"

#include "core/Initializer.h"
#include "core/Logger.h"
#include "core/ParkMessage.h"
#include "core/measuring/Profiler.h"
#include "engine/base/Log.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/scene/Object.h"
#include "park/InstanceManager.h"
#include "park_view/ground/MeshBuilder.h"
#include "resources/ResourceManager.h"
#include "resources/TextureRepository.h"
#include "world/EntityMessages.h"
#include "world/GameEntity.h"
#include "world/MinorModules.h"

#include <fmt/format.h>

#include <algorithm>

namespace park_view {
namespace {

constexpr int kSize = GroundRenderChunk::kSize;
constexpr float kGroundHeight = -0.01f; // Borders lie at 0.

// Rounds down to a multiple of kSize for negative numbers too, where % gives a negative rest: -3
// leads to (-3 + 20) % 20 = 17 and so to -20, while 25 leads to 20.
std::pair<int, int> OriginOf(int x, int y)
{
    const auto down = [](int number) { return number - (number % kSize + kSize) % kSize; };
    return {down(x), down(y)};
}

// Borders arise where the groups of two cells differ. "grounds.base" shares group 0 with cells
// without ground, so there is none between them. "grounds." is tested first, so a name that also
// has "enclosures." in it does not get group 2.
int GetTransitionGroupId(const std::string& materialName)
{
    const auto has = [&](const char* part) { return materialName.find(part) != std::string::npos; };
    if (has("grounds."))
        return materialName == "grounds.base" ? 0 : 1;
    return has("enclosures.") ? 2 : 3;
}

bool IsTile(const world::GameEntity& entity) { return entity.Renderer()->Layer == world::LAYER_GROUND; }

// Gives the chunk's child of that name this mesh. Without a mesh the child goes.
void ShowMesh(engine::Object& chunk, const std::string& name, float height,
    const engine::Ref<engine::Mesh>& mesh, const engine::Ref<engine::Material>& material)
{
    engine::Object* child = chunk.FindChild(name);
    if (!mesh || mesh->Vertices.empty()) {
        if (child) {
            child->Name.clear(); // It stays to the end of the frame, and must not be found again.
            child->SetActive(false);
            child->Destroy();
        }
        return;
    }
    if (!child) {
        child = &chunk.AddChild(name);
        child->IsStatic = true;
        child->Transform().SetLocalPosition({0, height, 0});
        child->AddComponent<engine::MeshRenderer>();
    }
    child->Get<engine::MeshRenderer>()->Show(mesh, material);
}

}

const engine::Table GroundRenderComponent::kTable =
    engine::Describe<GroundRenderComponent, engine::Component>("GroundRenderComponent",
        {
            {"GroundMaterial", &GroundRenderComponent::GroundMaterial},
            {"PathGroundMaterial", &GroundRenderComponent::PathGroundMaterial},
            {"TransitionMaterial", &GroundRenderComponent::TransitionMaterial},
        });

void GroundRenderComponent::Created()
{
    const core::EnsuredService<core::IMessageBus> bus;
    const auto listen = [this](engine::Subscription token) { _tokens.push_back(std::move(token)); };
    // The three messages share the fields Entity and OldOccupiedCells, so one generic function
    // serves them all.
    const auto follow = [this](auto& message) { Follow(*message.Entity, message.OldOccupiedCells); };

    listen(bus->Subscribe<world::EntitiesAddedMessage>(
        [this](auto& message) { AddEntities(message.Entities); }));
    listen(bus->Subscribe<world::EntitiesRemovedMessage>(
        [this](auto& message) { RemoveEntities(message.Entities); }));
    listen(bus->Subscribe<world::EntityMovedMessage>(follow));
    listen(bus->Subscribe<world::EntityRotatedMessage>(follow));
    listen(bus->Subscribe<world::EntityDeformedMessage>(follow));
    listen(
        bus->Subscribe<resources::ResourceMessage>([this](auto& message) { OnTexture(message.SpriteName); }));
    listen(bus->Subscribe<core::ParkMessage>([this](auto&) { _suspended = false; }));
    listen(bus->Subscribe<park::ParkSwitchedMessage>([this](auto&) {
        ShowOnly(core::EnsuredService<park::IInstanceManager>()->Current().EntityManager->GetEntities());
        ConditionallyRebuildGrounds();
    }));
    listen(bus->Subscribe<core::DeInitializeApplicationMessage>([this](auto&) {
        // Entities that are added from now on are still filed, but nothing is built until a
        // ParkMessage comes.
        _suspended = true;
        ShowOnly({});
    }));
}

// Starts over with these entities. The materials are kept, so their ids stay and their textures
// need no second request.
void GroundRenderComponent::ShowOnly(const world::Entities& entities)
{
    GetObject().DestroyChildren();
    _chunks.clear();
    _dirtyChunks.clear();
    _shown.clear();
    _groundEntities.clear();
    AddEntities(entities);
}

void GroundRenderComponent::AddEntities(const world::Entities& entities)
{
    for (const auto& entity : entities) {
        if (!entity || (!IsTile(*entity) && !entity->HasModule<world::GroundModule>()))
            continue;
        EnsureGroundMaterialEntry(*entity);
        // An entity that is announced twice is filed once.
        if (_shown.insert(entity->GetInstanceId()).second)
            File(*entity);
    }
}

void GroundRenderComponent::RemoveEntities(const world::Entities& entities)
{
    for (const auto& entity : entities) {
        if (entity && _shown.erase(entity->GetInstanceId()) > 0)
            TakeOut(*entity, entity->Spatial->OccupiedCells());
    }
}

void GroundRenderComponent::Follow(world::GameEntity& entity, const world::CellSet& oldCells)
{
    if (!_shown.contains(entity.GetInstanceId()))
        return;
    // The entity's own cells are the new ones already, so it is taken out by the old ones from the
    // message and then filed by the present ones. That also puts it last in its lists, where it
    // covers the others.
    TakeOut(entity, oldCells);
    File(entity);
}

void GroundRenderComponent::File(world::GameEntity& entity)
{
    const world::CellSet& cells = entity.Spatial->OccupiedCells();
    SetDirty(cells);
    if (!IsTile(entity)) {
        // Grounds that are no tiles stay in one list for all chunks; RefreshMaterialIds skips
        // their cells that lie elsewhere.
        _groundEntities.push_back(&entity);
        return;
    }
    for (const world::Cell cell : cells) {
        world::Entities& tiles = GetChunkFor(cell.X(), cell.Y()).Entities;
        // A tile with several cells in one chunk is entered once.
        if (!std::ranges::count(tiles, engine::Handle(&entity)))
            tiles.push_back(&entity);
    }
}

void GroundRenderComponent::TakeOut(world::GameEntity& entity, const world::CellSet& cells)
{
    const engine::Handle<world::GameEntity> handle = &entity;
    SetDirty(cells);
    std::erase(_groundEntities, handle);
    for (const world::Cell cell : cells)
        std::erase(GetChunkFor(cell.X(), cell.Y()).Entities, handle);
}

// Unlike GetChunkFor this creates nothing, so looking at a neighbour leaves the map as it is.
const GroundRenderChunk* GroundRenderComponent::FindChunkFor(int x, int y) const
{
    const auto found = _chunks.find(OriginOf(x, y));
    return found == _chunks.end() ? nullptr : &found->second;
}

GroundRenderChunk& GroundRenderComponent::GetChunkFor(int x, int y)
{
    const auto [x0, y0] = OriginOf(x, y);
    GroundRenderChunk& chunk = _chunks.try_emplace({x0, y0}, x0, y0).first->second;
    if (!chunk.SceneObject) {
        chunk.SceneObject = &GetObject().AddChild(fmt::format("{}_{}", x0, y0));
        chunk.SceneObject->IsStatic = true;
        chunk.SceneObject->Transform().SetLocalPosition(glm::vec3(x0, 0, y0));
    }
    return chunk;
}

// A chunk stands in _dirtyChunks just while its flag is set, so it is listed once however many
// cells change.
void GroundRenderComponent::SetDirty(GroundRenderChunk& chunk)
{
    if (!std::exchange(chunk.Dirty, true))
        _dirtyChunks.emplace_back(chunk.X, chunk.Y);
}

// The chunks of a cell's four diagonal neighbours are those of the cell and of all its neighbours.
void GroundRenderComponent::SetDirty(const world::CellSet& cells)
{
    // The cell (19, 5) marks the chunks (0, 0) and (20, 0), as its neighbours at x = 20 may get or
    // lose a border. Chunks that do not exist yet are created here, so CalcTransition finds a
    // neighbour beyond the edge.
    for (const world::Cell cell : cells) {
        for (const int dx : {-1, 1}) {
            for (const int dy : {-1, 1})
                SetDirty(GetChunkFor(cell.X() + dx, cell.Y() + dy));
        }
    }
}

void GroundRenderComponent::SetAllGroundsDirty()
{
    for (auto& [origin, chunk] : _chunks)
        SetDirty(chunk);
}

auto GroundRenderComponent::EnsureGroundMaterialEntry(const world::GameEntity& entity)
    -> const GroundMaterialEntry&
{
    const world::GroundModule& ground = *entity.GetModule<world::GroundModule>();
    const auto known = std::ranges::find(_materials, ground.MaterialName, &GroundMaterialEntry::MaterialName);
    if (known != _materials.end())
        return *known;
    // The ids start at 1, because 0 stands for a cell without ground. The entry has to be in the
    // list before its textures are requested: one that is loaded already is handed to the entries
    // at once.
    _materials.push_back({ground.MaterialName, ground.TransitionMaterialName,
        static_cast<int>(_materials.size()) + 1, GetTransitionGroupId(ground.MaterialName)});
    RequestTexture(ground.MaterialName);
    RequestTexture(ground.TransitionMaterialName);
    return _materials.back();
}

// Each texture is asked for once. Of one that a manifest names, its loader tells when it is missing.
void GroundRenderComponent::RequestTexture(const std::string& name)
{
    if (name.empty())
        return;
    if (_textureRepo->Contains(name)) {
        OnTexture(name);
        return;
    }
    if (!_resourceManager->GetResourceDefinition(name))
        engine::Log(engine::LogKind::Warning, "the ground's texture " + name + " is missing");
    _resourceManager->LoadResource(name);
}

void GroundRenderComponent::OnTexture(const std::string& name)
{
    if (!_textureRepo->Contains(name))
        return;
    // Works on a copy, so the material set in the table keeps its look. The chunks are marked only
    // here, so a texture that no ground uses causes no rebuild.
    const auto make = [&](engine::Material look) {
        look.Texture = _textureRepo->GetEntry(name).Textures.at(0);
        SetAllGroundsDirty();
        return engine::MakeRef<engine::Material>(look);
    };
    for (GroundMaterialEntry& entry : _materials) {
        if (entry.MaterialName == name)
            entry.Material =
                make(name.find("path") != std::string::npos ? PathGroundMaterial : GroundMaterial);
        if (entry.TransitionMaterialName == name)
            entry.TransitionMaterial = make(TransitionMaterial);
    }
}

void GroundRenderComponent::ConditionallyRebuildGrounds()
{
    if (_suspended || _dirtyChunks.empty())
        return;
    const core::ProfilerScope measured("Ground");
    try {
        RebuildGrounds();
        _hasFailed = false;
    } catch (const engine::NullReference&) {
        // This one goes on to the caller; other errors end here, and the chunks that are still
        // listed are tried again.
        throw;
    } catch (...) {
        if (!std::exchange(_hasFailed, true)) // It comes again in each frame until the cause is gone.
            core::Logger::Log("[Ground] The grounds stay as they were: " + engine::DescribeCurrentException()
                    + "\n" + engine::StackOfCurrentException(),
                core::LogLevel::Error);
    }
}

void GroundRenderComponent::RebuildGrounds()
{
    // A chunk's borders depend on the new materials of its neighbours. The list grows meanwhile when a
    // material is new.
    for (size_t i = 0; i < _dirtyChunks.size(); ++i)
        RefreshMaterialIds(_chunks.at(_dirtyChunks[i]));
    // A chunk leaves the list only when its meshes are done. If a step throws, it and the rest
    // stay dirty for the next attempt.
    for (; !_dirtyChunks.empty(); _dirtyChunks.pop_back()) {
        GroundRenderChunk& chunk = _chunks.at(_dirtyChunks.back());
        RefreshTransitions(chunk);
        RefreshMeshes(chunk);
        chunk.Dirty = false;
    }
}

void GroundRenderComponent::RefreshMaterialIds(GroundRenderChunk& chunk)
{
    const auto paint = [&](const world::Entities& entities) {
        for (const auto& entity : entities) {
            if (!entity)
                continue; // Those of a friend's grounds go without a message.
            const GroundMaterialEntry& entry = EnsureGroundMaterialEntry(*entity);
            for (const world::Cell cell : entity->Spatial->OccupiedCells()) {
                // An entity may reach into other chunks or levels, while SetMaterialId takes only
                // cells of this chunk.
                if (chunk.Contains(cell))
                    chunk.SetMaterialId(cell, entry.InternalId, entry.TransitionGroupId);
            }
        }
    };
    // Cells that lost their ground must fall back to 0. What is painted later covers what came
    // before, so the other grounds lie over the tiles.
    chunk.ResetMaterialIds();
    paint(chunk.Entities);
    paint(_groundEntities);
}

void GroundRenderComponent::RefreshTransitions(GroundRenderChunk& chunk) const
{
    for (int x = chunk.X; x < chunk.X + kSize; ++x) {
        for (int y = chunk.Y; y < chunk.Y + kSize; ++y)
            chunk.SetTransitionIdAt(x, y, chunk.GetMaterialIdAt(x, y) == 0 ? 0 : CalcTransition(chunk, x, y));
    }
}

// Groups are compared, not materials, so two materials of one group meet without a border. A cell
// of group 3 with group 1 on its low x and high y sides gets 1 | 8 = 9; if only the neighbour at
// (1, 1) differs, it gets 64. A neighbour without a chunk counts as no change.
int GroundRenderComponent::CalcTransition(const GroundRenderChunk& chunk, int x, int y) const
{
    const int group = chunk.GetTransitionGroupIdAt(x, y);
    const auto bit = [&](int dx, int dy, Transition side) {
        const GroundRenderChunk* const other = FindChunkFor(x + dx, y + dy);
        return other && other->GetTransitionGroupIdAt(x + dx, y + dy) != group ? static_cast<int>(side) : 0;
    };
    if (const int edges = bit(-1, 0, kLowX) | bit(0, -1, kLowY) | bit(1, 0, kHighX) | bit(0, 1, kHighY))
        return edges;
    return bit(-1, -1, kLowXLowY) | bit(1, -1, kHighXLowY) | bit(1, 1, kHighXHighY) | bit(-1, 1, kLowXHighY);
}

void GroundRenderComponent::RefreshMeshes(const GroundRenderChunk& chunk) const
{
    // Materials that the chunk no longer has are visited too: they reach ShowMesh without a mesh,
    // which removes their child.
    for (const GroundMaterialEntry& entry : _materials) {
        engine::Ref<engine::Mesh> ground, border;
        // Until its texture arrives a material has no look, and its cells show nothing; OnTexture
        // then marks the chunk again.
        if (entry.Material && chunk.HasMaterial(entry.InternalId))
            ground = MeshBuilder::CreateGroundMesh(chunk, entry.InternalId);
        if (ground && entry.TransitionMaterial)
            border = MeshBuilder::CreateGroundBorderMesh(chunk, entry.InternalId);
        ShowMesh(*chunk.SceneObject, entry.MaterialName, kGroundHeight, ground, entry.Material);
        ShowMesh(*chunk.SceneObject, entry.MaterialName + ".border", 0, border, entry.TransitionMaterial);
    }
}

}
