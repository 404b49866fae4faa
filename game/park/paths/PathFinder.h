#pragma once

#include "park/paths/PathManager.h"

#include <cstdint>

namespace park {

// Searches the network of the rectangle at which it starts. Each finder has its own lists: its path stays as
// it is while others search, and once the lists have grown a search allocates nothing.
//
// A search from or to a rectangle that is not in the network, or with a negative range, finds nothing.
class PathFinder {
public:
    // Returns whether a way leads there. Costs and estimates are the squared distances between the origins
    // of the rectangles, so the search heads for its goal and the way is now and then not the shortest.
    bool FindPath(engine::Handle<NavRect> startNode, engine::Handle<NavRect> endNode);

    // Returns the way of the last search as a stack: the start is its last element and the goal its first.
    // It is empty when nothing was found.
    const NavRects& GetPath() const { return _path; }

    // These two count steps from rectangle to rectangle, and take spots of the class M or of a derived one
    // that are free for the entity. The first returns the nearest, and its path leads there.
    template <class M>
    engine::Handle<M> FindActionSpot(
        engine::Handle<NavRect> startNode, int maxDistance, const world::GameEntity& entity)
    {
        engine::Handle<M> found;
        SearchAround(startNode, maxDistance, [&](const NavRect& rect) {
            found = TryGetValidActionSpot<M>(rect, entity);
            return found ? Verdict::LastFind : Verdict::Nothing;
        });
        return found;
    }

    // Returns one spot of each rectangle that has any, the nearest first. The path leads to the last.
    template <class M>
    std::vector<engine::Handle<M>> FindAllActionSpots(
        engine::Handle<NavRect> startNode, int maxDistance, const world::GameEntity& entity)
    {
        std::vector<engine::Handle<M>> found;
        SearchAround(startNode, maxDistance, [&](const NavRect& rect) {
            const engine::Handle<M> spot = TryGetValidActionSpot<M>(rect, entity);
            if (spot)
                found.push_back(spot);
            return spot ? Verdict::Find : Verdict::Nothing;
        });
        return found;
    }

    // Chooses the spot as PathManager::GetNearestActionSpot does, whether it lies on a path or not. Returns
    // the point closest to it that can be reached in `range` steps, or 0 without a spot. It leaves no path.
    template <class M>
    glm::vec3 FindPositionInActionSpotRange(engine::Handle<NavRect> startNode, int range,
        const world::GameEntity& entity, engine::Handle<M>& spot)
    {
        spot = nullptr;
        if (startNode && startNode->IsInNetwork())
            spot = startNode->_pathManager->GetNearestActionSpot<M>(entity, CellOf(entity), range);
        _actionSpot = spot;
        return FindPositionAtActionSpot(startNode, range);
    }
    engine::Handle<IActionSpot> ActionSpot() const { return _actionSpot; } // the one that it chose last

private:
    enum class Verdict { Nothing, Find, LastFind };

    // What a search knows of one rectangle. The records lie in the order of the manager's list.
    struct PathData {
        uint64_t Search = 0; // A record that an earlier search has left counts as none.
        float G = 0; // The cost from the start.
        uint32_t Order = 0; // Records are numbered as they are made.
        size_t Predecessor = 0; // That of the start is the start.
        bool IsClosed = false;
    };

    // A rectangle that waits to be expanded. Of two with one estimate, the older record goes first.
    struct Waiting {
        float F;
        uint32_t Order;
        size_t Index;

        bool operator>(const Waiting& other) const
        {
            return F != other.F ? F > other.F : Order > other.Order;
        }
    };

    template <class M>
    static engine::Handle<M> TryGetValidActionSpot(const NavRect& rect, const world::GameEntity& entity)
    {
        return engine::HandleCast<M>(
            rect._pathManager->FindActionSpotIn(rect.Area(), [&](const IActionSpot& spot) {
                return dynamic_cast<const M*>(&spot) && spot.IsFreeFor(entity);
            }));
    }

    // The judge is called with each rectangle within so many steps, the nearest first.
    template <class Judge>
    void SearchAround(engine::Handle<NavRect> startNode, int maxDistance, Judge judge)
    {
        SearchBySteps(startNode, maxDistance, std::ref(judge)); // A function holds a reference in place.
    }

    static world::Cell CellOf(const world::GameEntity& entity);
    void SearchBySteps(engine::Handle<NavRect> startNode, int maxDistance,
        const std::function<Verdict(const NavRect&)>& judge);
    glm::vec3 FindPositionAtActionSpot(engine::Handle<NavRect> startNode, int range);

    bool Begin(engine::Handle<NavRect> startNode);
    void Reach(const NavRect& rect, const NavRect& from, float g, float h);
    const NavRect* CloseNext();
    void KeepPathTo(const NavRect& end);

    engine::Handle<PathManager> _network;
    std::vector<PathData> _data;
    std::vector<Waiting> _open; // A heap. A record whose cost has sunk stands in it more than once.
    uint64_t _search = 0;
    uint32_t _recordCount = 0;
    NavRects _path;
    engine::Handle<IActionSpot> _actionSpot;
};

}
