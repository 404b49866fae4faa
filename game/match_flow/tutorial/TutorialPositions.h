#pragma once

#include "match/GameExtensions.h"

#include <glm/vec2.hpp>

#include <array>

// The fixed places of the lesson, in which the player's side is at home.
namespace match_flow::TutorialPositions {

using engine::Fixed;
using engine::FixedVector2;

inline constexpr FixedVector2 CirclePosition_1_1{35, Fixed(44.5)};
inline constexpr FixedVector2 CirclePosition_1_2{41, 51}; // The pass goes here too.
inline constexpr FixedVector2 CirclePosition_2_1{39, Fixed(54.5)};
inline constexpr FixedVector2 GoalTargetPosition{42, 62};
inline constexpr Fixed GoalTolerance = Fixed::Tenth * 19;
inline constexpr Fixed CircleRadius = Fixed(1.5);

// Seen from the camera, the ball pin of a ghost hangs over the grass so far from him in x.
inline constexpr Fixed PlayerPinOffset = -8;

// A highlight reaches so far on the grass before its first footballer and beyond its last one.
inline constexpr FixedVector2 CameraUpperLeftCornerTolerance{4, 2};
inline constexpr FixedVector2 CameraLowerRightCornerTolerance{2, 2};

// The middle of the advisor's panel, from the middle of the canvas. Neither covers a footballer of the
// lesson.
inline const glm::vec2 AdvisorPosition1{-290, -230};
inline const glm::vec2 AdvisorPosition2{225, 210};

// Returns where the six of a side stand at first, the keeper first. The last three wait at the other end.
constexpr std::array<FixedVector2, 6> GetIngamePositions(bool homeTeam)
{
    if (homeTeam)
        return {{{42, 21}, {35, 40}, {41, 43}, {48, 22}, {50, 22}, {52, 22}}};
    return {{{42, 61}, {36, 49}, {50, 49}, {48, 23}, {50, 23}, {52, 23}}};
}

}
