// The path finder beside Dijkstra's search with a binary heap, on square grounds that lack a quarter of their
// tiles. Both get the same pairs of tiles, also those between which there is no way.

#include "Allocations.h"
#include "FastestRun.h"
#include "park/paths/PathFinder.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <numeric>
#include <random>

namespace {

constexpr int kTile = 4; // cells
constexpr int kGrounds = 20;
constexpr int kSearches = 200; // on each of the grounds

// It keeps its lists from one search to the next, as the finder does.
class Dijkstra {
public:
    // The squares are numbered row by row, so `isTile` needs side * side entries.
    Dijkstra(int side, std::vector<char> isTile)
        : _side(side)
        , _isTile(std::move(isTile))
    {
    }

    // Returns the number of squares on a shortest way, or 0.
    size_t Search(int start, int end)
    {
        // INT32_MAX marks a square as not reached. `_before` may keep old values, because the way
        // back only passes squares that this search has reached and so written anew.
        _cost.assign(_isTile.size(), INT32_MAX);
        _before.resize(_isTile.size());
        _heap.clear();
        _path.clear();
        // The -1 ends the walk back from the goal. If start and end are the same, the way has one
        // square.
        Reach(start, -1, 0);
        while (!_heap.empty()) {
            // With std::greater the cheapest entry is on top, and pop_heap moves it to the back,
            // where it can be taken.
            std::pop_heap(_heap.begin(), _heap.end(), std::greater());
            const auto [cost, square] = _heap.back();
            _heap.pop_back();
            if (square == end) {
                // The way is gathered from the end to the start and counts both. If the heap runs
                // empty first, the path stays empty and the result is 0.
                for (int step = end; step >= 0; step = _before[step])
                    _path.push_back(step);
                break;
            }
            const int x = square % _side, y = square / _side;
            // The tests on x keep a step from wrapping into another row: with side 8, square 8
            // minus 1 would be 7, the far end of the row above. They are checked before `_isTile`
            // is read, which keeps the index in range.
            const std::pair<bool, int> ways[] = {
                {x > 0, -1}, {x + 1 < _side, 1}, {y > 0, -_side}, {y + 1 < _side, _side}};
            for (const auto& [isInside, step] : ways) {
                if (isInside && _isTile[square + step])
                    Reach(square + step, square, cost + 1);
            }
        }
        return _path.size();
    }

private:
    void Reach(int square, int from, int cost)
    {
        // As each step costs 1 and cheaper squares are taken first, the first visit is already the
        // shortest. Refusing equal costs puts each square on the heap at most once.
        if (cost >= _cost[square])
            return;
        _cost[square] = cost;
        _before[square] = from;
        _heap.emplace_back(cost, square);
        std::push_heap(_heap.begin(), _heap.end(), std::greater());
    }

    int _side;
    std::vector<char> _isTile;
    std::vector<int> _cost, _before, _path;
    std::vector<std::pair<int, int>> _heap;
};

void Compare(int side)
{
    // The fixed seed gives the same grounds and pairs in each run.
    std::mt19937 random(1);
    double finderTime = 0, plainTime = 0;
    size_t finderLength = 0, plainLength = 0;
    long allocated = 0;
    for (int grounds = 0; grounds < kGrounds; ++grounds) {
        std::vector<int> squares(side * side);
        std::iota(squares.begin(), squares.end(), 0);
        std::shuffle(squares.begin(), squares.end(), random);
        // Keeping the first part of the shuffled list leaves 48 of 64 squares with side 8, and 300
        // of 400 with side 20.
        squares.resize(squares.size() * 3 / 4);

        core::MessageBus bus;
        park::PathManager paths(bus);
        std::vector<char> isTile(side * side);
        for (const int square : squares) {
            // The rectangles are added in the order of `squares`, so one index means the same tile
            // in both lists. The two searches below depend on that.
            paths.AddNavRect(engine::MakeRef<park::NavRect>(
                square % side * kTile, square / side * kTile, kTile, kTile, true));
            isTile[square] = true;
        }
        std::vector<std::pair<size_t, size_t>> pairs;
        // These are indexes into `squares`, not squares, so they can only hit existing tiles. Both
        // may be the same.
        for (int i = 0; i < kSearches; ++i)
            pairs.push_back({random() % squares.size(), random() % squares.size()});

        park::PathFinder finder;
        Dijkstra plain(side, isTile);
        const auto byFinder = [&](size_t start, size_t end) {
            finder.FindPath(paths.GetNavRects()[start].Get(), paths.GetNavRects()[end].Get());
            return finder.GetPath().size();
        };
        const auto byPlain = [&](size_t start, size_t end) {
            return plain.Search(squares[start], squares[end]);
        };
        // This untimed pass adds up the lengths and also lets both searches grow their lists, so
        // that the count below shows what a used finder allocates.
        for (const auto& [start, end] : pairs) {
            finderLength += byFinder(start, end);
            plainLength += byPlain(start, end);
        }

        const auto measure = [&](auto search) {
            return FastestRun([&] {
                for (const auto& [start, end] : pairs)
                    benchmark::DoNotOptimize(search(start, end));
            });
        };
        // The count covers all repetitions that FastestRun makes, not just the fastest.
        const long allocationsBefore = allocations;
        finderTime += measure(byFinder);
        allocated += allocations - allocationsBefore;
        plainTime += measure(byPlain);
    }
    // Each ground adds its fastest time for 200 searches, so the sums are divided by 20 * 200 =
    // 4,000.
    fmt::print("{0} x {0} tiles: a search takes {1:.2f} us, Dijkstra's {2:.2f} us; time {3:.2f}, length "
               "{4:.3f}; {5} "
               "allocations of a finder that is used again\n",
        side, finderTime / (kGrounds * kSearches), plainTime / (kGrounds * kSearches), finderTime / plainTime,
        static_cast<double>(finderLength) / static_cast<double>(plainLength), allocated);
}

}

int main()
{
    Compare(8);
    Compare(20);
}
