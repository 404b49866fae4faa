#pragma once

#include "world/EntityModules.h"
#include "world/TileChunk.h"

namespace world {

// How an object of the grounds is drawn.
NAMED_ENUM(MeshType, GroundTile, RenderBox)

// The materials of a ground tile.
class GroundModule final : public IGameEntityModule {
public:
    std::string MaterialName;
    std::string TransitionMaterialName; // drawn where another ground meets this one
};

// The border of an entity's cells, found again only after these have changed.
class BorderModule final : public IGameEntityModule {
public:
    TileChunk GetChunk() { return Validated().chunk.clone(); }
    const CellSet& RimCells() { return Validated().rimCells; }
    const CellSet& InnerCells() { return Validated().innerCells; }
    const CellSet& SpotCells() { return Validated().spotCells; }

private:
    struct Border {
        int spatialRevision = -1;
        TileChunk chunk{1};
        CellSet rimCells;
        CellSet innerCells;
        CellSet spotCells;
    };

    const Border& Validated();

    Border _border;
};

// Plain storage for the look of an entity.
class SpriteRenderModule final : public IRenderModule {
public:
    std::string State() const override { return _state; }
    void SetState(const std::string& state) override { _state = state; }
    bool HasState(const std::string&) const override
    {
        throw engine::Error("sprites have no list of states");
    }

private:
    std::string _state;
};

}
