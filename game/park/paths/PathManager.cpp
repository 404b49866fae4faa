/*
 * Holds the list of rectangles and files action spots by column and row, for modules to change and
 * agents to query. Adding and removing rectangles keeps each index equal to its place in the list,
 * which path searches rely on, and then tells the listeners. They stay silent until the message
 * that the park is complete, which makes up for the changes before it with one call. Spots are
 * looked up by cell, apart from the rectangles, and meet them only when an area is searched.
 */
#include "park/paths/PathManager.h"

#include "core/Collections.h"
#include "park/ParkManager.h"
#include "world/CellExtensions.h"

#include <glm/geometric.hpp>

namespace park {
namespace {

// Returns the square ring around the middle that an offset lies on, and how far along it, clockwise from the
// ring's top left corner.
std::pair<int, int> PlaceOnRings(int dx, int dy)
{
    // On ring 1 the top left (-1, -1) gives 0, the top right (1, -1) 2 and the bottom right (1, 1)
    // 4. On the bottom and left sides the sum falls again, so it is taken from 8: (-1, 1) gives 8
    // - 2 = 6 and (-1, 0) gives 7.
    const int ring = std::max(std::abs(dx), std::abs(dy));
    const int fromCorner = 2 * ring + dx + dy;
    const bool isTopOrRight = dx >= dy;
    return {ring, isTopOrRight ? fromCorner : 8 * ring - fromCorner};
}

}

PathManager::PathManager(core::IMessageBus& bus)
    : _token(bus.Subscribe<CompleteParkHandledMessage>([this](auto&) { OnCompleteParkHandled(); }))
{
}

// A rectangle may live on in the hands of its maker.
PathManager::~PathManager()
{
    for (const auto& rect : _navRects)
        rect->Removed();
}

void PathManager::OnCompleteParkHandled()
{
    // The flag must be set first, or the call below would return without telling anyone.
    _parkInitialized = true;
    NotifyOfPathNetworkChange();
}

void PathManager::DeInitialize()
{
    // Unload alone leaves the subscription, so a later message could set the flag again; ending
    // the token rules that out.
    Unload();
    _token.End();
}

void PathManager::NotifyOfPathNetworkChange()
{
    if (_parkInitialized)
        _changed();
}

void PathManager::AddNavRects(const std::vector<engine::Ref<NavRect>>& rects)
{
    for (const auto& rect : rects) {
        // Linking comes before appending, so the index is the coming place in the list, and a
        // rectangle finds the earlier ones of its own batch as neighbours.
        rect->SetManager(*this);
        _navRects.push_back(rect);
    }
    NotifyOfPathNetworkChange();
}

void PathManager::RemoveNavRects(std::vector<engine::Ref<NavRect>> rects)
{
    for (const auto& rect : rects) {
        // A rectangle that is not in this list keeps its links and its manager.
        if (std::erase(_navRects, rect) > 0)
            rect->Removed();
        if (ParkEntrance.Get() == rect.Get())
            ParkEntrance = nullptr;
    }
    // Erasing keeps the relative order, so the sorted neighbour lists stay valid under the new
    // numbers. This must precede the notice, since a listener may search at once.
    for (size_t index = 0; index < _navRects.size(); ++index)
        _navRects[index]->_index = index;
    NotifyOfPathNetworkChange();
}

NavRects PathManager::GetNavRectsInPark(bool strollingAreasOnly) const
{
    NavRects found;
    for (const auto& rect : _navRects) {
        if (rect->Area().Y >= world::kParkBorderRow && (rect->StrollingArea || !strollingAreasOnly))
            found.push_back(rect.Get());
    }
    return found;
}

engine::Handle<NavRect> PathManager::GetNavRectContainingCell(world::Cell cell) const
{
    const auto found =
        std::ranges::find_if(_navRects, [&](const auto& rect) { return rect->Area().Contains(cell); });
    return found == _navRects.end() ? nullptr : found->Get();
}

engine::Handle<NavRect> PathManager::GetClosestNavRectToPosition(const glm::vec3& point) const
{
    if (_navRects.empty())
        return {};
    return core::Best(_navRects, [&](const auto& rect) {
        return glm::distance(rect->Center(), point);
    }).Get();
}

engine::Handle<NavRect> PathManager::GetClosestNavRectToPosition(world::Cell cell) const
{
    return GetClosestNavRectToPosition(glm::vec3(cell.X(), 0, cell.Y()));
}

void PathManager::RegisterActionSpot(engine::Handle<IActionSpot> spot)
{
    const world::Cell cell = spot->Cell();
    ActionSpotList& spots = _actionSpotsByXByY[cell.X()][cell.Y()];
    // A spot already filed at this cell keeps its place in the list, and with it its precedence.
    if (std::ranges::find(spots, spot) != spots.end())
        return;
    // The cell where it was filed before is not recorded, so all lists are searched. Only list
    // entries are erased, never a list, so the reference above stays good.
    UnRegisterActionSpot(spot);
    spots.push_back(spot);
}

void PathManager::UnRegisterActionSpot(engine::Handle<IActionSpot> spot)
{
    for (auto& [x, column] : _actionSpotsByXByY) {
        for (auto& [y, spots] : column)
            std::erase_if(spots, [&](const auto& filed) { return !filed || filed == spot; });
    }
}

ActionSpotList PathManager::GetActionSpots() const
{
    ActionSpotList found;
    for (const auto& [x, column] : _actionSpotsByXByY) {
        for (const auto& [y, spots] : column)
            std::ranges::copy_if(spots, std::back_inserter(found), &engine::HandleBase::IsAlive);
    }
    return found;
}

ActionSpotList PathManager::GetActionSpotsInNavRect(const NavRect& rect) const
{
    ActionSpotList found;
    FindActionSpotIn(rect.Area(), [&](IActionSpot& spot) {
        // The test answers false for each spot, so the search runs through the whole area instead
        // of stopping at the first.
        found.push_back(&spot);
        return false;
    });
    return found;
}

engine::Handle<IActionSpot> PathManager::GetActionSpot(
    const std::type_info& kind, const world::GameEntity& entity, int x, int y) const
{
    // Comparing typeid shuts out derived classes, unlike the dynamic_cast in PathFinder.
    return FindActionSpotIn({x, y, 1, 1},
        [&](const IActionSpot& spot) { return typeid(spot) == kind && spot.IsFreeFor(entity); });
}

// It looks at the cells that have spots instead of walking the rings, so a wide range costs nothing.
engine::Handle<IActionSpot> PathManager::GetNearestActionSpot(
    const std::type_info& kind, const world::GameEntity& entity, world::Cell cell, int range) const
{
    engine::Handle<IActionSpot> nearest;
    // Places compare by ring first, so this start value is the limit: with range 3, the last place
    // of ring 2, {2, 15}, is below {3, 0}, and nothing on ring 3 is. A range of 1 or less finds
    // nothing.
    std::pair<int, int> nearestPlace{range, 0};
    for (const auto& [x, column] : _actionSpotsByXByY) {
        for (const auto& [y, spots] : column) {
            const std::pair<int, int> place = PlaceOnRings(x - cell.X(), y - cell.Y());
            if (place.first == 0 || place >= nearestPlace)
                continue;
            // Only a cell that would beat the best so far is examined, so the result does not
            // depend on the order in which cells are visited.
            if (const auto spot = GetActionSpot(kind, entity, x, y)) {
                nearest = spot;
                nearestPlace = place;
            }
        }
    }
    return nearest;
}

}
