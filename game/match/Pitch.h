#pragma once

#include "engine/base/Handle.h"
#include "engine/physics/FixedRandom.h"
#include "engine/physics/PhysicsWorld.h"
#include "match/GameExtensions.h"

#include <span>
#include <vector>

namespace match {

class PhysicsListenerModule;

struct PitchRectangle {
    float X, Y, Width, Height;

    constexpr FixedVector2 Min() const { return {Fixed(X), Fixed(Y)}; }
    constexpr FixedVector2 Max() const { return {Fixed(X + Width), Fixed(Y + Height)}; }
};

// The home goal stands at the low end of y.
inline constexpr PitchRectangle PitchDimension{27.25f, 18.5f, 28, 42};
// The home keeper's area. The away keeper has the same at the other end.
inline constexpr PitchRectangle GoalkeeperAreaDimension{38.2f, 18.2f, 6.5f, 2};
inline constexpr Fixed PlayerCatchRadius = Fixed::Tenth * 5;
inline constexpr Fixed BallOffsetY = Fixed::HundredThousandth * 28769; // The radius of the ball.
inline constexpr FixedVector2 kHomeGoalPosition{Fixed::Hundredth * 4195, Fixed::Hundredth * 1626};
inline constexpr FixedVector2 kAwayGoalPosition{Fixed::Hundredth * 4195, Fixed::Hundredth * 6342};

inline constexpr int kStepsPerSecond = 50;

// The physics of one match: the bodies of its pieces, the walls around them, and the random numbers that both
// sides draw alike. The match owns it.
class Pitch final : public engine::Living {
public:
    explicit Pitch(int randomSeed);

    engine::PhysicsWorld World;
    engine::FixedRandom Random;

    // Makes the bodies of one piece and returns the key of the first, which carries the others; their keys
    // follow it. The shapes lie as the piece sees them. Pieces join in the order of the match's entities,
    // which is the order in which they hear of contacts.
    int Join(PhysicsListenerModule& piece, FixedVector2 position, Fixed rotation,
        std::span<const engine::BodyDefinition> shapes);

    // Returns where the straight way first enters the body, if it does so within `length`.
    std::optional<FixedVector2> HitOnPath(
        FixedVector2 start, FixedVector2 direction, Fixed length, int body) const;

    // From now on nobody hears of contacts.
    void Silence() { _pieces.clear(); }

private:
    void Tell(const engine::Contact& contact) const;
    engine::Handle<PhysicsListenerModule> PieceOf(int body) const;

    std::vector<engine::Handle<PhysicsListenerModule>> _pieces;
};

}
