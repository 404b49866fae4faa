#include "world/TileChunk.h"

#include <algorithm>

namespace world {
namespace {

constexpr int kUsed = -1;

}

TileChunk TileChunk::buildFromSet(const CellSet& cells)
{
    const Array2D<int> reference = cells.ToArray(1);
    TileChunk chunk(1);
    for (const Cell cell : cells)
        chunk.tiles.push_back({cell.X(), cell.Y(), calcTransition(cell.X(), cell.Y(), reference, 0)});
    return chunk;
}

TileChunk TileChunk::clone() const
{
    TileChunk copy(terrainID);
    copy.tiles = tiles;
    return copy;
}

std::vector<TileChunk> TileChunk::extractChunksFromMap(const Array2D<int>& referenceMap,
    const Array2D<int>& transitionMap, int baseTerrainMapID, const std::optional<Rectangle2D>& clipRect)
{
    Array2D<int> remaining = clipRect
        ? referenceMap.clipped(clipRect->X, clipRect->Y, clipRect->Width, clipRect->Height)
        : referenceMap;
    std::vector<TileChunk> chunks;
    for (int y = remaining.top(); y <= remaining.bottom(); ++y) {
        for (int x = remaining.left(); x <= remaining.right(); ++x) {
            const int id = remaining.get(x, y, baseTerrainMapID);
            if (id >= 0 && id != baseTerrainMapID)
                chunks.emplace_back(id).extractChunk(x, y, remaining, transitionMap, id);
        }
    }
    return chunks;
}

void TileChunk::extractChunk(
    int x, int y, Array2D<int>& remainingCells, const Array2D<int>& transitionMap, int chunkMapId)
{
    extractThis(x, y, remainingCells, transitionMap);
    for (size_t i = 0; i < tiles.size(); ++i) {
        const Tile tile = tiles[i];
        const Tile neighbours[] = {
            {tile.x + 1, tile.y}, {tile.x, tile.y + 1}, {tile.x - 1, tile.y}, {tile.x, tile.y - 1}};
        for (const Tile& next : neighbours) {
            if (remainingCells.get(next.x, next.y, 0) == chunkMapId)
                extractThis(next.x, next.y, remainingCells, transitionMap);
        }
    }
}

void TileChunk::extractThis(int x, int y, Array2D<int>& remainingCells, const Array2D<int>& transitionMap)
{
    remainingCells.set(x, y, kUsed);
    tiles.push_back({x, y, transitionMap.get(x, y, 0)});
}

void TileChunk::flood(Array2D<int>& map, int x, int y, int id, std::vector<Cell>& result)
{
    std::vector<Cell> open{Cell::GetCell(x, y, 0)};
    while (!open.empty()) {
        const Cell cell = open.back();
        open.pop_back();
        const bool isInside = cell.X() >= map.left() && cell.X() <= map.right() && cell.Y() >= map.top()
            && cell.Y() <= map.bottom();
        if (!isInside || map.get(cell.X(), cell.Y(), 0) != id || id == kUsed)
            continue;
        result.push_back(cell);
        map.set(cell.X(), cell.Y(), kUsed);
        for (const auto& [dx, dy] : {std::pair(-1, 0), std::pair(0, -1), std::pair(0, 1), std::pair(1, 0)})
            open.push_back(cell.Translated(dx, dy, 0));
    }
}

int TileChunk::calcTransition(int x, int y, const Array2D<int>& reference, int baseMapId)
{
    const auto isBase = [&](int dx, int dy) { return reference.get(x + dx, y + dy, baseMapId) == baseMapId; };
    const int edges = (isBase(-1, 0) ? Tile::EDGE_NW : 0) | (isBase(0, 1) ? Tile::EDGE_NE : 0)
        | (isBase(1, 0) ? Tile::EDGE_SE : 0) | (isBase(0, -1) ? Tile::EDGE_SW : 0);
    if (edges != 0)
        return edges;
    return (isBase(-1, 1) ? Tile::TIP_N : 0) | (isBase(1, 1) ? Tile::TIP_E : 0)
        | (isBase(1, -1) ? Tile::TIP_S : 0) | (isBase(-1, -1) ? Tile::TIP_W : 0);
}

CellSet TileChunk::getRimCells() const
{
    CellSet rim;
    for (const Tile& tile : tiles) {
        if (tile.type != Tile::CENTRAL)
            rim.Add(Cell::GetCell(tile.x, tile.y, 0));
    }
    return rim;
}

CellSet TileChunk::getCellsByType(int tileType) const
{
    CellSet cells;
    for (const Tile& tile : tiles) {
        if (tile.type == tileType)
            cells.Add(Cell::GetCell(tile.x, tile.y, 0));
    }
    return cells;
}

// Along one axis the spots lie outside the chunk, along the other inside it.
CellSet TileChunk::getSpotCells(bool includeCorners) const
{
    constexpr Tile kSpots[] = {
        {-1, 0, Tile::EDGE_NW}, {1, 0, Tile::EDGE_SE}, {0, -1, Tile::EDGE_NE}, {0, 1, Tile::EDGE_SW}};
    CellSet spots;
    for (const Tile& tile : tiles) {
        for (const Tile& spot : kSpots) {
            if (includeCorners ? (tile.type & spot.type) != 0 : tile.type == spot.type)
                spots.Add(Cell::GetCell(tile.x + spot.x, tile.y + spot.y, 0));
        }
    }
    return spots;
}

const Tile* TileChunk::getTile(int cellX, int cellY) const
{
    const auto found =
        std::ranges::find_if(tiles, [&](const Tile& t) { return t.x == cellX && t.y == cellY; });
    return found == tiles.end() ? nullptr : &*found;
}

void TileChunk::translate(int x, int y)
{
    for (Tile& tile : tiles) {
        tile.x += x;
        tile.y += y;
    }
}

void TileChunk::removeAll(int type)
{
    std::erase_if(tiles, [&](const Tile& tile) { return tile.type == type; });
}

void TileChunk::removeTile(int cellX, int cellY)
{
    std::erase_if(tiles, [&](const Tile& tile) { return tile.x == cellX && tile.y == cellY; });
}

void TileChunk::updateBounds()
{
    Rectangle2D box{0xFFFFFF, 0xFFFFFF};
    int right = 0;
    int bottom = 0;
    for (const Tile& tile : tiles) {
        box.X = std::min(box.X, tile.x);
        box.Y = std::min(box.Y, tile.y);
        right = std::max(right, tile.x);
        bottom = std::max(bottom, tile.y);
    }
    box.Width = right - box.X;
    box.Height = bottom - box.Y;
    bounds = box;
}

}
