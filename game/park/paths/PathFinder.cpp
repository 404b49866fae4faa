/*
 * Finds ways and action spots by expanding rectangles from a heap, the smallest estimate first.
 * Begin opens the start, Reach records a cheaper way to a rectangle and queues it, CloseNext takes
 * the next one out, and KeepPathTo follows the predecessors back. FindPath adds an estimate of the
 * remaining way, while SearchBySteps uses none and so spreads evenly. Records are found by a
 * rectangle's index, so the network must not change during a search.
 */
#include "park/paths/PathFinder.h"

#include "core/measuring/Profiler.h"
#include "world/GameEntity.h"

#include <glm/geometric.hpp>

#include <algorithm>

namespace park {
namespace {

float SquaredDistance(const NavRect& a, const NavRect& b)
{
    const glm::vec3 way = a.Position() - b.Position();
    return glm::dot(way, way);
}

}

// Forgets the last search, and returns whether another can start there.
bool PathFinder::Begin(engine::Handle<NavRect> startNode)
{
    _path.clear();
    _open.clear();
    if (!startNode || !startNode->IsInNetwork())
        return false;
    _network = startNode->_pathManager;
    _data.resize(_network->GetNavRects().size());
    // The new number makes all old records stale at once, without clearing them. It is at least 1
    // here, so a record just made by resize, with 0, is stale too.
    ++_search;
    _recordCount = 0;
    Reach(*startNode, *startNode, 0, 0);
    return true;
}

// Notes a way to the rectangle, unless that is closed or a way is known that costs no more.
void PathFinder::Reach(const NavRect& rect, const NavRect& from, float g, float h)
{
    PathData& data = _data[rect._index];
    if (data.Search != _search)
        data = {.Search = _search, .Order = _recordCount++};
    else if (data.IsClosed || g >= data.G)
        return;
    data.G = g;
    data.Predecessor = from._index;
    // A cheaper way adds a second entry instead of changing the first. The older one has the
    // larger estimate, comes out later and is skipped by CloseNext as closed.
    _open.push_back({g + h, data.Order, rect._index});
    std::push_heap(_open.begin(), _open.end(), std::greater());
}

// Closes the open rectangle with the smallest estimate and returns it, or null when none is open.
const NavRect* PathFinder::CloseNext()
{
    while (!_open.empty()) {
        const size_t index = _open.front().Index;
        std::pop_heap(_open.begin(), _open.end(), std::greater());
        _open.pop_back();
        if (!std::exchange(_data[index].IsClosed, true))
            return _network->GetNavRects()[index].Get();
    }
    return nullptr;
}

void PathFinder::KeepPathTo(const NavRect& end)
{
    const auto& rects = _network->GetNavRects();
    // If 7 was reached from 5 and 5 from the start 2, this stores 7, 5, 2 and stops, because 2 is
    // its own predecessor.
    for (size_t index = end._index;; index = _data[index].Predecessor) {
        _path.push_back(rects[index].Get());
        if (_data[index].Predecessor == index)
            return;
    }
}

bool PathFinder::FindPath(engine::Handle<NavRect> startNode, engine::Handle<NavRect> endNode)
{
    const core::ProfilerScope measured("FindPath");
    // Begin stands first so that the old path is cleared even when the goal is refused. A start
    // that is also the goal gives a path of one rectangle.
    if (!Begin(startNode) || !endNode || !endNode->IsInNetwork())
        return false;
    const NavRect& end = *endNode;
    while (const NavRect* const current = CloseNext()) {
        if (current == &end) {
            KeepPathTo(end);
            return true;
        }
        const float g = _data[current->_index].G;
        for (const auto& neighbour : current->GetNeighbours()) {
            const NavRect& next = *neighbour;
            // One step between origins 4 cells apart costs 16, but two steps of 2 cost 4 + 4 = 8,
            // so small rectangles are favoured.
            Reach(next, *current, g + SquaredDistance(*current, next), SquaredDistance(next, end));
        }
    }
    return false;
}

void PathFinder::SearchBySteps(
    engine::Handle<NavRect> startNode, int maxDistance, const std::function<Verdict(const NavRect&)>& judge)
{
    const core::ProfilerScope measured("FindActionSpot");
    if (!Begin(startNode) || maxDistance < 0)
        return;
    const NavRect* pathEnd = nullptr;
    while (const NavRect* const current = CloseNext()) {
        const Verdict verdict = judge(*current);
        if (verdict != Verdict::Nothing)
            pathEnd = current;
        if (verdict == Verdict::LastFind)
            break;
        const float steps = _data[current->_index].G + 1;
        // A rectangle exactly maxDistance steps away has been judged but is not expanded. With 0,
        // only the start is judged.
        if (steps > static_cast<float>(maxDistance))
            continue;
        for (const auto& neighbour : current->GetNeighbours())
            Reach(*neighbour, *current, steps, 0);
    }
    if (pathEnd)
        KeepPathTo(*pathEnd);
}

glm::vec3 PathFinder::FindPositionAtActionSpot(engine::Handle<NavRect> startNode, int range)
{
    _path.clear();
    if (!_actionSpot)
        return glm::vec3(0);
    const glm::vec3 place = _actionSpot->WorldPos();
    // Not null here: the caller sets a spot only when the start is in the network. The strict
    // comparison below keeps the rectangle reached first when two are equally near.
    const NavRect* closest = startNode.Get();
    SearchAround(startNode, range, [&](const NavRect& rect) {
        if (glm::distance(rect.Center(), place) < glm::distance(closest->Center(), place))
            closest = &rect;
        // Finding nothing, as far as the search knows, is what leaves the path empty.
        return Verdict::Nothing;
    });
    return closest->GetClosestPointToPosition(place);
}

world::Cell PathFinder::CellOf(const world::GameEntity& entity) { return entity.Spatial->Cell(); }

}
