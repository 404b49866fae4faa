/*
 * Pins down the grid types, from a single cell through boxes and sets of cells to arrays and
 * terrain chunks. Expected values are small enough to check by hand, and they fix behaviour at the
 * edges: null cells, numbers too large to store, truncated bytes and places outside an array.
 * Stored forms are compared exactly, so a change of format shows up here.
 */
#include "engine/base/Json.h"
#include "world/CellSet.h"
#include "world/TileChunk.h"

#include <gtest/gtest.h>

#include <cmath>

namespace world {
namespace {

// Adds the cells on level 0 in the order given, which matters to the cutting into boxes.
CellSet Cells(std::initializer_list<std::pair<int, int>> places)
{
    CellSet set;
    for (const auto& [x, y] : places)
        set.Add(Cell::GetCell(x, y, 0));
    return set;
}

}

TEST(Cell, EqualsItsCoordinatesOnly)
{
    const Cell cell = Cell::GetCell(2, 3, 0);
    EXPECT_EQ(cell, Cell::GetCell(2, 3, 0));
    // Empty is the real cell at the origin. A default Cell is null instead: it equals no cell with
    // coordinates, and reading one from it throws.
    EXPECT_EQ(Cell::GetCell(0, 0, 0), Cell::Empty);
    EXPECT_NE(cell, Cell::GetCell(2 + 2048, 3, 0));
    EXPECT_NE(cell, Cell());
    EXPECT_THROW(Cell().X(), engine::NullReference);
    EXPECT_EQ(Cell::GetCell(-4, 12, 0).ToString(), "[-4:12:0]");
    EXPECT_THROW(Cell::GetCell(0, 40000, 40000), engine::OutOfRange);
}

TEST(Cell, ComesBackFromStorageAsItself)
{
    const std::vector<Cell> cells{Cell::GetCell(-3, 7, 0), Cell()};
    const std::string json = engine::ToJson(cells);
    EXPECT_EQ(json, R"([{"x":-3,"y":7,"z":0},null])");
    EXPECT_EQ(engine::FromJson<std::vector<Cell>>(json), cells);
    // Both stored forms are refused: 40000 is beyond the range of a coordinate, and a number in
    // quotes is not converted.
    EXPECT_THROW(engine::FromJson<Cell>(R"({"x":40000,"y":0,"z":0})"), engine::JsonError);
    EXPECT_THROW(engine::FromJson<Cell>(R"({"x":"1","y":0,"z":0})"), engine::JsonError);
    const Rectangle2D box{1, 2, 3, 4, 5, 6};
    EXPECT_EQ(engine::FromJson<Rectangle2D>(engine::ToJson(box)), box);
}

TEST(Cell, TurnsByQuarters)
{
    // The offset (x, y) becomes (y, -x): (-0.5, -0.5) from the pivot turns into (-0.5, 0.5), which
    // is cell (1, 2).
    EXPECT_EQ(Cell::GetCell(1, 1, 0).RotatedAround(1.5f, 1.5f, M_PI / 2), Cell::GetCell(1, 2, 0));
    EXPECT_EQ(Cell::GetCell(2, 0, 0).RotatedAround(0, 0, M_PI), Cell::GetCell(-2, 0, 0));
    EXPECT_EQ(Cell::GetCell(1, 0, 0).RotatedAround(0.25f, 0, M_PI), Cell::GetCell(0, 0, 0)); // from -0.5
}

TEST(CellBox, KnowsItsNeighbours)
{
    // Touching at a corner is not contact by itself, but it does count for HasContactOrIntersects,
    // so the last answer is more than the other two joined. Overlapping boxes have no contact, and
    // a box on another level has neither.
    const Rectangle2D box{0, 0, 2, 2, 0, 1};
    const struct {
        const char* name;
        Rectangle2D other;
        bool intersects, contact, either;
    } cases[] = {
        {"beside", {2, 0, 2, 2, 0, 1}, false, true, true},
        {"at the corner", {2, 2, 2, 2, 0, 1}, false, false, true},
        {"over it", {1, 1, 2, 2, 0, 1}, true, false, true},
        {"one level up", {2, 0, 2, 2, 1, 1}, false, false, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(box.Intersects(c.other), c.intersects);
        EXPECT_EQ(box.HasContact(c.other), c.contact);
        EXPECT_EQ(box.HasContactOrIntersects(c.other), c.either);
    }
}

TEST(CellBox, TurnsByQuartersOnly)
{
    Rectangle2D box{0, 0, 3, 1, 0, 1};
    // Here 90 takes (x, y) to (-y, x), so the row of 3 cells becomes a column. Turning back and
    // then by 180 puts its cells at x 0, -1 and -2, hence the corner at -2.
    box.RotateAround90({0, 0}, 90);
    EXPECT_EQ(box, (Rectangle2D{0, 0, 1, 3, 0, 1}));
    box.RotateAround90({0, 0}, -90);
    box.RotateAround90({0, 0}, 180);
    EXPECT_EQ(box, (Rectangle2D{-2, 0, 3, 1, 0, 1}));
    EXPECT_THROW(box.RotateAround90({0, 0}, 45), engine::Error);
}

TEST(CellSet, AnswersForLargeSetsAsForSmallOnes)
{
    for (const int size : {3, 9}) {
        SCOPED_TRACE(size);
        CellSet set(0, 0, size, size, 0, 1);
        EXPECT_EQ(set.Bounds(), (Rectangle2D{0, 0, size, size, 0, 1}));
        // For size 3 there are 12 neighbours on the level, 12 + 18 = 30 with those above and
        // below, and 8 cells in the inner rim.
        EXPECT_EQ(set.GetBorderingCells(false).Count(), 4 * size);
        EXPECT_EQ(set.GetBorderingCells(true).Count(), 4 * size + 2 * size * size);
        EXPECT_EQ(set.GetInnerRimCells().Count(), 4 * size - 4);
        set.Add(0, 0, size, 1, 0, 1); // there already
        // The removed box reaches past the set, which is allowed. Row 0 and column 0 remain, 5
        // cells for size 3. Cell (1, 1) still touches them, but (2, 2) has lost its neighbours.
        set.Remove(1, 1, size, size, 0, 1);
        EXPECT_EQ(set.Count(), 2 * size - 1);
        EXPECT_FALSE(set.Contains(Cell::GetCell(1, 1, 0)));
        EXPECT_TRUE(set.Contains(Cell::GetCell(size - 1, 0, 0)));
        EXPECT_TRUE(set.HasContactOrContains(Cell::GetCell(1, 1, 0)));
        EXPECT_FALSE(set.HasContactOrContains(Cell::GetCell(2, 2, 0)));
        set.Translate(size, 0, 0);
        EXPECT_EQ(set.GetTopLeftCell(), Cell::GetCell(size, 0, 0));
    }
    // The lowest x wins, and y decides between equals.
    EXPECT_EQ(Cells({{3, 1}, {2, 5}, {2, 4}}).GetTopLeftCell(), Cell::GetCell(2, 4, 0));
    // The answer lies opposite the bordering cell: with the set at x -1, the step from 0 goes to
    // 1. Without a neighbour there is no direction, and the result is a null cell.
    EXPECT_EQ(Cells({{-1, 0}}).GetNextCellInBorderDirection(Cell::Empty), Cell::GetCell(1, 0, 0));
    EXPECT_FALSE(Cells({{5, 5}}).GetNextCellInBorderDirection(Cell::Empty));
}

TEST(CellSet, IsCutIntoBoxesFromTheEarliestCell)
{
    const std::vector<Rectangle2D> flat{{0, 0, 2, 1, 0, 1}, {0, 1, 1, 1, 0, 1}};
    const std::vector<Rectangle2D> upright{{0, 0, 1, 2, 0, 1}, {1, 0, 1, 1, 0, 1}};
    EXPECT_EQ(Cells({{0, 0}, {1, 0}, {0, 1}}).GetLargestRectangles(), flat);
    // The same three cells as before, but (0, 1) was added first, so its box is grown first and
    // takes the column.
    EXPECT_EQ(Cells({{0, 1}, {0, 0}, {1, 0}}).GetLargestRectangles(), upright);
}

TEST(CellSet, StoredFormsAreExactOrRefused)
{
    std::string bytes;
    Cells({{3, -2}}).Serialize(bytes);
    // Four bytes of count and two for each coordinate, low byte first, make 10 for one cell.
    EXPECT_EQ(bytes, std::string("\1\0\0\0\3\0\xFE\xFF\0\0", 10));

    std::string compact;
    CellSet(0, 0, 2, 2, 0, 1).SerializeCompact(compact);
    EXPECT_EQ(compact, std::string("\1\0\0\0\2\2\1", 7));
    // The compact form gives a position one signed byte, so 128 does not fit. The refusal comes
    // before anything is appended.
    EXPECT_THROW(CellSet(128, 0, 1, 1, 0, 1).SerializeCompact(compact), engine::OutOfRange);
    EXPECT_EQ(compact.size(), 7u);

    CellSet set(7, 7, 1, 1, 0, 1);
    // One cut lacks the last byte of the cell, the other is too short for the count. A failed read
    // must leave both the view and the set as they were.
    for (std::string_view cut :
        {std::string_view(bytes).substr(0, 9), std::string_view(bytes).substr(0, 3)}) {
        const size_t size = cut.size();
        EXPECT_THROW(set.Deserialize(cut), engine::OutOfRange);
        EXPECT_EQ(cut.size(), size);
    }
    EXPECT_TRUE(set.Contains(Cell::GetCell(7, 7, 0)));

    const std::string both = bytes + compact;
    // Each read moves the view past its own part, so the two forms can follow one another and
    // nothing is left over. The view needs the named string to stay alive.
    std::string_view rest = both;
    set.Deserialize(rest);
    EXPECT_EQ(set.Bounds(), (Rectangle2D{3, -2, 1, 1, 0, 1}));
    set.DeserializeCompact(rest);
    EXPECT_EQ(set.Bounds(), (Rectangle2D{0, 0, 2, 2, 0, 1}));
    EXPECT_TRUE(rest.empty());
}

TEST(Array2D, LiesAnywhereOnTheGrid)
{
    // Three wide and two high from (10, 20), so x 13 is the first column outside. Local
    // coordinates count from that corner: (12, 21) is (2, 1).
    Array2D<int> array(3, 2, 10, 20);
    array.set(12, 21, 5);
    EXPECT_EQ(array.get(12, 21, 7), 5);
    EXPECT_EQ(array.localGet(2, 1, 7), 5);
    EXPECT_EQ(array.get(10, 20, 7), 7); // empty
    EXPECT_EQ(array.get(9, 20, 7), 7); // outside
    // The cut reaches beyond the array and still keeps the grid's coordinates.
    EXPECT_EQ(array.clipped(11, 21, 3, 3).get(12, 21, 7), 5);
    EXPECT_THROW(array.set(13, 20, 1), engine::OutOfRange);
    EXPECT_THROW(array.directGet(0, 2), engine::OutOfRange);
}

TEST(TileChunk, FindsEveryRegionOnceWithItsRim)
{
    // Rows from the top; 1 is the base terrain.
    const std::vector<std::string> rows{"12211", "12211", "11112", "13311"};
    Array2D<int> map(5, 4, 100, 200);
    for (int y = 0; y < 4; ++y) {
        for (int x = 0; x < 5; ++x)
            map.set(100 + x, 200 + y, rows[y][x] - '0');
    }

    // Regions come in the order in which a scan by rows meets them: the block of four, the lone 2,
    // then the pair of 3s.
    const auto chunks = TileChunk::extractChunksFromMap(map, map, 1);

    ASSERT_EQ(chunks.size(), 3u);
    EXPECT_EQ(chunks[0].tiles.size(), 4u);
    EXPECT_EQ(chunks[1].tiles, (std::vector<Tile>{{104, 202, 2}}));
    EXPECT_EQ(chunks[2].terrainID, 3);
    // The left neighbour is base terrain and the one at y 199 is off the map, which counts as an
    // edge too.
    EXPECT_EQ(TileChunk::calcTransition(101, 200, map, 1), Tile::EDGE_NW | Tile::EDGE_SW);

    const TileChunk square = TileChunk::buildFromSet(CellSet(0, 0, 3, 3, 0, 1));
    EXPECT_EQ(square.getRimCells().Count(), 8);
    EXPECT_TRUE(square.getInnerCells().Contains(Cell::GetCell(1, 1, 0)));
    // This tile lacks neighbours at x - 1 and y + 1, and two open sides become a corner. The tile
    // at (0, 1) lacks just the first.
    EXPECT_EQ(square.getTile(0, 2)->type, Tile::CORNER_N);
    EXPECT_EQ(square.getTile(0, 1)->type, Tile::EDGE_NW);
}

TEST(TileChunk, FloodsATerrainWhoseNumberIsZero)
{
    Array2D<int> map(3, 2, 10, 20);
    map.set(11, 20, 1);
    map.set(11, 21, 1);
    std::vector<Cell> found;
    // Unset places read as terrain 0. The column of 1s keeps the flood from x 12, and it must also
    // stop at the border.
    TileChunk::flood(map, 10, 20, 0, found);
    EXPECT_EQ(found, (std::vector{Cell::GetCell(10, 20, 0), Cell::GetCell(10, 21, 0)}));
}

}
