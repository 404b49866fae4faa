/*
 * Steps a small physics world and compares what it tells about contacts, as short strings, with
 * the exact list expected. Pitch owns the world and turns each contact into a string before
 * handing it to the test's own listener. Every contact is told twice, once from each body's side.
 * Much of this rests on the world being repeatable: the order of creation, saving and restoring
 * must not change a single contact or hash.
 */
#include "engine/physics/PhysicsWorld.h"

#include "engine/base/Errors.h"

#include <gtest/gtest.h>

#include <cmath>

namespace engine {
namespace {

using Contacts = std::vector<std::string>;

// A world that notes what it tells: "+1 2" when 1 enters 2, "=1 2" while they touch, "-1 2" when they part.
struct Pitch {
    // A pair meets if either layer lists the other: player does not name ball, yet the two touch.
    // Two balls do not meet, and held meets nothing.
    PhysicsWorld World{{.Layers = {{"ball", {"player", "wall"}}, {"player", {"player"}}, {"held", {}}}},
        [this](const Contact& contact) {
            // The kinds run through enter, stay and part twice over, and both runs are written
            // alike. The note is taken before the listener runs, so it stands even if the listener
            // throws.
            Told.push_back("+=-+=-"[static_cast<int>(contact.Kind)] + std::to_string(contact.Body) + " "
                + std::to_string(contact.Other));
            if (Listener)
                Listener(contact);
        }};
    Contacts Told;
    std::function<void(const Contact&)> Listener;

    void AddBall(int key, FixedVector2 position)
    {
        World.Create({.Key = key,
            .Outline = Shape::Circle(Fixed(0.3)),
            .Layer = "ball",
            .Position = position,
            .Mass = Fixed(0.57),
            .Drag = 1});
    }

    void AddPlayer(int key, FixedVector2 position)
    {
        World.Create({.Key = key,
            .Outline = Shape::Circle(1),
            .Layer = "player",
            .Position = position,
            .IsTrigger = true});
    }

    void AddWall(int key, FixedVector2 position, Fixed width, Fixed height, Fixed rotation = 0)
    {
        World.Create({.Key = key,
            .Outline = Shape::Box(width, height),
            .Layer = "wall",
            .Position = position,
            .Rotation = rotation,
            .Mass = 0});
    }

    Contacts Step(int steps = 1)
    {
        // Only what these steps tell is returned; earlier notes are dropped.
        Told.clear();
        for (int i = 0; i < steps; ++i)
            World.Step();
        return Told;
    }
};

}

TEST(PhysicsWorld, EnterComesWithTheFirstStepInWhichTwoMayMeet)
{
    Pitch pitch;
    pitch.AddPlayer(2, {0, 0});
    pitch.AddPlayer(3, {20, 0});
    pitch.AddBall(1, {Fixed(0.5), 0});
    EXPECT_EQ(pitch.Step(), (Contacts{"+1 2", "+2 1"})) << "created";
    EXPECT_EQ(pitch.Step(), (Contacts{"=1 2", "=2 1"}));
    pitch.World.SetPosition(1, {20, 0});
    EXPECT_EQ(pitch.Step(), (Contacts{"-1 2", "-2 1", "+1 3", "+3 1"})) << "jumped";
    pitch.World.SetLayer(1, "held");
    EXPECT_EQ(pitch.Step(), (Contacts{"-1 3", "-3 1"})) << "taken";
    pitch.World.SetLayer(1, "ball");
    EXPECT_EQ(pitch.Step(), (Contacts{"+1 3", "+3 1"})) << "released";
    // Leaving and returning between two steps is not lost: the old contact ends and a new one
    // begins, although the bodies stand where they were.
    pitch.World.SetLayer(1, "held");
    pitch.World.SetLayer(1, "ball");
    EXPECT_EQ(pitch.Step(), (Contacts{"-1 3", "-3 1", "+1 3", "+3 1"}))
        << "taken and released between two steps";
    // After this first move the two are apart, so the contact ends even though the second move
    // brings them together again before the step.
    pitch.World.SetPosition(1, {5, 0});
    pitch.World.SetPosition(3, {5, 0});
    EXPECT_EQ(pitch.Step(), (Contacts{"-1 3", "-3 1", "+1 3", "+3 1"})) << "both moved, one after the other";
    pitch.World.SetPosition(1, {Fixed(5.1), 0});
    EXPECT_EQ(pitch.Step(), (Contacts{"=1 3", "=3 1"})) << "never apart";
    // Body 2 is 5 away: radius 6 reaches it and radius 1 does not, as 1 + 1 is less than 5.
    pitch.World.SetOutline(3, Shape::Circle(6));
    EXPECT_EQ(pitch.Step(), (Contacts{"=1 3", "=3 1", "+2 3", "+3 2"})) << "grown";
    pitch.World.SetOutline(3, Shape::Circle(1));
    EXPECT_EQ(pitch.Step(), (Contacts{"=1 3", "=3 1", "-2 3", "-3 2"})) << "shrunk";
    pitch.World.Disable(3);
    EXPECT_EQ(pitch.Step(), (Contacts{"-1 3", "-3 1"})) << "disabled";

    // Body 2 must be asleep before the ball comes, to show that one awake body is enough for a
    // contact.
    pitch.Step(30);
    ASSERT_FALSE(pitch.World.IsAwake(2));
    pitch.World.SetPosition(1, {-3, 0});
    pitch.World.SetVelocity(1, {100, 0});
    EXPECT_EQ(pitch.Step(), (Contacts{"+1 2", "+2 1"})) << "an awake body meets a sleeping one";
}

TEST(PhysicsWorld, OrderOfCreationChangesNothing)
{
    Contacts told[2];
    uint64_t hashes[2];
    // The same twelve bodies are made from key 0 up and then from key 11 down. Speeds are set in
    // the same order both times, so only creation differs.
    for (const int backwards : {0, 1}) {
        Pitch pitch;
        for (int i = 0; i < 12; ++i) {
            const int key = backwards ? 11 - i : i;
            if (key % 2)
                pitch.AddPlayer(key, {key, 0});
            else
                pitch.AddBall(key, {key, Fixed(key) / 8});
        }
        for (int key = 0; key < 12; key += 2)
            pitch.World.SetVelocity(key, {10 - key, 1});
        told[backwards] = pitch.Step(100);
        hashes[backwards] = pitch.World.Hash();
    }
    EXPECT_EQ(told[0], told[1]);
    EXPECT_EQ(hashes[0], hashes[1]);
}

TEST(PhysicsWorld, ListenersMayChangeEverything)
{
    Pitch pitch;
    pitch.AddBall(1, {0, 0});
    for (const int key : {2, 3, 4})
        pitch.AddPlayer(key, {0, 0});
    pitch.Listener = [&](const Contact& contact) {
        if (contact.Body != 1 || contact.Other != 2)
            return;
        pitch.World.Remove(3);
        pitch.World.SetPosition(4, {30, 0});
        pitch.World.SetLayer(1, "held");
        pitch.Listener = nullptr;
        pitch.World.Step();
    };
    const Contacts told = pitch.Step();
    // Body 3 is gone before its contacts are told, so it does not appear at all. The other
    // contacts of the outer step are still told in full, although 4 has moved and 1 is held by
    // then; the inner step's partings come after them.
    EXPECT_EQ(told,
        (Contacts{
            "+1 2", "+2 1", "+1 4", "+4 1", "+2 4", "+4 2", "-1 2", "-2 1", "-1 4", "-4 1", "-2 4", "-4 2"}));
    EXPECT_FALSE(pitch.World.Exists(3));
    EXPECT_THROW(pitch.World.Wake(3), ArgumentError);
}

TEST(PhysicsWorld, ListenerThatThrowsKeepsNoContactFromOthers)
{
    Pitch pitch;
    pitch.AddPlayer(1, {0, 0});
    pitch.AddPlayer(2, {0, 0});
    pitch.Listener = [](const Contact&) { throw Error("no such player"); };
    // The error stops neither the step nor the second half of the pair.
    EXPECT_EQ(pitch.Step(), (Contacts{"+1 2", "+2 1"}));
}

TEST(PhysicsWorld, SleepComesToWhatIsSlowAndWhatIsResetButNotToWhatIsMoved)
{
    // Resetting a body or giving it a speed of zero neither wakes it nor puts off its sleep. A
    // speed, a position or a force keeps it awake, even a position equal to the one it has.
    const struct {
        const char* name;
        void (*everyStep)(PhysicsWorld&);
        bool sleeps;
    } cases[] = {
        {"left alone", [](PhysicsWorld&) {}, true},
        {"reset", [](PhysicsWorld& world) { world.ResetDynamics(1); }, true},
        {"given no speed", [](PhysicsWorld& world) { world.SetVelocity(1, {}); }, true},
        {"given speed",
            [](PhysicsWorld& world) {
                world.SetVelocity(1, {Fixed(0.01), 0});
            },
            false},
        {"moved by hand",
            [](PhysicsWorld& world) {
                world.SetPosition(1, {1, 1});
            },
            false},
        {"pushed",
            [](PhysicsWorld& world) {
                world.ApplyForce(1, {Fixed(0.01), 0});
            },
            false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Pitch pitch;
        pitch.AddBall(1, {0, 0});
        for (int i = 0; i < 25; ++i) {
            // Checked before each of the 25 steps, so sleep may come with the last one and no
            // sooner.
            EXPECT_TRUE(pitch.World.IsAwake(1));
            c.everyStep(pitch.World);
            pitch.World.Step();
        }
        EXPECT_EQ(pitch.World.IsAwake(1), !c.sleeps);
        // Once more after the end: what let the body sleep must not wake it either.
        c.everyStep(pitch.World);
        EXPECT_EQ(pitch.World.IsAwake(1), !c.sleeps);
    }
}

TEST(PhysicsWorld, KickedBallComesToRestAfterTheExpectedWay)
{
    Pitch pitch;
    pitch.AddBall(1, {0, 0});
    pitch.World.ApplyImpulse(1, {0, Fixed(13.44)});
    // The impulse divided by the mass, 13.44 / 0.57, is about 23.58.
    EXPECT_NEAR(static_cast<double>(Length(pitch.World.Velocity(1))), 23.5, 0.1);
    pitch.Step(600);
    EXPECT_FALSE(pitch.World.IsAwake(1));
    // The way is measured per unit of impulse; 1.7 * 13.44 is about 22.8.
    EXPECT_NEAR(static_cast<double>(pitch.World.Position(1).Y) / 13.44, 1.7, 0.03);
}

TEST(PhysicsWorld, FastBallsStayBetweenTheWalls)
{
    for (int turn = 0; turn < 360; turn += 7) {
        Pitch pitch;
        pitch.AddWall(10, {0, Fixed(5.5)}, 12, 1);
        pitch.AddWall(11, {0, Fixed(-5.5)}, 12, 1);
        // Turned by 90 degrees this box covers the same ground as the upright one opposite, so
        // both ways of building a wall are tried. The inner faces of all four lie 5 from the
        // middle.
        pitch.AddWall(12, {Fixed(5.5), 0}, 12, 1, 90);
        pitch.AddWall(13, {Fixed(-5.5), 0}, 1, 12);
        pitch.AddBall(1, {Fixed(turn) / 100, 0});
        int bounces = 0;
        for (int step = 0; step < 300; ++step) {
            const FixedVector2 direction = FixedRotation::FromDegrees(turn).Forward();
            if (step % 3 == 0) // also while it lies against a wall
                pitch.World.SetVelocity(1, direction * 50);
            // Counts the steps in which some contact was told, so that a ball which never reaches
            // a wall cannot pass the test.
            bounces += !pitch.Step().empty();
            const FixedVector2 place = pitch.World.Position(1);
            ASSERT_LT(std::max(Abs(place.X), Abs(place.Y)), 5) << turn << " in step " << step;
        }
        EXPECT_GT(bounces, 50);
    }
}

TEST(PhysicsWorld, SolidBodiesShareTheirMomentumByMass)
{
    Pitch pitch;
    for (const int key : {1, 2})
        pitch.World.Create({.Key = key,
            .Outline = Shape::Circle(1),
            .Layer = "ball",
            .Position = {key * 3, 0},
            .Mass = key,
            .Restitution = 1});
    // Two balls would not meet, so one changes its layer.
    pitch.World.SetLayer(2, "player");
    pitch.World.SetVelocity(1, {3, 0});
    pitch.Step(100);
    // With full restitution the speeds are 3 * (1 - 2) / 3 = -1 for the lighter body and 3 * 2 * 1
    // / 3 = 2 for the heavier. The momentum stays 3: -1 * 1 + 2 * 2.
    EXPECT_NEAR(static_cast<double>(pitch.World.Velocity(1).X), -1, 0.001);
    EXPECT_NEAR(static_cast<double>(pitch.World.Velocity(2).X), 2, 0.001);
}

TEST(PhysicsWorld, CarriedBodiesGoAlongAndMeetForThemselves)
{
    Pitch pitch;
    pitch.AddPlayer(5, {10, 0});
    pitch.AddPlayer(6, {0, 0});
    // The position is given in the world, also for a carried body, so this one is held 5 in front
    // of its parent.
    pitch.World.Create({.Key = 1,
        .Parent = 5,
        .Outline = Shape::Box(1, 2),
        .Layer = "player",
        .Tag = "reach",
        .Position = {10, 5},
        .IsTrigger = true});
    EXPECT_EQ(pitch.Step(), Contacts());
    // A turn of -90 swings the offset (0, 5) to (-5, 0); with the parent at (5, 0) the carried
    // body stands at (0, 0). Its box of 1 by 2 now lies on its side, as the two points show.
    pitch.World.SetRotation(5, -90);
    pitch.World.SetPosition(5, {5, 0});
    EXPECT_EQ(pitch.World.Position(1), (FixedVector2{0, 0}));
    EXPECT_TRUE(pitch.World.ContainsPoint(1, {Fixed(0.9), Fixed(0.4)}));
    EXPECT_FALSE(pitch.World.ContainsPoint(1, {Fixed(0.4), Fixed(0.9)}));
    EXPECT_EQ(pitch.Step(), (Contacts{"+1 6", "+6 1"}));
    EXPECT_EQ(pitch.World.Parent(1), 5);
    EXPECT_EQ(pitch.World.Tag(1), "reach");
    pitch.World.Draw([](const BodyOutline& drawn) {
        // A box is drawn with 4 corners and a circle with 16, the first of them straight ahead:
        // body 5 faces left from (5, 0), so its first corner is (4, 0).
        EXPECT_EQ(drawn.Corners.size(), drawn.Body == 1 ? 4u : 16u);
        EXPECT_EQ(drawn.Corners[0],
            (drawn.Body == 1 ? FixedVector2{-1, Fixed(0.5)}
                             : FixedVector2{drawn.Body == 5 ? 4 : 0, drawn.Body == 5 ? 0 : 1}));
    });
    // Removing the parent takes what it carries with it.
    pitch.World.Remove(5);
    EXPECT_FALSE(pitch.World.Exists(1));
}

TEST(PhysicsWorld, RaysHitTheNearestFirstAndNothingThatHoldsTheirStart)
{
    Pitch pitch;
    pitch.AddWall(8, {10, 0}, 2, 2);
    pitch.AddWall(3, {10, 0}, 2, 4);
    pitch.AddPlayer(9, {5, Fixed(0.5)});
    pitch.AddPlayer(1, {0, 0});
    pitch.AddWall(2, {20, 0}, 2, 2, 45);
    pitch.AddWall(4, {40, 0}, 2, 2);
    pitch.AddPlayer(5, {-5, 0});
    // The direction need not have length 1; 30 is the reach in world units, so the wall at 40 is
    // too far. Body 1 holds the start and body 5 lies behind it, so neither is hit.
    const auto hits = pitch.World.RaycastAll({0, 0}, {7, 0}, 30);
    // Bodies 3 and 8 are both hit at 9, and the lower key comes first although 8 was made earlier.
    // Body 9 is met half a unit off its centre, at 5 - √(1 - 0.25), and the turned box at its
    // corner, √2 before 20.
    const std::pair<int, double> expected[] = {
        {9, 5 - std::sqrt(0.75)}, {3, 9}, {8, 9}, {2, 20 - std::sqrt(2)}};
    ASSERT_EQ(hits.size(), std::size(expected));
    for (size_t i = 0; i < hits.size(); ++i) {
        EXPECT_EQ(hits[i].Body, expected[i].first);
        EXPECT_NEAR(static_cast<double>(hits[i].Point.X), expected[i].second, 1e-6);
    }
}

TEST(PhysicsWorld, RestoredMatchGoesOnBitForBit)
{
    Pitch pitch;
    pitch.AddPlayer(1, {3, 0});
    pitch.AddPlayer(2, {6, 0});
    pitch.AddBall(3, {0, 0});
    pitch.World.SetVelocity(3, {8, 0});
    pitch.Step(20);
    const PhysicsWorld::State start = pitch.World.Save();
    const uint64_t hash = pitch.World.Hash();
    const Contacts told = pitch.Step(100);
    const uint64_t end = pitch.World.Hash();
    // Bodies are removed and added after saving, so Restore has to bring back which bodies exist
    // and not just where they are.
    pitch.World.Remove(2);
    pitch.AddBall(0, {3, 0});
    pitch.Step(5);
    pitch.World.Restore(start);
    EXPECT_EQ(pitch.World.Hash(), hash);
    // Contacts must match as well as the hash, so what was touching when the state was saved has
    // to be restored too.
    EXPECT_EQ(pitch.Step(100), told);
    EXPECT_EQ(pitch.World.Hash(), end);
}

}
