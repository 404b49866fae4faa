// The box tree beside Box2D's and beside a plain scan, a grid's blend beside one written by hand, and a scope
// of the profiler that is switched off beside an empty loop.

#include "Allocations.h"
#include "FastestRun.h"
#include "core/measuring/Profiler.h"
#include "geometry/DynamicAABBTree.h"
#include "geometry/grids/ScalarGrid.h"

#include <benchmark/benchmark.h>
#include <box2d/b2_dynamic_tree.h>
#include <fmt/format.h>

#include <cmath>
#include <random>

namespace {

using benchmark::DoNotOptimize;
using geometry::Rectangle2D;
using Boxes = std::vector<Rectangle2D>;

// Each timed run makes this many queries, so the time of a run is divided by it before it is
// printed.
constexpr int kQueries = 1000;

// Returns boxes with sides from 1 to 2 on a square on which `crowd` of them cover a seventh.
Boxes Scattered(int count, int crowd, unsigned seed)
{
    // The square has the area 16 * crowd, and a box covers 1.5 * 1.5 = 2.25 on average, so 2.25 /
    // 16 is about a seventh. A crowd of 100 gives a square of 40 by 40. The fixed seed gives each
    // contestant the same boxes.
    std::mt19937 random(seed);
    std::uniform_real_distribution<float> place(0, 4 * std::sqrt(static_cast<float>(crowd))), side(1, 2);
    Boxes boxes;
    for (int i = 0; i < count; ++i)
        boxes.push_back({place(random), place(random), side(random), side(random)});
    return boxes;
}

// Each of the three contestants finds the same boxes, and counts them.
struct InTree {
    explicit InTree(const Boxes& boxes)
    {
        // Ids[i] belongs to box i, which is how Move finds its leaf. The stored value is not used,
        // so it is 0 for all.
        for (const Rectangle2D& box : boxes)
            Ids.push_back(Tree.Insert(0, box));
    }
    void Move(size_t index, const Rectangle2D& box) { Tree.Move(Ids[index], box); }
    long Query(const Rectangle2D& sought) const
    {
        // Counting walks through the whole range, so the search runs to its end.
        return std::ranges::distance(
            Tree.Query([&](const Rectangle2D& box) { return box.Overlaps(sought); }));
    }
    // The tree finds the pairs from its own leaves. The boxes are passed only because Measure
    // calls all contestants in the same way.
    long Pairs(const Boxes&) const { return std::ranges::distance(Tree.EnumerateOverlappingLeafs()); }

    geometry::DynamicAABBTree<int> Tree;
    std::vector<int> Ids;
};

// Box2D pads its boxes, so it gets them smaller by as much. Every move is a far one, which it cannot skip.
struct InBox2D {
    // Turns a corner and a size into two corners: a box at (2, 3) with sides of 1 becomes (2, 3)
    // to (3, 4).
    static b2AABB Of(const Rectangle2D& box) { return {{box.X, box.Y}, {box.Right(), box.Bottom()}}; }

    explicit InBox2D(const Boxes& boxes)
    {
        for (const Rectangle2D& box : boxes)
            Ids.push_back(Tree.CreateProxy(Of(box.Expanded(-b2_aabbExtension)), nullptr));
    }
    void Move(size_t index, const Rectangle2D& box)
    {
        // The displacement of zero keeps Box2D from stretching the box ahead of its motion, which
        // would make it find more than the others.
        Tree.MoveProxy(Ids[index], Of(box.Expanded(-b2_aabbExtension)), {0, 0});
    }
    long Query(const Rectangle2D& sought) const
    {
        struct {
            // Box2D goes on with the search as long as the callback returns true. The count is at
            // least 1 after the increment, so the search is not cut short.
            bool QueryCallback(int) { return ++Count; }
            long Count = 0;
        } counter;
        Tree.Query(&counter, Of(sought));
        return counter.Count;
    }
    long Pairs(const Boxes& boxes) const
    {
        // A query with a box of the tree also finds that box, hence the 1 taken off, and each pair
        // turns up from both sides, hence the half. Three boxes that all overlap give 2 + 2 + 2 =
        // 6 and so 3 pairs. The boxes passed in must be those the tree holds now.
        long others = 0;
        for (const Rectangle2D& box : boxes)
            others += Query(box) - 1;
        return others / 2;
    }

    b2DynamicTree Tree;
    std::vector<int> Ids;
};

struct InList {
    explicit InList(const Boxes& boxes)
        : List(boxes)
    {
    }
    void Move(size_t index, const Rectangle2D& box) { List[index] = box; }
    // Starts at an index so that Pairs can leave out the boxes it has already dealt with.
    long Query(const Rectangle2D& sought, size_t first = 0) const
    {
        return std::count_if(List.begin() + static_cast<ptrdiff_t>(first), List.end(),
            [&](const Rectangle2D& box) { return box.Overlaps(sought); });
    }
    long Pairs(const Boxes&) const
    {
        long pairs = 0;
        // Compares each box only with those after it, so a pair is counted once and no box meets
        // itself. For the last box the range is empty.
        for (size_t i = 0; i < List.size(); ++i)
            pairs += Query(List[i], i + 1);
        return pairs;
    }

    Boxes List;
};

// In microseconds for a whole run: Query holds the time of all the queries together and not of
// one.
struct Times {
    double Build = 0, Move = 0, Query = 0, Pairs = 0;
};

template <class Contestant>
Times Measure(const char* name, int count)
{
    // Two sets of places for the same number of boxes, between which Move switches. The sought
    // boxes are spread over a square of the same size, so the hits per query stay about the same
    // at each count.
    const Boxes places[] = {Scattered(count, count, 1), Scattered(count, count, 2)};
    const Boxes sought = Scattered(kQueries, count, 3);
    Contestant contestant(places[0]);
    Times times;
    // The contestant built here is also destroyed within the run, so that is part of the time.
    times.Build = FastestRun([&] {
        Contestant built(places[0]);
        DoNotOptimize(built);
    });

    const long allocationsBefore = allocations;
    size_t now = 0;
    times.Move = FastestRun([&] {
        // Changes sides before moving, so each run really moves the boxes. Afterwards the
        // contestant lies at places[now], which the search for pairs relies on. The lambda holds
        // `now` by reference, so the change is seen outside.
        now = 1 - now;
        for (size_t i = 0; i < places[now].size(); ++i)
            contestant.Move(i, places[now][i]);
    });
    volatile long found = 0, pairs = 0; // Every run must compute them.
    times.Query = FastestRun([&] {
        long sum = 0;
        for (const Rectangle2D& box : sought)
            sum += contestant.Query(box);
        found = sum;
    });
    // Taken before the pairs are sought, because the printed number is meant for moves and queries
    // alone.
    const long allocated = allocations - allocationsBefore;
    // Three runs are enough here, as the scan compares each box with all later ones: about 50
    // million comparisons for 10,000 boxes.
    times.Pairs = FastestRun([&] { pairs = contestant.Pairs(places[now]); }, 3);

    fmt::print(
        "  {:6} build {:8.1f} us, move all {:8.1f} us, a query {:6.3f} us, pairs {:8.1f} us; {} found, {} "
        "pairs, {} allocations in moves and queries\n",
        name, times.Build, times.Move, times.Query / kQueries, times.Pairs, long{found}, long{pairs},
        allocated);
    // Repeats the queries of the tree outside the timing, with a test that also counts its calls.
    // The comma yields the result of the overlap, so the search goes the same way as before. The
    // printed figure is the average per query, rounded down.
    if constexpr (std::same_as<Contestant, InTree>) {
        long tested = 0;
        for (const Rectangle2D& one : sought)
            DoNotOptimize(std::ranges::distance(
                contestant.Tree.Query([&](const Rectangle2D& box) { return ++tested, box.Overlaps(one); })));
        fmt::print("         a query tests {} boxes\n", tested / kQueries);
    }
    return times;
}

void CompareTrees(int count)
{
    fmt::print("{} boxes\n", count);
    const Times tree = Measure<InTree>("tree", count);
    const Times box2d = Measure<InBox2D>("Box2D", count);
    const Times scan = Measure<InList>("scan", count);
    // Below 1 the tree is the faster one: 50 us against 100 us gives 0.50.
    fmt::print("  tree / Box2D: build {:.2f}, move {:.2f}, query {:.2f}, pairs {:.2f}\n",
        tree.Build / box2d.Build, tree.Move / box2d.Move, tree.Query / box2d.Query, tree.Pairs / box2d.Pairs);
    fmt::print(
        "  tree / scan: query {:.3f}, pairs {:.3f}\n", tree.Query / scan.Query, tree.Pairs / scan.Pairs);
}

void CompareBlends()
{
    constexpr int kSide = 128;
    constexpr float kSpacing = 0.25f;
    geometry::ScalarGrid grid({0, 0, kSide * kSpacing, kSide * kSpacing}, kSpacing);
    // Steps of 37 within 101 give 0, 37, 74, 10, 47 and so on, so neighbouring cells differ and a
    // blend has something to do.
    grid.Clear([next = 0]() mutable { return static_cast<float>(next++ * 37 % 101); });
    const std::vector<float> values(grid.RawData().begin(), grid.RawData().end());
    // A crowd of 64 makes a square with a side of 4 * 8 = 32, just the 128 * 0.25 of the grid.
    // Only the corners of these boxes are used, as points.
    const Boxes places = Scattered(100'000, 64, 4);

    const auto byHand = [&](geometry::Vector2D point) {
        // Values sit in the middle of their cells, hence the half taken off: X = 1 gives 4 - 0.5 =
        // 3.5, halfway between cells 3 and 4. Clamping keeps points near the edge on the outermost
        // cells.
        const float x = std::clamp(point.X / kSpacing - 0.5f, 0.0f, kSide - 1.0f);
        const float y = std::clamp(point.Y / kSpacing - 0.5f, 0.0f, kSide - 1.0f);
        // In the last column or row the neighbour is the cell itself. Without this limit the
        // reading would go past the end of the row or of the values.
        const int left = static_cast<int>(x), right = std::min(left + 1, kSide - 1),
                  row = static_cast<int>(y);
        const float* const upper = values.data() + kSide * row;
        const float* const lower = values.data() + kSide * std::min(row + 1, kSide - 1);
        const float u = x - static_cast<float>(left), v = y - static_cast<float>(row);
        // Blends along x in the upper and the lower row, then between the two results along y.
        const float top = upper[left] + u * (upper[right] - upper[left]);
        const float bottom = lower[left] + u * (lower[right] - lower[left]);
        return top + v * (bottom - top);
    };
    const auto measure = [&](auto sample) {
        const auto sampleAll = [&] {
            for (const Rectangle2D& place : places)
                DoNotOptimize(sample(place.TopLeft()));
        };
        // A run takes 100,000 samples, so microseconds * 1000 / 100,000 gives nanoseconds for one:
        // 500 us make 5 ns.
        return FastestRun(sampleAll, 31) * 1000 / static_cast<double>(places.size());
    };
    const double own = measure([&](geometry::Vector2D point) { return grid.SampleLerp(point); });
    const double hand = measure(byHand);
    fmt::print("SampleLerp {:.2f} ns, by hand {:.2f} ns: {:.2f}\n", own, hand, own / hand);
}

void CompareScopes()
{
    const auto measure = [](auto body) {
        const auto aMillionTimes = [&] {
            for (int i = 0; i < 1'000'000; ++i)
                body();
        };
        // A million rounds in microseconds, divided by 1000, are nanoseconds per round.
        return FastestRun(aMillionTimes) / 1000;
    };
    // The barrier keeps the compiler from removing the empty loop. The other body has it too, so
    // the difference is the scope alone.
    const double empty = measure([] { benchmark::ClobberMemory(); });
    const double scoped = measure([] {
        // Made and destroyed in each round, so both ends of the scope are measured.
        const core::ProfilerScope measured("Bench");
        benchmark::ClobberMemory();
    });
    fmt::print("a scope that is switched off {:.2f} ns, an empty loop {:.2f} ns: {:.2f}\n", scoped, empty,
        scoped / empty);
}

}

int main()
{
    // Three sizes, each ten times the last, show how the costs grow as well as how they compare.
    for (const int count : {100, 1000, 10'000})
        CompareTrees(count);
    CompareBlends();
    CompareScopes();
}
