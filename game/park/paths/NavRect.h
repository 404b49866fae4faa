#pragma once

#include "engine/base/Enum.h"
#include "park/paths/IActionSpot.h"
#include "world/Rectangle2D.h"

namespace park {

class NavRect;
class PathManager;

using NavRects = std::vector<engine::Handle<NavRect>>;

NAMED_ENUM(NavDirection, Left, Right, Top, Bottom) // Top is the side of the lower rows.

// A rectangle of cells that agents can walk on. Its maker holds it by Ref and adds it to a PathManager, which
// can be done only once; all others know it by Handle.
class NavRect final : public engine::Living {
public:
    NavRect(int x, int y, int width, int height, bool strollingArea)
        : StrollingArea(strollingArea)
        , _area{x, y, width, height}
    {
    }

    bool StrollingArea; // Agents who only stroll may choose it.

    const world::Rectangle2D& Area() const { return _area; }
    glm::vec3 Position() const
    {
        return {_area.X, _area.Y, _area.Z};
    } // of its origin, along the axes of cells
    glm::vec3 Center() const; // in the world
    bool IsInNetwork() const { return static_cast<bool>(_pathManager); }

    void MoveTo(int posX, int posY); // The listeners of the network are told.

    // Returns the rectangles that share a stretch of edge with it, in the order of the manager's list. Their
    // origins must lie within 4 cells of its own, which holds for tiles and single cells. A rectangle outside
    // the network has none.
    const NavRects& GetNeighbours() const { return _neighbours; }
    bool HasNeighbour(NavDirection dir) const;
    ActionSpotList GetActionSpots() const; // column by column

    // Returns a point of the world just inside a neighbour, at a random place along the side that faces this.
    glm::vec3 GetMoveTargetForRect(const NavRect& rect) const;
    // These choose among the corners at which its cells begin.
    glm::vec3 GetClosestPointToPosition(const glm::vec3& point) const;
    world::Cell GetClosestCellToPosition(const glm::vec3& point) const;

private:
    friend class PathFinder;
    friend class PathManager;

    void SetManager(PathManager& manager);
    void Removed();
    void RefreshNeighbours();
    void ClearNeighbours();
    void RegisterNeighbour(NavRect& neighbour);
    void DeregisterNeighbour(NavRect& neighbour);

    world::Rectangle2D _area;
    NavRects _neighbours;
    size_t _index = 0; // Its place in the manager's list.
    engine::Handle<PathManager> _pathManager; // while it is in the network
    bool _hadManager = false;
};

}
