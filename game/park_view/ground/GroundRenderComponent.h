#pragma once

#include "core/MessageBus.h"
#include "engine/draw/Material.h"
#include "engine/scene/Component.h"
#include "park_view/ground/GroundRenderChunk.h"

#include <deque>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace resources {
class IResourceManager;
class TextureRepository;
}

namespace world {
class CellSet;
}

namespace park_view {

// Draws the ground of all entities that have a GroundModule: first that of the tiles, and over it that which
// objects paint. The world is cut into chunks, and each has a ground mesh and a border mesh for each of its
// materials. Once the grounds are loaded, a frame rebuilds the chunks that changes have touched, and no
// others.
class GroundRenderComponent final : public engine::Component {
public:
    // Each kind of ground gets a copy with its own texture. One whose name has "path" in it takes the second.
    engine::Material GroundMaterial, PathGroundMaterial;
    engine::Material TransitionMaterial{.Blend = engine::Blend::Mixed};

    const GroundRenderChunk* FindChunkFor(
        int x, int y) const; // Returns null when there is none at this cell.
    void ShowOnly(const world::Entities& entities); // Forgets all ground, and takes that of these entities.
    void SetAllGroundsDirty();
    // Chunks stay dirty when it fails, and the next frame tries again. Such a fault is logged once, and only
    // a null reference passes on.
    void ConditionallyRebuildGrounds();

    static const engine::Table kTable;

private:
    struct GroundMaterialEntry {
        std::string MaterialName, TransitionMaterialName; // the names of their textures
        int InternalId = 0;
        int TransitionGroupId = 0; // A border runs where two groups meet.
        engine::Ref<engine::Material> Material{},
            TransitionMaterial{}; // Each is empty until its texture is there.
    };

    void Created() override;
    void Update(float) override { ConditionallyRebuildGrounds(); }

    void AddEntities(const world::Entities& entities);
    void RemoveEntities(const world::Entities& entities);
    void Follow(world::GameEntity& entity, const world::CellSet& oldCells);
    void File(world::GameEntity& entity);
    void TakeOut(world::GameEntity& entity, const world::CellSet& cells);

    GroundRenderChunk& GetChunkFor(int x, int y); // Makes the chunk when there is none.
    void SetDirty(GroundRenderChunk& chunk);
    void SetDirty(const world::CellSet& cells);

    const GroundMaterialEntry& EnsureGroundMaterialEntry(const world::GameEntity& entity);
    void RequestTexture(const std::string& name);
    void OnTexture(const std::string& name);

    void RebuildGrounds();
    void RefreshMaterialIds(GroundRenderChunk& chunk);
    void RefreshTransitions(GroundRenderChunk& chunk) const;
    int CalcTransition(const GroundRenderChunk& chunk, int x, int y) const;
    void RefreshMeshes(const GroundRenderChunk& chunk) const;

    std::map<std::pair<int, int>, GroundRenderChunk> _chunks; // by their origins
    std::vector<std::pair<int, int>> _dirtyChunks; // their origins
    std::deque<GroundMaterialEntry> _materials;
    std::set<uint64_t> _shown; // the instance ids of all entities whose ground is drawn
    world::Entities _groundEntities; // those of them that are no tiles
    bool _suspended = true;
    bool _hasFailed = false; // The last attempt to rebuild has thrown.
    core::EnsuredService<resources::IResourceManager> _resourceManager;
    core::EnsuredService<resources::TextureRepository> _textureRepo;
    std::vector<engine::Subscription> _tokens;
};

}
