/*
 * Keeps the bodies of the pitch and answers questions about them. They lie in one list sorted by
 * key: callers use keys, while Parent and Root are places in the list, which ShiftPlaces corrects
 * when a body comes or goes. A carried body stores its position and rotation as seen from its
 * parent, and Placed climbs the chain to find where it stands on the pitch; speed, force and sleep
 * are those of the root. Changes that can separate bodies go through EndBrokenTouches, after the
 * new value is stored.
 */
#include "engine/physics/PhysicsWorld.h"

#include "engine/base/Errors.h"

namespace engine {
namespace {

class Hasher {
public:
    void Add(uint64_t bits)
    {
        _hash = (_hash ^ bits) * 0x9E3779B97F4A7C15;
        // A product carries changes only upwards, so the high half is folded down for the next
        // value to meet them in the low bits too. The result depends on the order of the calls.
        _hash ^= _hash >> 32;
    }
    void Add(Fixed number) { Add(static_cast<uint64_t>(number.Raw)); }
    void Add(FixedVector2 vector)
    {
        Add(vector.X);
        Add(vector.Y);
    }
    uint64_t Hash() const { return _hash; }

private:
    uint64_t _hash = 0;
};

}

PhysicsWorld::PhysicsWorld(
    const PhysicsConfiguration& configuration, std::function<void(const Contact&)> listener)
    : _configuration(configuration)
    , _listener(std::move(listener))
{
    // Layers that are named only as a partner get an entry as well. This must come before the
    // first LayerOf, since a layer's number is its place in the sorted map and a later entry would
    // shift it.
    for (const auto& [layer, others] : configuration.Layers)
        for (const std::string& other : others)
            _configuration.Layers.try_emplace(other);
    // A layer's partners are bits of one 64-bit number.
    if (_configuration.Layers.size() > 64)
        throw ArgumentError("more than 64 layers");
    _meets.resize(_configuration.Layers.size());
    for (const auto& [layer, others] : configuration.Layers)
        for (const std::string& other : others) {
            // Both directions are set, so that MayMeet needs to look at one only. If layer 0 names
            // layer 1, _meets[0] becomes 2 and _meets[1] becomes 1.
            _meets[LayerOf(layer)] |= uint64_t{1} << LayerOf(other);
            _meets[LayerOf(other)] |= uint64_t{1} << LayerOf(layer);
        }
}

void PhysicsWorld::Create(const BodyDefinition& definition)
{
    std::vector<Body>& bodies = _state._bodies;
    if (definition.Key < 0 || Exists(definition.Key))
        throw ArgumentError("a body needs a key of its own, not " + std::to_string(definition.Key));
    // Called for its exception alone: an unknown parent, like an unknown layer below, is refused
    // before the list changes.
    if (definition.Parent != kNoBody)
        At(definition.Parent);
    Body body{};
    body.Key = definition.Key;
    body.Layer = LayerOf(definition.Layer);
    body.Outline = definition.Outline;
    body.IsTrigger = definition.IsTrigger;
    body.Mass = definition.Mass;
    body.Drag = definition.Drag;
    body.Restitution = definition.Restitution;
    body.Tag = static_cast<int>(std::find(_tags.begin(), _tags.end(), definition.Tag) - _tags.begin());
    // A tag that was not found has the place just past the end, which is where it is now added.
    if (body.Tag == static_cast<int>(_tags.size()))
        _tags.push_back(definition.Tag);

    const auto place =
        std::find_if(bodies.begin(), bodies.end(), [&](const Body& b) { return b.Key > body.Key; });
    const int index = static_cast<int>(place - bodies.begin());
    // The others are shifted before the new body is in the list, so its own places are not
    // touched. With keys 1 and 5, a new key 3 takes place 1, and whoever pointed to place 1 now
    // points to 2.
    ShiftPlaces(index, 1);
    bodies.insert(place, body);
    bodies[index].Parent = kNoBody;
    bodies[index].Root = index;
    if (definition.Parent != kNoBody) {
        // Looked up by key after the insertion, because the parent may have moved up by one.
        bodies[index].Parent = static_cast<int>(&At(definition.Parent) - bodies.data());
        bodies[index].Root = At(definition.Parent).Root;
    }
    // Needs the parent and root set above, since it converts from the pitch to the parent's view.
    // It also wakes the root, so a new carried body wakes its carrier.
    SetPosition(body.Key, definition.Position);
    SetRotation(body.Key, definition.Rotation);
}

void PhysicsWorld::Remove(int key)
{
    std::vector<Body>& bodies = _state._bodies;
    const int parent = static_cast<int>(&At(key) - bodies.data());
    // Keys are collected first, because each removal changes the list and its places; the
    // recursion takes whole chains along.
    std::vector<int> carried;
    for (const Body& body : bodies)
        if (body.Parent == parent)
            carried.push_back(body.Key);
    for (const int child : carried)
        Remove(child);
    // The place is looked up anew, since carried bodies with lower keys may have gone from before
    // it. Nobody left has this body as parent or root.
    const int index = static_cast<int>(&At(key) - bodies.data());
    bodies.erase(bodies.begin() + index);
    ShiftPlaces(index, -1);
    std::erase_if(_state._touches,
        [&](const Touch& touch) { return touch.Bodies[0] == key || touch.Bodies[1] == key; });
}

// Keeps parents and roots right when a body comes or goes.
void PhysicsWorld::ShiftPlaces(int from, int by)
{
    _haveBodiesChanged = true;
    for (Body& body : _state._bodies) {
        // kNoBody is -1 and stays as it is, because from is at least 0.
        if (body.Parent >= from)
            body.Parent += by;
        if (body.Root >= from)
            body.Root += by;
    }
}

// A binary search, so the list must stay sorted by key. The pointer holds until a body is added or
// removed.
const PhysicsWorld::Body* PhysicsWorld::Find(int key) const
{
    const std::vector<Body>& bodies = _state._bodies;
    const auto found = std::lower_bound(
        bodies.begin(), bodies.end(), key, [](const Body& body, int wanted) { return body.Key < wanted; });
    return found != bodies.end() && found->Key == key ? &*found : nullptr;
}

const PhysicsWorld::Body& PhysicsWorld::At(int key) const
{
    const Body* body = Find(key);
    if (!body)
        throw ArgumentError("there is no body " + std::to_string(key));
    return *body;
}

uint32_t PhysicsWorld::LayerOf(const std::string& name) const
{
    const auto layer = _configuration.Layers.find(name);
    if (layer == _configuration.Layers.end())
        throw ArgumentError("there is no layer " + name);
    return static_cast<uint32_t>(std::distance(_configuration.Layers.begin(), layer));
}

PlacedShape PhysicsWorld::Placed(const Body& body) const
{
    PlacedShape placed{body.Outline, body.Position, body.Rotation};
    // Each turn takes the shape from one parent's view to the next. With a parent at (10, 0)
    // turned by 90 degrees, a child at (0, 2) stands at (12, 0).
    for (int i = body.Parent; i != kNoBody; i = _state._bodies[i].Parent) {
        const Body& parent = _state._bodies[i];
        // Most carried shapes lie in the middle of their carrier and are not turned against it.
        if (placed.Position != FixedVector2())
            placed.Position = parent.Rotation.ToWorld(placed.Position);
        placed.Position += parent.Position;
        const bool isTurned = placed.Rotation.Sin != 0 || placed.Rotation.Cos != 1;
        placed.Rotation = isTurned ? parent.Rotation + placed.Rotation : parent.Rotation;
    }
    return placed;
}

FixedVector2 PhysicsWorld::Position(int body) const { return Placed(At(body)).Position; }

Fixed PhysicsWorld::Rotation(int key) const
{
    const Body& body = At(key);
    Fixed degrees = body.Degrees;
    // Angles are added without wrapping: 350 degrees on a parent at 20 give 370.
    for (int i = body.Parent; i != kNoBody; i = _state._bodies[i].Parent)
        degrees += _state._bodies[i].Degrees;
    return degrees;
}

int PhysicsWorld::Parent(int body) const
{
    const int parent = At(body).Parent;
    return parent == kNoBody ? kNoBody : _state._bodies[parent].Key;
}

void PhysicsWorld::SetPosition(int key, FixedVector2 position)
{
    Body& body = At(key);
    if (body.Parent != kNoBody) {
        const PlacedShape parent = Placed(_state._bodies[body.Parent]);
        // The reverse of Placed: under a parent at (10, 0) turned by 90 degrees, (12, 0) is stored
        // as (0, 2).
        position = parent.Rotation.ToLocal(position - parent.Position);
    }
    body.Position = position;
    Wake(key);
    EndBrokenTouches(body);
}

void PhysicsWorld::SetRotation(int key, Fixed degrees)
{
    Body& body = At(key);
    // Rotation holds the sine and cosine of Degrees, so the two must change together.
    body.Degrees = body.Parent == kNoBody ? degrees : degrees - Rotation(_state._bodies[body.Parent].Key);
    body.Rotation = FixedRotation::FromDegrees(body.Degrees);
}

void PhysicsWorld::SetVelocity(int key, FixedVector2 velocity)
{
    // On a carried body this sets the speed of its carrier, and with it of all that the carrier
    // bears.
    RootOf(key).Velocity = velocity;
    if (velocity != FixedVector2())
        Wake(key);
}

void PhysicsWorld::SetAngularVelocity(int key, Fixed degreesPerSecond)
{
    RootOf(key).AngularVelocity = degreesPerSecond;
    if (degreesPerSecond != 0)
        Wake(key);
}

void PhysicsWorld::ApplyForce(int key, FixedVector2 force)
{
    Body& body = RootOf(key);
    if (body.Mass == 0)
        return;
    body.Force += force;
    Wake(key);
}

void PhysicsWorld::ApplyImpulse(int key, FixedVector2 impulse)
{
    Body& body = RootOf(key);
    // A body without mass stands still. Dividing by its mass would give the highest speed there
    // is.
    if (body.Mass == 0)
        return;
    body.Velocity += impulse / body.Mass;
    Wake(key);
}

void PhysicsWorld::ResetDynamics(int key)
{
    Body& body = RootOf(key);
    body.Velocity = body.Force = {};
    body.AngularVelocity = 0;
}

void PhysicsWorld::Wake(int key)
{
    Body& body = RootOf(key);
    body.IsAwake = true;
    // The count of slow steps starts over, so the body does not fall asleep again at once.
    body.SlowSteps = 0;
}

void PhysicsWorld::SetLayer(int key, const std::string& layer)
{
    Body& body = At(key);
    body.Layer = LayerOf(layer);
    EndBrokenTouches(body);
}

void PhysicsWorld::SetOutline(int key, const Shape& outline)
{
    Body& body = At(key);
    body.Outline = outline;
    EndBrokenTouches(body);
}

void PhysicsWorld::Disable(int key)
{
    Body& body = At(key);
    body.IsDisabled = true;
    EndBrokenTouches(body);
}

// A touch that Disable marked as over stays marked.
void PhysicsWorld::Enable(int key) { At(key).IsDisabled = false; }

// Who could not touch for a moment enters anew. Without this, a ball that is taken and passed on between two
// steps would never enter the next footballer, nor one that is laid before the footballer whom it last
// touched.
void PhysicsWorld::EndBrokenTouches(const Body& moved)
{
    for (Touch& touch : _state._touches) {
        const Body &first = At(touch.Bodies[0]), &second = At(touch.Bodies[1]);
        // Everything under the same root is checked, since it moves along. The mark is only ever
        // added here, so coming back before the next step does not remove it. MayMeet goes first
        // and spares the costlier shape test.
        if (first.Root == moved.Root || second.Root == moved.Root)
            touch.IsOver |= !MayMeet(first, second) || !Overlaps(Placed(first), Placed(second));
    }
}

bool PhysicsWorld::MayMeet(const Body& a, const Body& b) const
{
    const auto& bodies = _state._bodies;
    // Parts of one root never meet, so a carrier does not collide with what it carries. Mass is
    // asked of the roots, as they are what moves: at least one of them must be able to.
    return (_meets[a.Layer] >> b.Layer & 1) && a.Root != b.Root && !a.IsDisabled && !b.IsDisabled
        && a.Outline.Kind != ShapeKind::None && b.Outline.Kind != ShapeKind::None
        && (bodies[a.Root].Mass != 0 || bodies[b.Root].Mass != 0);
}

bool PhysicsWorld::ContainsPoint(int body, FixedVector2 point) const
{
    return Contains(Placed(At(body)), point);
}

std::vector<BodyHit> PhysicsWorld::RaycastAll(FixedVector2 from, FixedVector2 direction, Fixed length) const
{
    // With a direction of length 1, distances along the ray are in units of the pitch.
    const FixedVector2 unit = Normalized(direction);
    std::vector<BodyHit> hits;
    for (const Body& body : _state._bodies) {
        if (body.IsDisabled)
            continue;
        if (const std::optional<Fixed> distance = CastRay(Placed(body), from, unit, length))
            hits.push_back({body.Key, *distance, from + unit * *distance});
    }
    // The bodies were walked by key, and a stable sort keeps that order among equal distances;
    // std::sort would leave it open.
    std::stable_sort(
        hits.begin(), hits.end(), [](const BodyHit& a, const BodyHit& b) { return a.Distance < b.Distance; });
    return hits;
}

void PhysicsWorld::Restore(const State& state)
{
    // Bodies hold places in _tags, which is no part of the state, so a state from another world
    // could show wrong tags.
    _state = state;
    _haveBodiesChanged = true;
    // Puts the mark behind the last contact, so that none from the state just left still counts as
    // waiting.
    _told = _contacts.size();
}

uint64_t PhysicsWorld::Hash() const
{
    Hasher hasher;
    for (const Body& body : _state._bodies) {
        hasher.Add(static_cast<uint64_t>(body.Key));
        // Packs three fields into one number: layer 3, awake and enabled, gives 14.
        hasher.Add(body.Layer << 2 | body.IsAwake << 1 | body.IsDisabled);
        hasher.Add(static_cast<uint64_t>(body.SlowSteps));
        hasher.Add(body.Outline.HalfSize);
        hasher.Add(body.Position);
        hasher.Add(body.Degrees);
        hasher.Add(body.Velocity);
        hasher.Add(body.AngularVelocity);
        hasher.Add(body.Force);
    }
    for (const Touch& touch : _state._touches) {
        // The lower key fills the high half: keys 1 and 2 give 4294967298.
        hasher.Add(static_cast<uint64_t>(touch.Bodies[0]) << 32 | static_cast<uint32_t>(touch.Bodies[1]));
        hasher.Add(touch.IsOver);
    }
    return hasher.Hash();
}

void PhysicsWorld::Draw(const std::function<void(const BodyOutline&)>& draw) const
{
    constexpr int kCircleCorners = 16;
    std::vector<FixedVector2> corners;
    for (const Body& body : _state._bodies) {
        const PlacedShape shape = Placed(body);
        const FixedVector2 half = body.Outline.HalfSize;
        corners.clear();
        if (body.Outline.Kind == ShapeKind::Box)
            corners = {half, {half.X, -half.Y}, -half, {-half.X, half.Y}};
        else if (body.Outline.Kind == ShapeKind::Circle)
            for (int i = 0; i < kCircleCorners; ++i)
                corners.push_back(
                    FixedRotation::FromDegrees(Fixed(360 * i) / kCircleCorners).Forward() * half.X);
        for (FixedVector2& corner : corners)
            corner = shape.Position + shape.Rotation.ToWorld(corner);
        // The outline only views corners, which the next body overwrites, so the callback must
        // copy what it wants to keep.
        draw({body.Key, corners, body.IsTrigger, _state._bodies[body.Root].IsAwake, body.IsDisabled});
    }
}

}
