#include "park/walking/PathJobs.h"

#include "geometry/CgMath.h"
#include "park/paths/PathFinder.h"
#include "world/CellExtensions.h"

#include <glm/common.hpp>

namespace park {
namespace {

constexpr float kFoundWaypointReach = 0.5f, kGivenWaypointReach = 0.6f;

bool IsInNetwork(const engine::Handle<NavRect>& rect) { return rect && rect->IsInNetwork(); }

// Returns the middle of the wide rectangle's cell that lies next to the narrow one.
glm::vec3 Doorstep(const NavRect& wide, const NavRect& narrow)
{
    const world::Rectangle2D& area = wide.Area();
    return glm::clamp(narrow.Center(), glm::vec3(area.X + 0.5, 0, area.Y + 0.5),
        glm::vec3(area.X2() - 0.5, 0, area.Y2() - 0.5));
}

}

std::vector<glm::vec3> WayInto(const NavRect& from, const NavRect& to)
{
    const glm::vec3 inside = from.GetMoveTargetForRect(to);
    if (from.Area().Width > to.Area().Width)
        return {Doorstep(from, to), inside};
    if (from.Area().Width < to.Area().Width)
        return {Doorstep(to, from), inside};
    return {inside};
}

PathJob::PathJob(const glm::vec3& finalGoal, MoveSpeed speed, std::function<void()> targetReachedCallback,
    const LookTarget& lookTarget, float waypointReach, float seekDistance)
    : MoveToJob(finalGoal, speed, std::move(targetReachedCallback), lookTarget)
    , _waypointReach(waypointReach)
    , _seekDistance(seekDistance)
{
}

std::vector<glm::vec3> PathJob::PointsAhead() const
{
    std::vector<glm::vec3> points;
    for (const Waypoint& waypoint : _waypoints)
        points.push_back(waypoint.Point);
    points.push_back(_finalGoal);
    return points;
}

PathJob::Waypoint PathJob::WaypointAt(const glm::vec3& point) const
{
    const auto rect =
        _walker->Paths().GetNavRectContainingCell(world::FromWorldToCell({point.x, 0, point.z}));
    return rect ? Waypoint{point, rect, rect->Area()} : Waypoint{point};
}

void PathJob::AddWaypoint(const glm::vec3& point) { _waypoints.push_back(WaypointAt(point)); }

void PathJob::Plan()
{
    const engine::Handle<NavRect> start = _walker->Rect(), goal = WaypointAt(_finalGoal).Rect;
    if (!start || !goal)
        DoneForced = true;
    PathFinder finder;
    finder.FindPath(start, goal);
    Follow(finder.GetPath());
    // From the last rectangle but one he heads straight for the goal.
    if (HasWaypoints())
        _waypoints.pop_back();
}

void PathJob::Follow(const NavRects& path)
{
    _waypoints.clear();
    _end = WaypointAt(_finalGoal);
    for (size_t next = path.size(); next > 1; --next) {
        for (const glm::vec3& point : WayInto(*path[next - 1], *path[next - 2]))
            AddWaypoint(point);
    }
}

std::optional<glm::vec3> PathJob::GetNextTargetPosition()
{
    if (_end.IsStale() || std::ranges::any_of(_waypoints, &Waypoint::IsStale))
        Plan();
    while (HasWaypoints() && _walker->DistanceTo(_waypoints.front().Point) <= _waypointReach)
        _waypoints.pop_front();
    return HasWaypoints() ? std::optional(_waypoints.front().Point) : std::nullopt;
}

float PathJob::ModifyMotion(float speed) const
{
    if (_seekDistance <= 0 || HasWaypoints())
        return speed;
    return speed * geometry::CgMath::Linstep(0, _seekDistance, _walker->DistanceTo(_finalGoal));
}

FindPathJob::FindPathJob(const glm::vec3& moveTarget, MoveSpeed speed,
    std::function<void()> targetReachedCallback, const LookTarget& lookTarget)
    : PathJob(moveTarget, speed, std::move(targetReachedCallback), lookTarget, kFoundWaypointReach, 0)
{
}

void FindPathJob::Start(world::GameEntity& entity, IAgentController& controller)
{
    PathJob::Start(entity, controller);
    Plan();
}

FollowPathJob::FollowPathJob(const glm::vec3& targetPosition, NavRects path,
    std::function<void()> targetReachedCallback, const LookTarget& lookTarget)
    : PathJob(
        targetPosition, MoveSpeed::Walk, std::move(targetReachedCallback), lookTarget, kGivenWaypointReach, 1)
    , _path(std::move(path))
{
}

void FollowPathJob::Start(world::GameEntity& entity, IAgentController& controller)
{
    PathJob::Start(entity, controller);
    const std::optional<NavRects> path = std::exchange(_path, std::nullopt);
    if (!path)
        return;
    if (path->empty())
        DoneForced = true;
    else if (std::ranges::all_of(*path, IsInNetwork))
        Follow(*path);
    else
        Plan();
}

FollowVectorPathJob::FollowVectorPathJob(
    std::vector<glm::vec3> path, std::function<void()> targetReachedCallback, const LookTarget& lookTarget)
    : PathJob(path.empty() ? glm::vec3(0) : path.front(), MoveSpeed::Walk, std::move(targetReachedCallback),
        lookTarget, kGivenWaypointReach, 1)
    , _path(std::move(path))
{
}

void FollowVectorPathJob::Start(world::GameEntity& entity, IAgentController& controller)
{
    PathJob::Start(entity, controller);
    const std::optional<std::vector<glm::vec3>> path = std::exchange(_path, std::nullopt);
    if (!path)
        return;
    if (path->empty())
        DoneForced = true;
    Follow({});
    for (size_t next = path->size(); next > 1; --next)
        AddWaypoint((*path)[next - 1]);
}

}
