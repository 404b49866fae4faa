/*
 * Keeps the heading of a walker and moves him over flat ground, while his place stays in the
 * spatial module of his owner. That module's X and Y become x and z here, and the height is 0.
 * Steps and turns are independent: he can move without facing the way he goes, so a caller
 * combines the two.
 */
#include "park/walking/WalkerModule.h"

#include "world/GameEntity.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace park {
namespace {

constexpr float kWholeTurn = 2 * std::numbers::pi_v<float>;
constexpr float kTurnRate = 1.5f * kWholeTurn; // a second
constexpr float kSamePlace = 0.001f; // A point as near as this lies in no direction.

}

engine::Handle<NavRect> WalkerModule::Rect() const
{
    return _paths->GetNavRectContainingCell(Owner()->Spatial->Cell());
}

glm::vec3 WalkerModule::Position() const
{
    const world::ISpatialModule& place = *Owner()->Spatial;
    return {place.X(), 0, place.Y()};
}

float WalkerModule::DistanceTo(const glm::vec3& point) const
{
    return glm::distance(Position(), glm::vec3(point.x, 0, point.z));
}

void WalkerModule::StepTowards(const glm::vec3& point, float distance)
{
    const float left = DistanceTo(point);
    // With 4 units left, a step of 1 mixes by 1 / 4. The first case also keeps a distance of 0 out
    // of the division.
    const glm::vec3 next = left <= distance ? point : glm::mix(Position(), point, distance / left);
    Owner()->Spatial->MoveTo(next.x, next.z, 0);
}

glm::vec3 WalkerModule::Forward() const { return {std::sin(_heading), 0, std::cos(_heading)}; }

// Returns the shorter turn that makes him face the point.
float WalkerModule::AngleTo(const glm::vec3& point) const
{
    if (DistanceTo(point) < kSamePlace)
        return 0;
    const glm::vec3 way = point - Position();
    // The remainder lies within half a turn either way, so a difference of 270 degrees becomes
    // -90.
    return std::remainder(std::atan2(way.x, way.z) - _heading, kWholeTurn);
}

// This time allows for a whole turn, more than AngleTo can return, so he faces the point at once.
void WalkerModule::Face(const glm::vec3& point) { TurnTowards(point, kWholeTurn / kTurnRate); }

bool WalkerModule::TurnTowards(const glm::vec3& point, float seconds)
{
    const float angle = AngleTo(point), most = kTurnRate * seconds;
    _heading = std::remainder(_heading + std::clamp(angle, -most, most), kWholeTurn);
    return std::abs(angle) <= most;
}

void WalkerModule::Show(bool isShown)
{
    if (std::exchange(_isShown, isShown) != isShown)
        ShownChanged();
}

}
