/*
 * Advances all bodies by one fixed time step and reports which contacts began, went on or ended.
 * Each stage hands its result to the next through members: the moved bodies give _places and
 * _neighbours, these give _pairs, the pairs that really overlap go into _found, and the comparison
 * of _found with the touches of the last step fills _contacts for the listener. The stages
 * therefore have to run in the order that Step gives them. Parts are tested with their own shapes,
 * but pushes go to the root of each group.
 */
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
    // CompareTouches clears _contacts, so a nested step would lose the untold rest without this
    // call.
    TellContacts(); // what is left when a listener starts this step
    // Bodies move one after another, so a fast one is cast against earlier bodies where they now
    // stand and against later ones where they stood before.
    for (Body& body : _state._bodies)
        Move(body);
    PlaceBodies();
    FindNeighbours();
    MeetNeighbours();
    // Comes after the pushes, as these change velocities and can wake a body.
    for (Body& body : _state._bodies)
        FallAsleep(body);
    CompareTouches();
    TellContacts();
}

void PhysicsWorld::Move(Body& body)
{
    // Parts follow their root, and a mass of 0 marks a body that stands still. Whoever returns
    // here keeps its Force.
    if (!body.IsAwake || body.IsDisabled || body.Mass == 0 || body.Parent != kNoBody)
        return;
    const Fixed time = _configuration.TimeStep;
    if (body.Force != FixedVector2()) {
        body.Velocity += body.Force / body.Mass * time;
        body.Force = {};
    }
    // Drag times the time step can exceed 1: with 60 and 0.02 the factor would be -0.2 and turn
    // the body round, so it ends at 0.
    const Fixed kept = std::max<Fixed>(1 - body.Drag * time, 0);
    body.Velocity *= kept;
    body.Position += FreePath(body, body.Velocity * time);
    if (body.AngularVelocity != 0) {
        body.AngularVelocity *= kept;
        // Degrees holds the sum and Rotation is made anew from it, so rounding does not pile up in
        // the sine and cosine.
        body.Degrees += body.AngularVelocity * time;
        body.Rotation = FixedRotation::FromDegrees(body.Degrees);
    }
}

// A body that moves farther than its own size stops where it first touches something solid.
FixedVector2 PhysicsWorld::FreePath(const Body& body, FixedVector2 path) const
{
    const Fixed radius = std::min(body.Outline.HalfSize.X, body.Outline.HalfSize.Y);
    // A path of zero also leaves here, before the division by its length.
    if (body.IsTrigger || ExactSquare(path) <= ExactSquare(radius))
        return path;
    const Fixed length = Length(path);
    const FixedVector2 direction = path / length;
    Fixed free = length;
    // Each hit shortens the ray for the bodies after it, so what remains is the nearest one. The
    // margin lets the body end twice the resting depth inside: a circle of radius 0.5 is cast with
    // 0.49 and stops 0.01 deep, enough for MeetNeighbours to find the contact. Only the path is
    // cut; the velocity is left for Push to handle.
    for (const Body& other : _state._bodies)
        if (!other.IsTrigger && MayMeet(body, other))
            free = CastRay(Placed(other), body.Position, direction, free, radius - kRestingDepth * 2)
                       .value_or(free);
    return free == length ? path : direction * free;
}

void PhysicsWorld::PlaceBodies()
{
    const std::vector<Body>& bodies = _state._bodies;
    const int count = static_cast<int>(bodies.size());
    // The chains and roots depend only on which bodies exist and how they are joined, so they are
    // kept until that changes.
    if (std::exchange(_haveBodiesChanged, false)) {
        _places.assign(bodies.size(), {.Next = kNoBody});
        _neighbours.clear();
        for (int i = 0; i < count; ++i) {
            // Each part is put in right behind its root. With root 0 and parts 1 and 2 the chain
            // becomes 0, 2, 1. A part may stand before its root in the list.
            if (bodies[i].Root == i)
                _neighbours.push_back({.Root = i});
            else
                _places[i].Next = std::exchange(_places[bodies[i].Root].Next, i);
        }
    }
    for (Neighbour& neighbour : _neighbours) {
        neighbour.Layers = neighbour.Meets = 0;
        for (int i = neighbour.Root; i != kNoBody; i = _places[i].Next) {
            const PlacedShape& shape = _places[i].Shape = Placed(bodies[i]);
            const FixedVector2 extent = Extent(shape);
            const FixedVector2 low = shape.Position - extent, high = shape.Position + extent;
            const Bounds& own = _places[i].Bounds = {low.X.Raw, high.X.Raw, low.Y.Raw, high.Y.Raw};
            // The root comes first in its chain and starts the bounds afresh, so nothing of the
            // last step remains in them.
            const Bounds& all = i == neighbour.Root ? own : neighbour.Bounds;
            neighbour.Bounds = {std::min(all.Left, own.Left), std::max(all.Right, own.Right),
                std::min(all.Bottom, own.Bottom), std::max(all.Top, own.Top)};
            // One bit for each layer, so a layer has to be below 64.
            neighbour.Layers |= uint64_t{1} << bodies[i].Layer;
            neighbour.Meets |= _meets[bodies[i].Layer];
        }
    }
}

// Walks over the roots from left to right, and looks at their parts only where two come close.
void PhysicsWorld::FindNeighbours()
{
    // Few change places in a step.
    for (size_t i = 1; i < _neighbours.size(); ++i) {
        // An insertion sort: the order of the last step is nearly right still, which makes this
        // close to a single pass.
        for (size_t at = i; at > 0 && _neighbours[at - 1].Bounds.Left > _neighbours[at].Bounds.Left; --at)
            std::swap(_neighbours[at - 1], _neighbours[at]);
    }
    _pairs.clear();
    // As the left edges ascend, the first b that starts beyond the right edge of a ends the
    // search: if a reaches from 0 to 10, a b at 12 and all after it are too far. Layers are asked
    // from a to b only, which needs a table that reads the same both ways.
    for (auto a = _neighbours.begin(); a != _neighbours.end(); ++a)
        for (auto b = a + 1; b != _neighbours.end() && b->Bounds.Left <= a->Bounds.Right; ++b)
            if ((a->Meets & b->Layers) && a->Bounds.Touches(b->Bounds))
                FindPairs(*a, *b);
    // Pushes then happen in the order of bodies, not of places. CompareTouches also needs _found
    // in order of keys, so keys have to ascend with the index.
    std::sort(_pairs.begin(), _pairs.end());
}

void PhysicsWorld::FindPairs(const Neighbour& a, const Neighbour& b)
{
    const std::vector<Body>& bodies = _state._bodies;
    for (int i = a.Root; i != kNoBody; i = _places[i].Next) {
        // A part that does not reach the other group at all is spared the walk over its parts.
        if (!_places[i].Bounds.Touches(b.Bounds))
            continue;
        for (int k = b.Root; k != kNoBody; k = _places[k].Next)
            if (_places[i].Bounds.Touches(_places[k].Bounds) && MayMeet(bodies[i], bodies[k]))
                _pairs.push_back({std::min(i, k), std::max(i, k)});
    }
}

void PhysicsWorld::MeetNeighbours()
{
    std::vector<Body>& bodies = _state._bodies;
    _found.clear();
    for (const auto& [first, second] : _pairs) {
        const Body &a = bodies[first], &b = bodies[second];
        // Triggers are noted but push nobody.
        if (a.IsTrigger || b.IsTrigger) {
            if (Overlaps(_places[first].Shape, _places[second].Shape))
                _found.push_back({{a.Key, b.Key}, true});
        } else if (const auto overlap = FindOverlap(_places[first].Shape, _places[second].Shape)) {
            // Noted even when Push finds nothing to do, so bodies at rest stay in contact.
            _found.push_back({{a.Key, b.Key}, false});
            Push(bodies[a.Root], bodies[b.Root], *overlap, std::max(a.Restitution, b.Restitution));
            // Later pairs meet the two where they stand now.
            for (const int root : {a.Root, b.Root})
                for (int i = root; i != kNoBody; i = _places[i].Next)
                    _places[i].Shape = Placed(bodies[i]);
        }
    }
}

// The lighter one gives way more, one that stands still not at all.
void PhysicsWorld::Push(Body& a, Body& b, const Overlap& overlap, Fixed restitution)
{
    const Fixed tooDeep = std::max<Fixed>(overlap.Depth - kRestingDepth, 0);
    // The normal points from a to b, so a positive value means that they approach. Bodies that
    // already part keep their velocities.
    const Fixed closing = std::max<Fixed>(Dot(a.Velocity - b.Velocity, overlap.Normal), 0);
    // Leaving here also keeps sleeping bodies asleep while they merely rest on each other.
    if (tooDeep == 0 && closing == 0)
        return;
    // With masses 1 and 3, a takes 3/4 and b 1/4. At a closing speed of 4 and a restitution of
    // 0.5, a loses 4.5 and b gains 1.5 along the normal, so they part at 2.
    const Fixed shareOfA = a.Mass == 0 ? 0 : b.Mass == 0 ? 1 : b.Mass / (a.Mass + b.Mass);
    const auto move = [&](Body& body, Fixed share) {
        if (share == 0)
            return;
        body.Position += overlap.Normal * (tooDeep * share);
        body.Velocity += overlap.Normal * (closing * (1 + restitution) * share);
        if (!body.IsAwake) {
            body.IsAwake = true;
            // The count is still full from falling asleep; without the reset a slow body would
            // sleep again in this same step.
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
    // The slow steps have to follow each other; a single fast one starts the count again.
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
        // Stays of triggers are dropped here too, as the kind is shifted only below.
        if (kind == ContactKind::CollisionStay && !_configuration.TellsStays)
            return;
        const auto [first, second] = touch.Bodies;
        // The trigger kinds have to follow the collision kinds in the same order, and the first
        // collision kind has to be 0.
        if (touch.IsTrigger)
            kind = static_cast<ContactKind>(
                static_cast<int>(kind) + static_cast<int>(ContactKind::TriggerEnter));
        // Each of the two bodies gets a contact in which it comes first.
        _contacts.push_back({kind, first, second});
        _contacts.push_back({kind, second, first});
    };
    auto old = _state._touches.begin();
    const auto end = _state._touches.end();
    // Walks through both lists side by side. Old touches (1,2) and (1,5) against new ones (1,2)
    // and (2,3) give a stay for (1,2), an exit for (1,5) and an enter for (2,3).
    for (const Touch& touch : _found) {
        for (; old != end && old->Bodies < touch.Bodies; ++old)
            add(*old, ContactKind::CollisionExit);
        const bool wasThere = old != end && old->Bodies == touch.Bodies;
        // A touch marked as over ends and begins anew, even though the bodies still overlap.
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
        // The contact is copied and counted before the call, because a listener that starts a step
        // refills _contacts. The loop then finds everything told and ends.
        const Contact contact = _contacts[_told++];
        // Bodies can only be missing once the set has changed, so the lookup is spared until then.
        if (!_haveBodiesChanged || (Exists(contact.Body) && Exists(contact.Other)))
            Guard([&] { _listener(contact); });
    }
}

}
