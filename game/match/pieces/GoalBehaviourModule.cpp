#include "match/pieces/GoalBehaviourModule.h"

#include "match/Game.h"

#include <algorithm>

namespace match {
namespace {

using engine::Shape;

constexpr double kPostX = 3, kPostY = 2.58;
constexpr Fixed kClearOfPost = Fixed::Tenth * 8;

// The goal looks along y, towards the pitch.
engine::BodyDefinition Part(const char* tag, Shape outline, double x, double y)
{
    return {.Outline = outline, .Layer = "Goal", .Tag = tag, .Position = {Fixed(x), Fixed(y)}, .Mass = 0};
}

engine::BodyDefinition Area(const char* tag, double depth, double y)
{
    engine::BodyDefinition area = Part(tag, Shape::Box(Fixed(5.8), Fixed(depth)), 0, y);
    area.IsTrigger = true;
    return area;
}

}

std::vector<engine::BodyDefinition> GoalBehaviourModule::Shapes() const
{
    const Shape post = Shape::Circle(Fixed::Tenth);
    const Shape side = Shape::Box(Fixed(0.2), Fixed(2.4));
    return {
        Part("goal", {}, 0, 0),
        Area("groundArea", 1.8, 0.9),
        Area("goalArea", 1.2, 1.2),
        Part("post", post, -kPostX, kPostY),
        Part("post", post, kPostX, kPostY),
        Part("net", side, -3.1, 1.2),
        Part("net", side, 3.1, 1.2),
        Part("net", Shape::Box(Fixed(6.4), Fixed(0.6)), 0, 0.25),
    };
}

bool GoalBehaviourModule::ContainsPoint(FixedVector2 point) const
{
    return _game->Pitch().World.ContainsPoint(GroundArea(), point);
}

std::optional<FixedVector2> GoalBehaviourModule::Raycast(
    FixedVector2 start, FixedVector2 direction, Fixed length) const
{
    return _game->Pitch().HitOnPath(start, direction, length, GroundArea());
}

Fixed GoalBehaviourModule::GoalLine() const
{
    return Position().Y + (_team->IsHomeTeam ? Fixed(kPostY) : -Fixed(kPostY));
}

bool GoalBehaviourModule::IsEnteredBy(FixedVector2 start, FixedVector2 end) const
{
    const int inwards = _team->IsHomeTeam ? -1 : 1;
    const Fixed before = (GoalLine() - start.Y) * inwards, way = (end.Y - start.Y) * inwards;
    if (way <= 0 || way < before)
        return false;
    const Fixed crossing = start.X + (end.X - start.X) * (std::max(before, Fixed(0)) / way);
    return Abs(crossing - Position().X) < Fixed(kPostX);
}

FixedVector2 GoalBehaviourModule::NearestInMouth(FixedVector2 point) const
{
    const Fixed middle = Position().X, room = Fixed(kPostX) - kClearOfPost;
    return {std::clamp(point.X, middle - room, middle + room), GoalLine()};
}

std::optional<FixedVector2> GoalBehaviourModule::MeetSideNet(FixedVector2 start, FixedVector2 end) const
{
    if (start == end)
        return {};
    for (const auto& hit : _game->Pitch().World.RaycastAll(start, end - start, Distance(start, end))) {
        if (hit.Body == SideNet(0) || hit.Body == SideNet(1))
            return hit.Point;
    }
    return {};
}

void GoalBehaviourModule::OnTriggerEnter(const Collision& collision)
{
    if (collision.MyTag == "goalArea" && collision.OtherTag == "ball" && _game->HasFlag(TurnFlags::Executing))
        _game->GoalConceded(*_team);
}

}
