#pragma once

#include "park/walking/MoveToJob.h"

namespace park {

// Returns the points that lead from one rectangle into a neighbour. Where one is narrower, as a cell of the
// gate is, they pass straight through its opening.
std::vector<glm::vec3> WayInto(const NavRect& from, const NavRect& to);

// Base of the moves that pass waypoints. Only the final goal ends one. When a rectangle that lies ahead is
// removed or moved, it finds a new way to the goal. It is cancelled when the agent or the goal is on no path
// then, and goes straight when no path connects the two.
class PathJob : public MoveToJob {
public:
    std::vector<glm::vec3> PointsAhead() const; // The final goal is the last.

protected:
    PathJob(const glm::vec3& finalGoal, MoveSpeed speed, std::function<void()> targetReachedCallback,
        const LookTarget& lookTarget, float waypointReach, float seekDistance);

    void Plan();
    void Follow(const NavRects& path); // The path is a stack, as the finder's is.
    void AddWaypoint(const glm::vec3& point); // It comes after all others.
    bool HasWaypoints() const { return !_waypoints.empty(); }

    float _waypointReach; // He goes on to the next waypoint when he is as near as this.

private:
    // A point, and the rectangle under it as that was when the way was planned.
    struct Waypoint {
        glm::vec3 Point{0};
        engine::Handle<NavRect> Rect{};
        std::optional<world::Rectangle2D> Area{}; // A point beside the paths has none.

        bool IsStale() const { return Area && !(Rect && Rect->IsInNetwork() && Rect->Area() == *Area); }
    };

    Waypoint WaypointAt(const glm::vec3& point) const;
    std::optional<glm::vec3> GetNextTargetPosition() override;
    float ModifyMotion(float speed) const override;

    float _seekDistance; // He slows down within so many cells of the goal, and not at all with 0.
    std::deque<Waypoint> _waypoints;
    Waypoint _end;
};

// Finds its way when it starts, and again when it is resumed.
class FindPathJob : public PathJob {
public:
    FindPathJob(const glm::vec3& moveTarget, MoveSpeed speed,
        std::function<void()> targetReachedCallback = nullptr, const LookTarget& lookTarget = {});

    void Start(world::GameEntity& entity, IAgentController& controller) override;
};

// Walks over rectangles that were found before. The path is a stack with the start last; an empty one cancels
// the job.
class FollowPathJob final : public PathJob {
public:
    FollowPathJob(const glm::vec3& targetPosition, NavRects path,
        std::function<void()> targetReachedCallback = nullptr, const LookTarget& lookTarget = {});

    void Start(world::GameEntity& entity, IAgentController& controller) override;

private:
    std::optional<NavRects> _path; // until the first start
};

// The same with points. The first element, which is the bottom of the stack, is the final goal.
class FollowVectorPathJob final : public PathJob {
public:
    explicit FollowVectorPathJob(std::vector<glm::vec3> path,
        std::function<void()> targetReachedCallback = nullptr, const LookTarget& lookTarget = {});

    void Start(world::GameEntity& entity, IAgentController& controller) override;

private:
    std::optional<std::vector<glm::vec3>> _path; // until the first start
};

}
