#pragma once

#include "engine/physics/Shape.h"

#include <array>
#include <functional>
#include <map>
#include <span>
#include <string>
#include <utility>
#include <vector>

namespace engine {

struct PhysicsConfiguration {
    // Each layer with those that it meets; one side is enough.
    std::map<std::string, std::vector<std::string>> Layers;
    Fixed TimeStep = Fixed(0.02); // seconds
    Fixed SleepSpeed = Fixed::Tenth; // units a second; a body that stays slower falls asleep
    int StepsToSleep = 25;
    bool TellsStays = true; // Whether contacts that merely last are told in each step.
};

inline constexpr int kNoBody = -1;

struct BodyDefinition {
    int Key = kNoBody; // names the body and gives it its place in every order; from 0
    int Parent = kNoBody; // carries the body along and moves for it
    Shape Outline;
    std::string Layer;
    std::string Tag;
    FixedVector2 Position; // on the pitch, also for a carried body
    Fixed Rotation; // degrees, 0 faces +y, 90 faces +x
    Fixed Mass = 1; // 0: stands still, like a goal post
    Fixed Drag; // the part of its speed that a body loses in a second
    Fixed Restitution; // from 0, no bounce, to 1
    bool IsTrigger = false; // notices others, stops none
};

enum class ContactKind {
    CollisionEnter,
    CollisionStay,
    CollisionExit,
    TriggerEnter,
    TriggerStay,
    TriggerExit,
};

// Told to each of the two bodies that meet.
struct Contact {
    ContactKind Kind;
    int Body;
    int Other;
};

struct BodyHit {
    int Body;
    Fixed Distance;
    FixedVector2 Point;
};

struct BodyOutline {
    int Body;
    std::span<const FixedVector2> Corners;
    bool IsTrigger, IsAwake, IsDisabled;
};

// The pitch seen from above, with all that moves and meets on it. The same calls give the same match on every
// machine, in whatever order the bodies were created. Contacts push bodies but do not turn them.
class PhysicsWorld {
    struct Body {
        int Key;
        int Parent, Root; // places in the list of bodies; a body without parent is its own root
        int Tag;
        uint32_t Layer;
        int SlowSteps = 0;
        Shape Outline;
        bool IsTrigger, IsAwake = true, IsDisabled = false;
        Fixed Mass, Drag, Restitution;
        // Seen from the parent:
        FixedVector2 Position;
        Fixed Degrees;
        FixedRotation Rotation;
        // Only roots move:
        FixedVector2 Velocity, Force;
        Fixed AngularVelocity; // degrees a second
    };

    struct Touch {
        std::array<int, 2> Bodies; // keys, the lower one first
        bool IsTrigger;
        bool IsOver = false; // the two could not meet for a moment
    };

public:
    // Everything that later steps depend on. A copy is a snapshot.
    class State {
        friend class PhysicsWorld;
        std::vector<Body> _bodies; // by key
        std::vector<Touch> _touches; // by keys
    };

    // Contacts are told after each step, ordered by the keys of the bodies. The listener may change anything
    // but must leave the world standing.
    PhysicsWorld(const PhysicsConfiguration& configuration, std::function<void(const Contact&)> listener);

    void Create(const BodyDefinition& definition);
    void Remove(int body); // and what it carries; nobody is told that their contacts end
    bool Exists(int body) const { return Find(body) != nullptr; }

    void Step();
    void SetTellsStays(bool tellsStays) { _configuration.TellsStays = tellsStays; }

    // Of a carried body, these are its carrier's: velocities, forces, sleep.
    FixedVector2 Position(int body) const;
    Fixed Rotation(int body) const;
    FixedVector2 Velocity(int body) const { return RootOf(body).Velocity; }
    Fixed AngularVelocity(int body) const { return RootOf(body).AngularVelocity; }
    bool IsAwake(int body) const { return RootOf(body).IsAwake; }
    int Parent(int body) const;
    const std::string& Tag(int body) const { return _tags[At(body).Tag]; }

    void SetPosition(int body, FixedVector2 position); // wakes
    void SetRotation(int body, Fixed degrees);
    void SetVelocity(int body, FixedVector2 velocity); // wakes unless it is zero
    void SetAngularVelocity(int body, Fixed degreesPerSecond); // wakes unless it is zero
    void ApplyForce(int body, FixedVector2 force); // during the next step; wakes
    void ApplyImpulse(int body, FixedVector2 impulse); // changes the velocity at once; wakes
    void ResetDynamics(int body); // no speed, no force; sleeps on, or goes on falling asleep
    void Wake(int body);
    void SetLayer(int body, const std::string& layer);
    void SetOutline(int body, const Shape& outline);
    void Disable(int body); // it takes no part until it is enabled
    void Enable(int body);

    bool ContainsPoint(int body, FixedVector2 point) const;
    // All bodies on the way, nearest first, those at the same distance by key.
    std::vector<BodyHit> RaycastAll(FixedVector2 from, FixedVector2 direction, Fixed length) const;

    State Save() const { return _state; }
    void Restore(const State& state); // one that this world saved
    uint64_t Hash() const;

    void Draw(const std::function<void(const BodyOutline&)>& draw) const;

private:
    // An upright rectangle, for finding neighbours.
    struct Bounds {
        int64_t Left, Right, Bottom, Top;

        bool Touches(const Bounds& other) const
        {
            return Left <= other.Right && other.Left <= Right && Bottom <= other.Top && other.Bottom <= Top;
        }
    };

    // Where a body stands after it has moved in this step.
    struct Place {
        PlacedShape Shape;
        PhysicsWorld::Bounds Bounds;
        int Next; // the next body with the same root, or kNoBody
    };

    // A root together with all that it carries.
    struct Neighbour {
        PhysicsWorld::Bounds Bounds;
        uint64_t Layers, Meets; // a bit for each layer that a part lies on, and for each that one meets
        int Root;
    };

    const Body* Find(int key) const;
    const Body& At(int key) const;
    Body& At(int key) { return const_cast<Body&>(std::as_const(*this).At(key)); }
    const Body& RootOf(int key) const { return _state._bodies[At(key).Root]; }
    Body& RootOf(int key) { return _state._bodies[At(key).Root]; }
    PlacedShape Placed(const Body& body) const;
    uint32_t LayerOf(const std::string& name) const;
    bool MayMeet(const Body& a, const Body& b) const;
    void EndBrokenTouches(const Body& moved);
    void ShiftPlaces(int from, int by);

    void Move(Body& body);
    FixedVector2 FreePath(const Body& body, FixedVector2 path) const;
    void PlaceBodies();
    void FindNeighbours();
    void FindPairs(const Neighbour& a, const Neighbour& b);
    void MeetNeighbours();
    static void Push(Body& a, Body& b, const Overlap& overlap, Fixed restitution);
    void FallAsleep(Body& body);
    void CompareTouches();
    void TellContacts();

    PhysicsConfiguration _configuration;
    std::function<void(const Contact&)> _listener;
    std::vector<uint64_t> _meets; // a bit for each layer
    std::vector<std::string> _tags;
    State _state;

    // Kept between steps for their memory and their order alone.
    std::vector<Place> _places; // as the bodies are ordered
    std::vector<Neighbour> _neighbours; // from left to right
    bool _haveBodiesChanged = true; // Some have come or gone since the last step.
    std::vector<std::array<int, 2>> _pairs;
    std::vector<Touch> _found;
    std::vector<Contact> _contacts;
    size_t _told = 0;
};

}
