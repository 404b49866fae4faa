/*
 * Computes the four corners of an aiming cone on the ground, with a colour that tells how far the
 * kick goes for its greatest distance. It keeps no state, so the same message gives the same
 * outline.
 */
#include "park_view/marks/AimingCone.h"

#include <glm/geometric.hpp>

#include <algorithm>

namespace park_view {
namespace {

engine::Colour ColourOf(const ShowConeMessage& cone)
{
    // A length of 5 out of 8 gives 0.625, halfway from the start colour to the middle one. Without
    // a greatest distance the end colour is used.
    const float share = cone.MaxDistance > 0 ? std::clamp(cone.Length / cone.MaxDistance, 0.5f, 1.f) : 1;
    return share < 0.75f ? engine::Mixed(cone.StartColor, cone.MiddleColor, (share - 0.5f) * 4)
                         : engine::Mixed(cone.MiddleColor, cone.EndColor, (share - 0.75f) * 4);
}

}

std::vector<GroundCorner> ShapeCone(const ShowConeMessage& cone)
{
    const glm::vec2 start = OnGround(cone.Position);
    const glm::vec2 way = OnGround(cone.LookAtTarget) - start;
    // A target right at the start has no direction, and normalizing it would divide by zero.
    const glm::vec2 ahead = glm::length(way) > 1e-4f ? glm::normalize(way) : glm::vec2(0, 1);
    const glm::vec2 right(ahead.y, -ahead.x), end = start + ahead * (cone.Length * cone.ExtraLength);
    const glm::vec2 near = right * (cone.StartWidth / 2 + cone.BallRadius);
    const glm::vec2 far = right * (cone.EndWidth / 2 * cone.ExtraLength + cone.BallRadius);

    engine::Colour strong = ColourOf(cone), faint = strong;
    strong.A = 0.9f;
    faint.A = 0.25f; // It stays visible, because the far end is where the ball strays most.
    return {{start - near, strong}, {end - far, faint}, {end + far, faint}, {start + near, strong}};
}

}
