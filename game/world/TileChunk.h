#pragma once

#include "world/Array2D.h"
#include "world/CellSet.h"

#include <optional>
#include <vector>

namespace world {

// A ground cell and which of its neighbours belong to the base terrain around its own. On the grid north-west
// is the column before, north-east the row after, south-east the column after and south-west the row before.
struct Tile {
    enum Transition {
        CENTRAL = 0,
        EDGE_NW = 1,
        EDGE_NE = 2,
        CORNER_N = 3,
        EDGE_SE = 4,
        CORNER_E = 6,
        EDGE_SW = 8,
        CORNER_W = 9,
        CORNER_S = 12,
        // Only a diagonal neighbour is base; never together with an edge.
        TIP_N = 16,
        TIP_E = 32,
        TIP_S = 64,
        TIP_W = 128,
    };

    int x = 0;
    int y = 0;
    int type = CENTRAL; // edges or tips joined

    bool operator==(const Tile&) const = default;
    bool isEdge() const { return type == EDGE_NW || type == EDGE_NE || type == EDGE_SE || type == EDGE_SW; }
    bool isTip() const { return type != CENTRAL && type % 16 == 0; }
    bool isCorner() const { return type != CENTRAL && type % 3 == 0; }
};

// A connected region of one terrain.
class TileChunk {
public:
    explicit TileChunk(int terrainMapID)
        : terrainID(terrainMapID)
    {
    }

    int terrainID;
    std::vector<Tile> tiles; // in the order in which they were found
    std::optional<Rectangle2D> bounds = Rectangle2D();

    static TileChunk buildFromSet(const CellSet& cells);
    TileChunk clone() const; // It has the same tiles, and a box of its own that is all zero.

    // All regions of the map that are not base terrain, in the order of their first cells row by row.
    static std::vector<TileChunk> extractChunksFromMap(const Array2D<int>& referenceMap,
        const Array2D<int>& transitionMap, int baseTerrainMapID,
        const std::optional<Rectangle2D>& clipRect = {});
    // Grows over the connected cells of that terrain and marks them as used.
    void extractChunk(
        int x, int y, Array2D<int>& remainingCells, const Array2D<int>& transitionMap, int chunkMapId);
    static void flood(Array2D<int>& map, int x, int y, int id, std::vector<Cell>& result);

    // What lies outside the map counts as base terrain.
    static int calcTransition(int x, int y, const Array2D<int>& reference, int baseMapId);

    CellSet getRimCells() const;
    CellSet getInnerCells() const { return getCellsByType(Tile::CENTRAL); }
    CellSet getCellsByType(int tileType) const;
    CellSet getSpotCells(bool includeCorners) const;

    const Tile* getTile(int cellX, int cellY) const;
    void translate(int x, int y);
    void removeAll(int type);
    void removeTile(int cellX, int cellY);

    void clearBounds() { bounds.reset(); }
    void updateBounds(); // the extents reach from the first to the last tile: one less than their number

private:
    void extractThis(int x, int y, Array2D<int>& remainingCells, const Array2D<int>& transitionMap);
};

}
