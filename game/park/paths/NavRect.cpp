/*
 * Links a rectangle of walkable cells with those it touches, and picks points and cells inside it
 * or a neighbour for agents to walk to. Joining a manager gives it an index and its first links; a
 * move within the network rebuilds the links, and leaving drops them. Links are mutual: both ends
 * are entered and erased together, so a search can cross them either way.
 */
#include "park/paths/NavRect.h"

#include "core/Collections.h"
#include "geometry/CgMath.h"
#include "park/paths/PathManager.h"
#include "world/CellExtensions.h"

#include <glm/geometric.hpp>

namespace park {
namespace {

constexpr int kFarthestNeighbour = 4; // Cells between two origins, along either axis.

}

glm::vec3 NavRect::Center() const { return {_area.X + _area.Width * 0.5, 0, _area.Y + _area.Height * 0.5}; }

void NavRect::SetManager(PathManager& manager)
{
    // The flag outlasts Removed, so a rectangle that has left the network cannot be added again;
    // its maker must make a new one.
    if (std::exchange(_hadManager, true))
        throw engine::Error("pathManager alreadey set");
    _pathManager = &manager;
    // This holds because AddNavRects appends the rectangle only after this call: with 5 in the
    // list, it gets index 5.
    _index = manager.GetNavRects().size();
    RefreshNeighbours();
}

void NavRect::Removed()
{
    ClearNeighbours();
    _pathManager = nullptr;
}

void NavRect::MoveTo(int posX, int posY)
{
    _area.X = posX;
    _area.Y = posY;
    // Outside the network only the area changes, as there is no list to search and no listener to
    // tell.
    if (!IsInNetwork())
        return;
    RefreshNeighbours();
    _pathManager->NotifyOfPathNetworkChange();
}

void NavRect::RefreshNeighbours()
{
    ClearNeighbours();
    for (const engine::Ref<NavRect>& other : _pathManager->GetNavRects()) {
        const world::Rectangle2D& area = other->_area;
        const bool isNear = std::abs(area.X - _area.X) <= kFarthestNeighbour
            && std::abs(area.Y - _area.Y) <= kFarthestNeighbour;
        if (other.Get() != this && isNear && _area.HasContact(area)) {
            RegisterNeighbour(*other);
            other->RegisterNeighbour(*this);
        }
    }
}

void NavRect::ClearNeighbours()
{
    // Each neighbour erases this one from its own list, so the list walked here does not change
    // under the loop.
    for (const auto& neighbour : _neighbours)
        neighbour->DeregisterNeighbour(*this);
    _neighbours.clear();
}

void NavRect::RegisterNeighbour(NavRect& neighbour)
{
    // The list stays sorted by index in whatever order links are made: 6 goes between 4 and 9.
    const auto later = std::ranges::find_if(
        _neighbours, [&](const auto& other) { return other->_index > neighbour._index; });
    _neighbours.insert(later, &neighbour);
}

void NavRect::DeregisterNeighbour(NavRect& neighbour) { std::erase(_neighbours, engine::Handle(&neighbour)); }

bool NavRect::HasNeighbour(NavDirection dir) const
{
    return std::ranges::any_of(_neighbours, [&](const auto& neighbour) {
        const world::Rectangle2D& area = neighbour->_area;
        switch (dir) {
        case NavDirection::Left:
            return area.X2() == _area.X;
        case NavDirection::Right:
            return area.X == _area.X2();
        case NavDirection::Top:
            return area.Y2() == _area.Y;
        case NavDirection::Bottom:
            return area.Y == _area.Y2();
        }
        return false;
    });
}

ActionSpotList NavRect::GetActionSpots() const
{
    return IsInNetwork() ? _pathManager->GetActionSpotsInNavRect(*this) : ActionSpotList();
}

glm::vec3 NavRect::GetMoveTargetForRect(const NavRect& rect) const
{
    const world::Rectangle2D& to = rect._area;
    // A width of 1 gives an inset of 0.5 and so the middle; a width of 4 gives an inset of 1 and
    // an offset from 1 to 3. If this begins at X 4 and that neighbour at X 0, the point has x = 4
    // - 1 = 3.
    const double inset = std::max(to.Width * 0.25, 0.5);
    const double share = std::uniform_real_distribution<double>()(core::CosmeticRandom());
    const double offset = geometry::CgMath::Lerp(inset, to.Width - inset, share);
    if (_area.X == to.X2())
        return {to.X2() - inset, 0, to.Y + offset};
    if (_area.X2() == to.X)
        return {to.X + inset, 0, to.Y + offset};
    return {to.X + offset, 0, _area.Y == to.Y2() ? to.Y2() - inset : to.Y + inset};
}

glm::vec3 NavRect::GetClosestPointToPosition(const glm::vec3& point) const
{
    // Counts down one column after another: with a height of 3, i = 4 is column 1, row 1. An area
    // without cells has no corners, and its origin is returned.
    const auto corners = std::views::iota(0, _area.Width * _area.Height) | std::views::transform([&](int i) {
        return glm::vec3(_area.X + i / _area.Height, 0, _area.Y + i % _area.Height);
    });
    return core::BestOrDefault(
        corners, [&](const glm::vec3& corner) { return glm::distance(corner, point); },
        glm::vec3(_area.X, 0, _area.Y));
}

world::Cell NavRect::GetClosestCellToPosition(const glm::vec3& point) const
{
    return world::FromWorldToCell(GetClosestPointToPosition(point));
}

}
