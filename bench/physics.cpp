// The same scenes here and in Box2D, in one run.

#include "Allocations.h"
#include "engine/physics/FixedRandom.h"
#include "engine/physics/PhysicsWorld.h"

#include <box2d/box2d.h>
#include <fmt/format.h>

#include <chrono>
#include <ctime>

namespace {

// X and Y are the centre. The scenes fill the fields by position, so their order matters, and a
// thing without a kind is solid.
struct Thing {
    float X, Y;
    float Width, Height; // height 0: a circle of this width
    enum { Solid, Still, StillTrigger, Trigger } Kind = Solid;
};

// How a thing is set going every `Interval` steps.
struct Scene {
    const char* Name;
    std::vector<Thing> Things;
    // With steps of 0.02 s, 60 of them make 1.2 s.
    int Interval;
    float Speed;
};

// It offers the same constructor, SetVelocity, Step and Enters as InBox2D, so that Run can drive
// either.
class InEngine {
public:
    explicit InEngine(const Scene& scene)
    {
        for (int key = 0; const Thing& thing : scene.Things) {
            const bool isStill = thing.Kind == Thing::Still || thing.Kind == Thing::StillTrigger;
            // The key is the thing's index in the scene, by which SetVelocity finds it again. Mass
            // 0 goes to the things that must not move.
            _world.Create({.Key = key++,
                .Outline = thing.Height == 0
                    ? engine::Shape::Circle(engine::Fixed(thing.Width / 2))
                    : engine::Shape::Box(engine::Fixed(thing.Width), engine::Fixed(thing.Height)),
                .Layer = "pitch",
                .Position = {engine::Fixed(thing.X), engine::Fixed(thing.Y)},
                .Mass = isStill ? 0 : 1,
                .Drag = thing.Kind == Thing::Solid ? 1 : 0,
                .Restitution = engine::Fixed(0.5),
                .IsTrigger = thing.Kind == Thing::Trigger || thing.Kind == Thing::StillTrigger});
        }
    }

    void SetVelocity(int thing, float x, float y)
    {
        _world.SetVelocity(thing, {engine::Fixed(x), engine::Fixed(y)});
    }
    void Step() { _world.Step(); }
    engine::PhysicsWorld& World() { return _world; }
    long Enters() const { return _enters; }

private:
    // It stands before the world, whose callback adds to it, so that it is initialised first and
    // destroyed last.
    long _enters = 0;
    engine::PhysicsWorld _world{{.Layers = {{"pitch", {"pitch"}}}}, [this](const engine::Contact& contact) {
                                    _enters += contact.Kind == engine::ContactKind::TriggerEnter
                                        || contact.Kind == engine::ContactKind::CollisionEnter;
                                }};
};

class InBox2D : b2ContactListener {
public:
    explicit InBox2D(const Scene& scene)
    {
        // The listener is set before the first body exists, so no contact can be missed.
        _world.SetContactListener(this);
        for (const Thing& thing : scene.Things) {
            const bool isStill = thing.Kind == Thing::Still || thing.Kind == Thing::StillTrigger;
            b2BodyDef body;
            body.type = isStill ? b2_staticBody : b2_dynamicBody;
            body.position.Set(thing.X, thing.Y);
            body.linearDamping = thing.Kind == Thing::Solid ? 1 : 0;
            // The shapes may be local, since Box2D copies the shape when it creates a fixture.
            b2CircleShape circle;
            circle.m_radius = thing.Width / 2;
            b2PolygonShape box;
            // SetAsBox takes half the width and height. A circle skips it, because a box without
            // height is no valid polygon.
            if (thing.Height != 0)
                box.SetAsBox(thing.Width / 2, thing.Height / 2);
            b2FixtureDef fixture;
            fixture.shape = thing.Height == 0 ? static_cast<b2Shape*>(&circle) : &box;
            fixture.density = 1;
            fixture.friction = 0;
            fixture.restitution = 0.5f;
            fixture.isSensor = thing.Kind == Thing::Trigger || thing.Kind == Thing::StillTrigger;
            _bodies.push_back(_world.CreateBody(&body));
            _bodies.back()->CreateFixture(&fixture);
        }
    }

    void SetVelocity(int thing, float x, float y) { _bodies[thing]->SetLinearVelocity({x, y}); }
    // The step lasts 0.02 s, with 8 velocity and 3 position iterations. SetGoing reckons with the
    // same length.
    void Step() { _world.Step(0.02f, 8, 3); }
    long Enters() const { return _enters; }

private:
    // Box2D calls this once for a pair, so it counts one for each of the two bodies.
    void BeginContact(b2Contact*) override { _enters += 2; }

    long _enters = 0;
    b2World _world{{0, 0}};
    std::vector<b2Body*> _bodies;
};

Scene Pitch()
{
    Scene scene{"pitch", {{33, 25, 0.58f, 0}}, 60, 15};
    // The areas stand in two rows of six: number 7 starts at x = 18, y = 35.
    for (int i = 0; i < 12; ++i)
        scene.Things.push_back({8 + 10.0f * (i % 6), i < 6 ? 15.0f : 35.0f, 3, 0, Thing::Trigger});
    // Each end has two small posts, a trigger 8 high between them and a wall 2 units further out,
    // for which `x < 1` tells the left end from the right.
    for (const float x : {0.0f, 66.0f}) {
        scene.Things.push_back({x, 21, 0.2f, 0, Thing::Still});
        scene.Things.push_back({x, 29, 0.2f, 0, Thing::Still});
        scene.Things.push_back({x, 25, 2, 8, Thing::StillTrigger});
        scene.Things.push_back({x < 1 ? -2.0f : 68.0f, 25, 1, 56, Thing::Still});
    }
    // These walls reach from x = -3 to 69 and so cover the ends of the side walls, which leaves no
    // gap in the corners.
    for (const float y : {-2.0f, 52.0f})
        scene.Things.push_back({33, y, 72, 1, Thing::Still});
    return scene;
}

Scene Crowd()
{
    Scene scene{"1,000 bodies", {}, 60, 5};
    // The bodies are 1 wide and 2 apart, so none touch at the start. Number 33 stands at (3, 3),
    // and the last row, at y = 63, is not full.
    for (int i = 0; i < 1000; ++i)
        scene.Things.push_back({1 + 2.0f * (i % 32), 1 + 2.0f * (i / 32), 1, 0});
    // The walls are 68 long around a square of about 65, so they overlap at the corners and
    // nothing escapes.
    for (const float side : {-1.0f, 65.0f}) {
        scene.Things.push_back({side, 32, 1, 68, Thing::Still});
        scene.Things.push_back({32, side, 68, 1, Thing::Still});
    }
    return scene;
}

double Microseconds(std::chrono::steady_clock::duration time, int times)
{
    return std::chrono::duration<double, std::micro>(time).count() / times;
}

template <typename World>
class Run {
public:
    explicit Run(const Scene& scene)
        : _scene(scene)
        , _world(scene)
    {
    }

    // The step count and the world carry on from one call to the next, so a round continues the
    // scene instead of starting it again. Setting things going is timed in both worlds alike.
    void Steps(int steps)
    {
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < steps; ++i) {
            if (_step++ % _scene.Interval == 0)
                SetGoing();
            _world.Step();
        }
        Best = std::min(Best, Microseconds(std::chrono::steady_clock::now() - start, steps));
    }

    World& Inside() { return _world; }

    double Best = 1e9; // microseconds a step

private:
    // Triggers run to a new place on the pitch, solid things are kicked.
    void SetGoing()
    {
        // Both runs start from the same seed and draw two values for each thing, moving or not, so
        // they give the same things the same velocities.
        for (size_t i = 0; i < _scene.Things.size(); ++i) {
            Thing& thing = _scene.Things[i];
            const float x = static_cast<float>(_random.Value()), y = static_cast<float>(_random.Value());
            const int body = static_cast<int>(i);
            // This maps 0 to 1 onto -1 to 1: with speed 15, a value of 0.75 gives 7.5.
            if (thing.Kind == Thing::Solid)
                _world.SetVelocity(body, (x * 2 - 1) * _scene.Speed, (y * 2 - 1) * _scene.Speed);
            if (thing.Kind != Thing::Trigger)
                continue;
            const float seconds = 0.02f * _scene.Interval;
            // The velocity is chosen to arrive just when the next one is set: from x = 8 to 33 in
            // 1.2 s is about 20.8 a second.
            _world.SetVelocity(body, (x * 66 - thing.X) / seconds, (y * 50 - thing.Y) / seconds);
            // The goal is noted as the place for the next time, without asking the world. That
            // works because triggers have no drag and are not pushed by contacts.
            thing.X = x * 66;
            thing.Y = y * 50;
        }
    }

    // This is a copy of its own, because SetGoing changes the positions in it.
    Scene _scene;
    World _world;
    engine::FixedRandom _random{7};
    int _step = 0;
};

void Compare(const Scene& scene, int steps)
{
    Run<InEngine> here(scene);
    Run<InBox2D> there(scene);
    long allocated = 0;
    // The worlds take turns, so that a slow spell of the machine is unlikely to hit only one of
    // them.
    for (int round = 0; round < 10; ++round) {
        const long before = allocations;
        here.Steps(steps);
        // Each round overwrites the count, so the last one remains, when the lists have had nine
        // rounds to grow.
        allocated = allocations - before;
        there.Steps(steps);
    }

    constexpr int kSnapshots = 20000;
    engine::PhysicsWorld& world = here.Inside().World();
    engine::PhysicsWorld::State snapshot = world.Save();
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < kSnapshots; ++i) {
        snapshot = world.Save();
        // Restoring what was just saved leaves the world as it was, so each repetition does the
        // same work.
        world.Restore(snapshot);
    }
    const double restored = Microseconds(std::chrono::steady_clock::now() - start, kSnapshots);

    fmt::print("{}: {:.2f} us a step, Box2D {:.2f} us, ratio {:.2f}; {} allocations in the last {} steps; "
               "snapshot and restore {:.2f} us; enters told {} and {}\n",
        scene.Name, here.Best, there.Best, here.Best / there.Best, allocated, steps, restored,
        here.Inside().Enters(), there.Inside().Enters());
}

// Twelve footballers, each with a body and four areas that it carries, chase each other and the ball.
void PlayMatch()
{
    using engine::Fixed;
    // Footballer n has key 16n and its areas the four keys after it. The ball follows at 12 * 16 =
    // 192.
    constexpr int kFootballers = 12, kKeysEach = 16, kBall = kFootballers * kKeysEach, kSteps = 6000;
    long enters = 0;
    engine::PhysicsWorld world(
        {.Layers = {{"Player", {"Player", "Area", "Ball"}}, {"Ball", {"Area", "Wall"}}}, .TellsStays = false},
        [&](const engine::Contact& contact) { enters += contact.Kind == engine::ContactKind::TriggerEnter; });
    for (int key = 0; key < kBall; key += kKeysEach) {
        // The footballers start 2 apart: key 48 stands at x = 6.
        const engine::FixedVector2 place{key / 8, 20};
        // Part 0 is the body and must be created first, as the others name it as their parent. The
        // radii grow from 0.5 to 1.5; converting to Fixed before dividing keeps the fractions.
        for (int part = 0; part < 5; ++part) {
            world.Create({.Key = key + part,
                .Parent = part ? key : engine::kNoBody,
                .Outline = engine::Shape::Circle(Fixed(2 + part) / 4),
                .Layer = part ? "Area" : "Player",
                .Position = place + engine::FixedVector2{0, part == 1 ? Fixed(0.7) : 0},
                .IsTrigger = true});
        }
    }
    world.Create({.Key = kBall,
        .Outline = engine::Shape::Circle(Fixed(0.29)),
        .Layer = "Ball",
        .Position = {14, 21},
        .Drag = 1,
        .Restitution = Fixed(0.4)});
    // The walls take keys 193 to 196. They are 2 thick, so their inner edges enclose x from 0 to
    // 28 and y from 0 to 42.
    for (int key = kBall + 1; const int side : {-1, 1}) {
        world.Create({.Key = key++,
            .Outline = engine::Shape::Box(2, 46),
            .Layer = "Wall",
            .Position = {14 + 15 * side, 21},
            .Mass = 0});
        world.Create({.Key = key++,
            .Outline = engine::Shape::Box(32, 2),
            .Layer = "Wall",
            .Position = {14, 21 + 22 * side},
            .Mass = 0});
    }

    engine::FixedRandom random(7);
    double best = 1e9;
    for (int round = 0; round < 20; ++round) {
        // Processor time is taken, so other programs running meanwhile count for less.
        const std::clock_t start = std::clock();
        for (int step = 0; step < kSteps; ++step) {
            // The condition on the step lets this loop run only every 100 steps. Since the ball's
            // key is also a multiple of 16, it gets a new goal along with the footballers.
            for (int key = 0; step % 100 == 0 && key <= kBall; key += kKeysEach) {
                const engine::FixedVector2 goal{random.Range(6, 22), random.Range(10, 32)};
                // At half the distance a second, the goal is two seconds away, which is 100 steps
                // of 0.02 s. The ball's drag makes it fall short.
                world.SetVelocity(key, (goal - world.Position(key)) / 2);
                world.SetRotation(key, random.Range(0, 360));
            }
            world.Step();
        }
        best = std::min(best, 1e6 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC / kSteps);
    }
    // The seed is fixed, so the enters and the hash after 20 * 6,000 steps show whether a change
    // has altered the simulation.
    fmt::print(
        "12 footballers with four areas each: {:.2f} us of processor time a step; {} enters, hash {:x}\n",
        best, enters, world.Hash());
}

}

int main()
{
    PlayMatch();
    Compare(Pitch(), 6000);
    // The crowd gets fewer steps because each moves many more bodies; they still set it going ten
    // times a round.
    Compare(Crowd(), 600);
}
