/*
 * Checks the path finder against simpler ways to the same answer and against small networks worked
 * out by hand. Random grounds are changed step by step; after each step a flood fill tells what
 * can be reached, a plain search tells the exact path, and a network built anew tells which
 * neighbours each rectangle should have. The other tests cover equal ways, hopeless searches, and
 * action spots found by steps or by range. Paths run from the end back to the start throughout.
 */
#include "geometry/RandomGenerator.h"
#include "support/PathNetwork.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

namespace park {
namespace {

using engine::Handle;
using engine::Ref;
using test::PathNetwork;
using test::PlainSpot;
using Place = std::pair<int, int>;

// Adds nothing but a type of its own, so a search can ask for it and pass over plain spots.
struct DerivedSpot : PlainSpot {
    using PlainSpot::PlainSpot;
};

// Returns the origins of the rectangles.
std::vector<Place> Places(const NavRects& rects)
{
    std::vector<Place> places;
    for (const auto& rect : rects)
        places.emplace_back(rect->Area().X, rect->Area().Y);
    return places;
}

// Grounds of 7 x 7 squares of 4 x 4 cells. Each square is lawn, a tile, or lawn with single cells on it.
class RandomGrounds : public PathNetwork {
public:
    // The 55 large tiles come first, because single cells scattered before them would leave few
    // free squares. A try that hits an occupied place lays nothing, so fewer than 170 rectangles
    // result.
    explicit RandomGrounds(int seed)
        : Random(seed)
    {
        for (int i = 0; i < 170; ++i)
            Lay(i < 55 ? 4 : 1);
    }

    // Of the five kinds, 0 removes, 1 moves, 2 lays a tile, and 3 and 4 lay a single cell. A move
    // or a laying does nothing if the drawn place is taken. The grounds must not be empty, since a
    // rectangle is drawn for every kind.
    void Change()
    {
        const int kind = Random.Next(5);
        const Ref<NavRect> rect = Any();
        if (kind == 0) {
            Paths.RemoveNavRect(rect);
        } else if (kind > 1) {
            Lay(kind == 2 ? 4 : 1);
        } else if (const auto place = FreePlace(rect->Area().Width)) {
            rect->MoveTo(place->first, place->second);
        }
    }

    Ref<NavRect> Any() { return Random.PickOne(Paths.GetNavRects()); }

    // Returns the cells that a walker reaches from a cell, by steps to the four sides.
    std::set<Place> Flood(Place start) const
    {
        std::set<Place> dry = Cells(), wet{start};
        for (std::vector<Place> front{start}; !front.empty();) {
            const auto [x, y] = front.back();
            front.pop_back();
            for (const Place& next : {Place{x - 1, y}, Place{x + 1, y}, Place{x, y - 1}, Place{x, y + 1}}) {
                // The start is still among the dry cells. When a neighbour leads back to it, the
                // failed insert keeps it from being visited twice.
                if (dry.erase(next) > 0 && wet.insert(next).second)
                    front.push_back(next);
            }
        }
        return wet;
    }

    geometry::RandomGenerator Random;

private:
    std::set<Place> Cells() const
    {
        std::set<Place> cells;
        for (const auto& rect : Paths.GetNavRects()) {
            const world::Rectangle2D& area = rect->Area();
            // Counts through the area row by row: with a width of 4, i = 5 gives the cell one to
            // the right and one down from the origin.
            for (int i = 0; i < area.Width * area.Height; ++i)
                cells.emplace(area.X + i % area.Width, area.Y + i / area.Width);
        }
        return cells;
    }

    std::optional<Place> FreePlace(int size)
    {
        // Draws a multiple of the size between -8 and 19, so tiles keep to a grid of 4 and
        // negative cells occur too. A rectangle that is to be moved also blocks its own present
        // place.
        const int x = Random.Next(28 / size) * size - 8;
        const int y = Random.Next(28 / size) * size - 8;
        const auto isInTheWay = [&](const auto& rect) { return rect->Area().Intersects({x, y, size, size}); };
        return std::ranges::any_of(Paths.GetNavRects(), isInTheWay) ? std::nullopt
                                                                    : std::optional(Place{x, y});
    }

    void Lay(int size)
    {
        if (const auto place = FreePlace(size))
            Add(place->first, place->second, size);
    }
};

// Returns whether a cell of the one lies beside a cell of the other.
bool Touch(const world::Rectangle2D& a, const world::Rectangle2D& b)
{
    // A positive number is an overlap, zero a shared border, a negative one a gap. Tiles at 0, 0
    // and 4, 0 give 0 columns and 4 rows and touch; tiles at 0, 0 and 4, 4 give 0 and 0 and meet
    // only at a corner.
    const int columns = std::min(a.X2(), b.X2()) - std::max(a.X, b.X);
    const int rows = std::min(a.Y2(), b.Y2()) - std::max(a.Y, b.Y);
    return std::min(columns, rows) == 0 && std::max(columns, rows) > 0;
}

// The finder's rule in its plainest form: one list, of which the earliest with the smallest estimate is next.
NavRects PathByPlainList(NavRect* start, NavRect* end)
{
    // Squared distances do not add up like lengths: 8 cells in one go cost 64, in two steps of 4
    // only 32. The estimate can therefore be too high and the path found need not be the cheapest,
    // which is why the test compares whole paths and not costs.
    const auto cost = [](NavRect* a, NavRect* b) {
        const int dx = a->Area().X - b->Area().X, dy = a->Area().Y - b->Area().Y;
        return dx * dx + dy * dy;
    };
    std::map<NavRect*, int> g{{start, 0}};
    std::map<NavRect*, NavRect*> before{{start, nullptr}};
    for (std::vector<NavRect*> open{start}; !open.empty();) {
        // Of equal estimates, ranges::min returns the first, so the order in the list decides
        // ties.
        NavRect* const current =
            std::ranges::min(open, {}, [&](NavRect* rect) { return g[rect] + cost(rect, end); });
        std::erase(open, current);
        if (current == end) {
            NavRects path;
            for (NavRect* rect = end; rect; rect = before[rect])
                path.push_back(rect);
            return path;
        }
        for (const auto& neighbour : current->GetNeighbours()) {
            NavRect* const next = neighbour.Get();
            // A new rectangle goes to the back of the list. One that is still open and now cheaper
            // is updated and keeps its place, while one already taken from the list is never
            // opened again.
            const int sum = g[current] + cost(current, next);
            if (!g.contains(next))
                open.push_back(next);
            else if (std::ranges::count(open, next) == 0 || sum >= g[next])
                continue;
            g[next] = sum;
            before[next] = current;
        }
    }
    return {};
}

}

TEST(PathFinder, AgreesWithAFloodFillWhileTheGroundsChange)
{
    // One finder serves all the grounds, so anything left over from an earlier search would spoil
    // a later one.
    PathFinder finder;
    int found = 0, searched = 0;
    for (int seed = 1; seed <= 6; ++seed) {
        RandomGrounds grounds(seed);
        for (int round = 0; round < 60; ++round) {
            SCOPED_TRACE(testing::Message() << "seed " << seed << ", round " << round);
            grounds.Change();
            const Ref<NavRect> start = grounds.Any();
            const std::set<Place> reached = grounds.Flood({start->Area().X, start->Area().Y});
            for (int search = 0; search < 5; ++search, ++searched) {
                const Ref<NavRect> end = grounds.Any();
                const bool isFound = finder.FindPath(start.Get(), end.Get());
                // The origin is enough to test, because the cells of a rectangle are all joined to
                // each other.
                ASSERT_EQ(isFound, reached.contains({end->Area().X, end->Area().Y}));
                const NavRects& path = finder.GetPath();
                // Also holds when nothing is found: both paths have to be empty.
                ASSERT_EQ(Places(path), Places(PathByPlainList(start.Get(), end.Get())));
                if (!isFound)
                    continue;
                ++found;
                ASSERT_EQ(path.back().Get(), start.Get());
                ASSERT_EQ(path.front().Get(), end.Get());
                for (size_t i = 1; i < path.size(); ++i)
                    ASSERT_TRUE(Touch(path[i - 1]->Area(), path[i]->Area()));
            }

            // Lays the same rectangles in the same order. Neighbours are compared with their
            // order, since that order decides between equal ways.
            PathNetwork anew;
            const auto& rects = grounds.Paths.GetNavRects();
            for (const auto& rect : rects)
                anew.Add(rect->Area().X, rect->Area().Y, rect->Area().Width);
            for (size_t i = 0; i < rects.size(); ++i)
                ASSERT_EQ(
                    Places(rects[i]->GetNeighbours()), Places(anew.Paths.GetNavRects()[i]->GetNeighbours()));
        }
    }
    // Of 1,800 searches, more than 360 and fewer than 1,440 must succeed. Otherwise the grounds
    // would be too sparse or too dense to test both outcomes.
    EXPECT_GT(found, searched / 5);
    EXPECT_LT(found, searched * 4 / 5);
}

TEST(PathFinder, TakesTheEarlierOfEqualWaysAndKeepsItWhileOthersSearch)
{
    PathNetwork net;
    // The four tiles form a square. By way of either middle tile the estimate is 16 + 16 = 32, and
    // the one below was added first.
    const auto start = net.Add(0, 0), below = net.Add(0, 4), right = net.Add(4, 0), end = net.Add(4, 4);
    PathFinder finder, other;
    ASSERT_TRUE(finder.FindPath(start.Get(), end.Get()));
    ASSERT_TRUE(other.FindPath(right.Get(), right.Get()));
    EXPECT_EQ(Places(finder.GetPath()), (std::vector<Place>{{4, 4}, {0, 4}, {0, 0}}));
    EXPECT_EQ(Places(other.GetPath()), (std::vector<Place>{{4, 0}}));

    // The way by the right tile remains, so start and end are still joined. The removed tile lives
    // on through its reference, but no search may start or end there, not even one from the tile
    // to itself.
    net.Paths.RemoveNavRect(below);
    const std::pair<Handle<NavRect>, Handle<NavRect>> hopeless[] = {{nullptr, end.Get()},
        {start.Get(), nullptr}, {nullptr, nullptr}, {below.Get(), end.Get()}, {start.Get(), below.Get()},
        {below.Get(), below.Get()}};
    for (const auto& [from, to] : hopeless) {
        // Fills the path first, so the empty one afterwards shows that a failed search clears it.
        ASSERT_TRUE(finder.FindPath(start.Get(), end.Get()));
        EXPECT_FALSE(finder.FindPath(from, to));
        EXPECT_TRUE(finder.GetPath().empty());
    }
}

TEST(PathFinder, FindsFreeSpotsByTheNumberOfSteps)
{
    PathNetwork net;
    for (int x = 0; x < 20; x += 4)
        net.Add(x, 0);
    const auto start = net.RectAt(0, 0);
    const auto visitor = net.MakeEntity(1, 1);
    // The first two tiles hold just an occupied spot and one that refuses, so neither may be
    // returned.
    net.AddSpot(0, 0)->Occupy();
    net.AddSpot(5, 0)->Refuses = true;
    net.AddSpot(10, 0);
    // Shares the third tile with the spot at 10, 0, which was added earlier and yet is not the one
    // expected below.
    const auto derived = net.AddSpot<DerivedSpot>(9, 3);
    const auto far = net.AddSpot(17, 1);
    net.AddSpot(1, 5); // It lies on the lawn.

    PathFinder finder;
    EXPECT_EQ(finder.FindActionSpot<PlainSpot>(start, 2, *visitor), derived);
    EXPECT_EQ(Places(finder.GetPath()), (std::vector<Place>{{8, 0}, {4, 0}, {0, 0}}));
    EXPECT_FALSE(finder.FindActionSpot<PlainSpot>(start, 1, *visitor));
    EXPECT_TRUE(finder.GetPath().empty());
    // Zero steps still search the tile of the start itself; a negative number searches nothing.
    EXPECT_EQ(finder.FindActionSpot<PlainSpot>(net.RectAt(16, 0), 0, *visitor), far);
    EXPECT_FALSE(finder.FindActionSpot<PlainSpot>(net.RectAt(16, 0), -1, *visitor));
    EXPECT_EQ(finder.FindActionSpot<DerivedSpot>(net.RectAt(16, 0), 9, *visitor), derived);
    EXPECT_FALSE(finder.FindActionSpot<PlainSpot>(nullptr, 9, *visitor));

    // The third tile has two free spots but gives one to the list. The path leads on to the last
    // tile, hence 5 rectangles.
    EXPECT_EQ(finder.FindAllActionSpots<PlainSpot>(start, 9, *visitor),
        (std::vector<Handle<PlainSpot>>{derived, far}));
    EXPECT_EQ(finder.GetPath().size(), 5u);
    // Three steps end on the fourth tile, so the spot on the fifth is left out.
    EXPECT_EQ(finder.FindAllActionSpots<PlainSpot>(start, 3, *visitor).size(), 1u);
}

TEST(PathFinder, ComesAsCloseToASpotAsThePathsAllow)
{
    PathNetwork net;
    net.Add(0, 0), net.Add(4, 0);
    net.Add(8, 4); // It is closer to the spot, but no path leads there.
    const auto visitor = net.MakeEntity(1, 1);
    const auto onLawn = net.AddSpot(7, 6);

    PathFinder finder;
    Handle<PlainSpot> spot;
    // The second tile covers x 4 to 7 and y 0 to 3, so its nearest cell to 7, 6 is 7, 3. The
    // cell's y becomes z in the result. A range of 7 is just enough, as the 6 below fails.
    EXPECT_EQ(finder.FindPositionInActionSpotRange(net.RectAt(0, 0), 7, *visitor, spot), glm::vec3(7, 0, 3));
    EXPECT_EQ(spot, onLawn);
    EXPECT_EQ(finder.ActionSpot(), onLawn);

    // The first round begins with the spot still set from the success above, so it shows that a
    // failure clears both the argument and the finder's own spot.
    for (const auto& [start, range] :
        {std::pair(net.RectAt(0, 0), 6), {net.RectAt(0, 0), -1}, {nullptr, 7}}) {
        // Zero would also be the position of cell 0, 0, so a caller has to look at the spot to
        // tell a failure.
        EXPECT_EQ(finder.FindPositionInActionSpotRange(start, range, *visitor, spot), glm::vec3(0));
        EXPECT_FALSE(spot || finder.ActionSpot());
    }
}

}
