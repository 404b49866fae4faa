/*
 * Runs a random physics world for ten thousand steps and compares one number that depends on what
 * happened along the way, not just on the final state. A fixed seed drives the choices. Each step
 * disturbs one body, moves the world and folds its hash into the running number. Reported contacts
 * are folded in too and may draw from the same random stream, so a difference in their order
 * shifts the choices that follow.
 */
#include "engine/physics/FixedRandom.h"
#include "engine/physics/PhysicsWorld.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

// Their keys are 0 to 79, well apart from the walls at 1000 to 1003.
constexpr int kBodies = 80;
// The order matters: new random bodies draw from the first two only, and reach the others through
// SetLayer.
const char* const kLayers[] = {"ball", "player", "wall", "held"};

// Everything at once: solid and trigger bodies of all shapes, carried ones, jumps, kicks, changes of layer,
// removals.
class Turmoil {
public:
    Turmoil()
    {
        for (int side = 0; side < 4; ++side)
            _world.Create({.Key = 1000 + side,
                .Outline = Shape::Box(44, 2),
                .Layer = "wall",
                .Position = FixedRotation::FromDegrees(90 * side).Forward() * 21,
                .Rotation = 90 * side,
                .Mass = 0});
        for (int key = 0; key < kBodies; ++key)
            CreateBody(key);
    }

    uint64_t Run(int steps)
    {
        for (int i = 0; i < steps; ++i) {
            Disturb(_random.Range(0, kBodies));
            _world.Step();
            Note(_world.Hash());
        }
        return _seen;
    }

private:
    // Braces fix the order of the draws, x before y. As plain function arguments they could be
    // evaluated in either order, and the hash would depend on the compiler.
    FixedVector2 Place() { return {_random.Range(Fixed(-19), 19), _random.Range(Fixed(-19), 19)}; }

    void CreateBody(int key)
    {
        const Fixed size = _random.Range(Fixed(0.2), 2);
        // Initialisers in braces run from top to bottom, which keeps the order of the draws. Key 4
        // is carried by 3 and key 9 by 8, if that body exists. Keys divisible by 11 get no mass
        // and skip that draw.
        _world.Create({.Key = key,
            .Parent = key % 5 == 4 && _world.Exists(key - 1) ? key - 1 : kNoBody,
            .Outline = _random.Range(0, 2) ? Shape::Circle(size / 2)
                                           : Shape::Box(size, _random.Range(Fixed(0.2), 2)),
            .Layer = kLayers[_random.Range(0, 2)],
            .Position = Place(),
            .Rotation = _random.Range(Fixed(-180), 180),
            .Mass = key % 11 ? _random.Range(Fixed(0.1), 3) : 0,
            .Drag = _random.Value(),
            .Restitution = _random.Value(),
            .IsTrigger = _random.Range(0, 2) == 0});
    }

    void Disturb(int key)
    {
        // This brings removed bodies back, so the world does not run empty.
        if (!_world.Exists(key))
            return CreateBody(key);
        switch (_random.Range(0, 12)) {
        case 0:
            return _world.Remove(key);
        case 1:
            return _world.SetPosition(key, Place());
        case 2:
            return _world.SetLayer(key, kLayers[_random.Range(0, 4)]);
        case 3:
            return _world.SetRotation(key, _random.Range(Fixed(-360), 360));
        case 4:
            return _world.SetAngularVelocity(key, _random.Range(Fixed(-90), 90));
        case 5:
            return _world.ApplyForce(key, Place() * 10);
        case 6:
            return _world.ResetDynamics(key);
        case 7:
            return _world.Disable(key);
        case 8:
            return _world.Enable(key);
        case 9:
            // Hits are folded in one by one, so their order counts as well as their distances.
            for (const BodyHit& hit : _world.RaycastAll({0, 0}, Place(), 30))
                Note(static_cast<uint64_t>(hit.Distance.Raw) + hit.Body);
            return;
        case 10:
            return _world.SetOutline(key, Shape::Circle(_random.Range(Fixed(0.1), 1)));
        }
        // Reached by a draw that has no case, such as 11.
        _world.ApplyImpulse(key, Place());
    }

    void Hear(const Contact& contact)
    {
        Note(static_cast<uint64_t>(contact.Kind) << 32 | contact.Body << 16 | contact.Other);
        // The draw is made only when a trigger is entered. A wall stands for an ordinary body
        // here: 1000 % 80 gives 40.
        if (contact.Kind == ContactKind::TriggerEnter && _random.Range(0, 20) == 0)
            Disturb(contact.Other % kBodies);
        // Of bodies 12 and 7 only 12 is changed; the same pair reported the other way round does
        // nothing.
        if (contact.Kind == ContactKind::CollisionEnter && contact.Other < contact.Body)
            _world.SetVelocity(contact.Body, -_world.Velocity(contact.Other));
    }

    // Multiplying after each xor makes the result depend on order. Unsigned overflow wraps by
    // definition.
    void Note(uint64_t bits) { _seen = (_seen ^ bits) * 0x100000001B3; }

    // The callback uses the generator and the number, so both stand before the world: they are
    // built earlier and destroyed later. It also holds this, so a Turmoil must stay where it was
    // built.
    FixedRandom _random{2024};
    uint64_t _seen = 0;
    PhysicsWorld _world{
        {.Layers = {{"ball", {"ball", "player", "wall"}}, {"player", {"wall"}}, {"held", {}}}},
        [this](const Contact& contact) { Hear(contact); }};
};

}

// The number may change with the rules of movement, but never with compiler, optimisation or machine:
// tools/same-everywhere tries them.
TEST(SameEverywhere, TenThousandStepsGiveOneHash)
{
    const uint64_t hash = Turmoil().Run(10000);
    std::printf("hash %016lx\n", static_cast<unsigned long>(hash));
    EXPECT_EQ(hash, 0xcbcfc17094ec3ab9);
}

}
