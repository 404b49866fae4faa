#include "engine/physics/PhysicsWorld.h"

#include "engine/base/Log.h"

namespace engine {
namespace {

// Bodies at rest against each other stay this deep in touch, so that their contact does not flicker.
constexpr Fixed kRestingDepth = Fixed::Hundredth / 2;
constexpr Fixed kSlowTurn = 2; // degrees a second

}

void PhysicsWorld::Step()
{
    TellContacts(); // what is left when a listener starts this step
    for (Body& body : _state._bodies)
        Move(body);
    FindNeighbours();
    MeetNeighbours();
    for (Body& body : _state._bodies)
        FallAsleep(body);
    CompareTouches();
    TellContacts();
}

void PhysicsWorld::Move(Body& body)
{
    if (!body.IsAwake || body.IsDisabled || body.Mass == 0 || body.Parent != kNoBody)
        return;
    const Fixed time = _configuration.TimeStep;
    if (body.Force != FixedVector2()) {
        body.Velocity += body.Force / body.Mass * time;
        body.Force = {};
    }
    const Fixed kept = std::max<Fixed>(1 - body.Drag * time, 0);
    body.Velocity *= kept;
    body.Position += FreePath(body, body.Velocity * time);
    if (body.AngularVelocity != 0) {
        body.AngularVelocity *= kept;
        body.Degrees += body.AngularVelocity * time;
        body.Rotation = FixedRotation::FromDegrees(body.Degrees);
    }
}

// A body that moves farther than its own size stops where it first touches something solid.
FixedVector2 PhysicsWorld::FreePath(const Body& body, FixedVector2 path) const
{
    const Fixed radius = std::min(body.Outline.HalfSize.X, body.Outline.HalfSize.Y);
    if (body.IsTrigger || ExactSquare(path) <= ExactSquare(radius))
        return path;
    const Fixed length = Length(path);
    const FixedVector2 direction = path / length;
    Fixed free = length;
    for (const Body& other : _state._bodies)
        if (!other.IsTrigger && MayMeet(body, other))
            free = CastRay(Placed(other), body.Position, direction, free, radius - kRestingDepth * 2)
                       .value_or(free);
    return free == length ? path : direction * free;
}

// Walks over the bodies from left to right and notes which rectangles overlap.
void PhysicsWorld::FindNeighbours()
{
    const std::vector<Body>& bodies = _state._bodies;
    if (_neighbours.size() != bodies.size()) {
        _neighbours.resize(bodies.size());
        for (int i = 0; Neighbour & neighbour : _neighbours)
            neighbour.Index = i++;
    }
    for (Neighbour& neighbour : _neighbours) {
        const Body& body = bodies[neighbour.Index];
        const PlacedShape shape = Placed(body);
        const FixedVector2 extent = Extent(shape);
        neighbour.Left = (shape.Position.X - extent.X).Raw;
        neighbour.Right = (shape.Position.X + extent.X).Raw;
        neighbour.Bottom = (shape.Position.Y - extent.Y).Raw;
        neighbour.Top = (shape.Position.Y + extent.Y).Raw;
    }
    // Few change places in a step.
    for (std::size_t i = 1; i < _neighbours.size(); ++i) {
        const Neighbour moving = _neighbours[i];
        std::size_t place = i;
        for (; place > 0 && _neighbours[place - 1].Left > moving.Left; --place)
            _neighbours[place] = _neighbours[place - 1];
        _neighbours[place] = moving;
    }
    _pairs.clear();
    for (auto a = _neighbours.begin(); a != _neighbours.end(); ++a)
        for (auto b = a + 1; b != _neighbours.end() && b->Left <= a->Right; ++b)
            if (a->Bottom <= b->Top && b->Bottom <= a->Top && MayMeet(bodies[a->Index], bodies[b->Index]))
                _pairs.push_back({std::min(a->Index, b->Index), std::max(a->Index, b->Index)});
    std::sort(_pairs.begin(), _pairs.end());
}

void PhysicsWorld::MeetNeighbours()
{
    std::vector<Body>& bodies = _state._bodies;
    _found.clear();
    for (const auto& [first, second] : _pairs) {
        const Body &a = bodies[first], &b = bodies[second];
        const std::optional<Overlap> overlap = FindOverlap(Placed(a), Placed(b));
        if (!overlap)
            continue;
        const bool isTrigger = a.IsTrigger || b.IsTrigger;
        _found.push_back({{a.Key, b.Key}, isTrigger});
        if (!isTrigger)
            Push(bodies[a.Root], bodies[b.Root], *overlap, std::max(a.Restitution, b.Restitution));
    }
}

// The lighter one gives way more, one that stands still not at all.
void PhysicsWorld::Push(Body& a, Body& b, const Overlap& overlap, Fixed restitution)
{
    const Fixed tooDeep = std::max<Fixed>(overlap.Depth - kRestingDepth, 0);
    const Fixed closing = std::max<Fixed>(Dot(a.Velocity - b.Velocity, overlap.Normal), 0);
    if (tooDeep == 0 && closing == 0)
        return;
    const Fixed shareOfA = a.Mass == 0 ? 0 : b.Mass == 0 ? 1 : b.Mass / (a.Mass + b.Mass);
    const auto move = [&](Body& body, Fixed share) {
        if (share == 0)
            return;
        body.Position += overlap.Normal * (tooDeep * share);
        body.Velocity += overlap.Normal * (closing * (1 + restitution) * share);
        if (!body.IsAwake) {
            body.IsAwake = true;
            body.SlowSteps = 0;
        }
    };
    move(a, -shareOfA);
    move(b, 1 - shareOfA);
}

void PhysicsWorld::FallAsleep(Body& body)
{
    if (!body.IsAwake)
        return;
    const bool isSlow = ExactSquare(body.Velocity) < ExactSquare(_configuration.SleepSpeed)
        && Abs(body.AngularVelocity) < kSlowTurn;
    body.SlowSteps = isSlow ? body.SlowSteps + 1 : 0;
    if (body.SlowSteps < _configuration.StepsToSleep)
        return;
    body.IsAwake = false;
    body.Velocity = {};
    body.AngularVelocity = 0;
}

// Both lists are in order of keys.
void PhysicsWorld::CompareTouches()
{
    _contacts.clear();
    _told = 0;
    const auto add = [&](const Touch& touch, ContactKind kind) {
        const auto [first, second] = touch.Bodies;
        if (touch.IsTrigger)
            kind = static_cast<ContactKind>(
                static_cast<int>(kind) + static_cast<int>(ContactKind::TriggerEnter));
        _contacts.push_back({kind, first, second});
        _contacts.push_back({kind, second, first});
    };
    auto old = _state._touches.begin();
    const auto end = _state._touches.end();
    for (const Touch& touch : _found) {
        for (; old != end && old->Bodies < touch.Bodies; ++old)
            add(*old, ContactKind::CollisionExit);
        const bool wasThere = old != end && old->Bodies == touch.Bodies;
        if (wasThere && old->IsOver)
            add(*old, ContactKind::CollisionExit);
        add(touch, wasThere && !old->IsOver ? ContactKind::CollisionStay : ContactKind::CollisionEnter);
        old += wasThere;
    }
    for (; old != end; ++old)
        add(*old, ContactKind::CollisionExit);
    _state._touches.swap(_found);
}

void PhysicsWorld::TellContacts()
{
    while (_told < _contacts.size()) {
        const Contact contact = _contacts[_told++];
        if (Exists(contact.Body) && Exists(contact.Other))
            Guard([&] { _listener(contact); });
    }
}

}
