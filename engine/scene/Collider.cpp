/*
 * Finds which active colliders a ray meets and which ones stand in a trigger box. Ray queries walk
 * over Collider::All() and ask each collider on the wanted layers through Meets. A TriggerBox
 * gathers what overlaps it in every LateUpdate and compares that with the handles kept from the
 * last time, from which its Entered and Left events follow. Boxes are handled as a middle and
 * three half edges in world space, so turning and scaling are already contained in them. Distances
 * are right only for rays whose direction has length 1.
 */
#include "engine/scene/Collider.h"

#include "engine/scene/Object.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {

const Table Collider::kTable = Describe<Collider, Component>("Collider", {{"Centre", &Collider::Centre}});
const Table BoxCollider::kTable =
    Describe<BoxCollider, Collider>("BoxCollider", {{"Size", &BoxCollider::Size}});
const Table SphereCollider::kTable =
    Describe<SphereCollider, Collider>("SphereCollider", {{"Radius", &SphereCollider::Radius}});
const Table TriggerBox::kTable = Describe<TriggerBox, BoxCollider>("TriggerBox");

BoxCollider::Place BoxCollider::ToWorld() const
{
    // The first three columns are the axes of the object with their scale: a size of 3 at scale 2
    // gives a half edge of length 3.
    const glm::mat4& toWorld = Transform().ToWorld();
    return {Transform().PointToWorld(Centre),
        {glm::vec3(toWorld[0]) * Size.x * 0.5f, glm::vec3(toWorld[1]) * Size.y * 0.5f,
            glm::vec3(toWorld[2]) * Size.z * 0.5f}};
}

std::optional<float> BoxCollider::Meets(const Ray& ray) const
{
    const Place place = ToWorld();
    const glm::vec3 way = place.Middle - ray.Origin;
    // Enter starts at 0 and has to rise above it, so a ray that starts inside gets no hit.
    float enter = 0, leave = std::numeric_limits<float>::max();
    for (const glm::vec3& edge : place.Edges) {
        const float half = glm::length(edge);
        // A side without length has no direction; the zero vector avoids a division by zero.
        const glm::vec3 axis = half > 0 ? edge / half : glm::vec3(0);
        const float middle = glm::dot(axis, way), speed = glm::dot(axis, ray.Direction);
        // Nearly parallel to these two faces: the ray runs between them or misses.
        if (std::abs(speed) < 1e-7f) {
            if (std::abs(middle) > half)
                return {};
            continue;
        }
        // Distances to the two faces, whose order depends on the sign of speed. With the middle 5
        // ahead and a half of 1 they are 4 and 6, so the ray enters at 4.
        const float a = (middle - half) / speed, b = (middle + half) / speed;
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    return enter > 0 && enter <= leave ? std::optional(enter) : std::nullopt;
}

// Two boxes are apart when one of 15 directions tells them apart: the edges of both and what is square to
// two.
bool BoxCollider::Overlaps(const BoxCollider& box) const
{
    const Place a = ToWorld(), b = box.ToWorld();
    const glm::vec3 way = b.Middle - a.Middle;
    const auto isApart = [&](const glm::vec3& axis) {
        float reach = 0;
        for (int i = 0; i < 3; ++i)
            reach += std::abs(glm::dot(a.Edges[i], axis)) + std::abs(glm::dot(b.Edges[i], axis));
        // The axis needs no length of 1, as it scales both sides alike. Parallel edges give a
        // cross product of zero, which tells nothing apart. Boxes that only touch count as
        // overlapping.
        return std::abs(glm::dot(way, axis)) > reach;
    };
    for (const glm::vec3& mine : a.Edges) {
        if (isApart(mine))
            return false;
        for (const glm::vec3& other : b.Edges) {
            if (isApart(other) || isApart(glm::cross(mine, other)))
                return false;
        }
    }
    return true;
}

namespace {

float WorldRadius(const SphereCollider& sphere)
{
    const glm::mat4& toWorld = sphere.Transform().ToWorld();
    // The greatest scale counts, so the shape remains a sphere: radius 0.5 at scale (1, 2, 1)
    // becomes 1.
    return sphere.Radius
        * std::max({glm::length(glm::vec3(toWorld[0])), glm::length(glm::vec3(toWorld[1])),
            glm::length(glm::vec3(toWorld[2]))});
}

bool IsOn(const Collider& collider, const std::vector<std::string>& layers)
{
    return layers.empty() || std::ranges::find(layers, collider.GetObject().Layer()) != layers.end();
}

}

std::optional<float> SphereCollider::Meets(const Ray& ray) const
{
    const glm::vec3 way = Transform().PointToWorld(Centre) - ray.Origin;
    const float radius = WorldRadius(*this), nearest = glm::dot(way, ray.Direction);
    // The square of half the chord, negative when the ray passes by. With the centre 5 straight
    // ahead and radius 1 it is 1, so the ray enters at 5 - 1 = 4.
    const float inside = radius * radius - (glm::dot(way, way) - nearest * nearest);
    const float enter = inside >= 0 ? nearest - std::sqrt(inside) : -1;
    // Zero or less covers a miss, a start inside and a sphere behind the ray.
    return enter > 0 ? std::optional(enter) : std::nullopt;
}

bool SphereCollider::Overlaps(const BoxCollider& box) const
{
    const BoxCollider::Place place = box.ToWorld();
    const glm::vec3 way = Transform().PointToWorld(Centre) - place.Middle;
    glm::vec3 nearest = place.Middle;
    for (const glm::vec3& edge : place.Edges) {
        const float square = glm::dot(edge, edge);
        // The quotient is 1 where the edge ends, so the clamp keeps the point within the box. An
        // edge of length 0 adds nothing and would divide by zero.
        if (square > 0)
            nearest += edge * std::clamp(glm::dot(way, edge) / square, -1.f, 1.f);
    }
    return glm::distance(place.Middle + way, nearest) <= WorldRadius(*this);
}

std::vector<Collider*> TriggerBox::Inside() const
{
    std::vector<Collider*> inside;
    for (Collider* collider : Collider::All()) {
        // Other trigger boxes are left out, so triggers do not notice each other.
        if (collider != this && !dynamic_cast<TriggerBox*>(collider) && collider->Overlaps(*this))
            inside.push_back(collider);
    }
    return inside;
}

void TriggerBox::LateUpdate(float)
{
    std::vector<Handle<Collider>> now;
    for (Collider* collider : Inside())
        now.emplace_back(collider);
    // The new list is stored before any event goes out, and the loops run over local copies. A
    // listener may therefore switch this box off, which empties _inside, without disturbing them.
    const std::vector<Handle<Collider>> before = std::exchange(_inside, now);
    for (const Handle<Collider>& collider : before) {
        if (std::ranges::find(now, collider) == now.end())
            Left(collider.Get());
    }
    for (const Handle<Collider>& collider : now) {
        // A listener called earlier in this update may have destroyed the collider, so the handle
        // is checked first.
        if (collider && std::ranges::find(before, collider) == before.end())
            Entered(*collider);
    }
}

void TriggerBox::Disabled()
{
    BoxCollider::Disabled();
    // Everything inside leaves at once. The list is emptied before the calls, so whatever is still
    // there when the box is enabled again enters anew.
    for (const Handle<Collider>& collider : std::exchange(_inside, {}))
        Left(collider.Get());
}

std::vector<RayHit> RaycastAll(const Ray& ray, const std::vector<std::string>& layers)
{
    std::vector<RayHit> hits;
    for (Collider* collider : Collider::All()) {
        if (!IsOn(*collider, layers))
            continue;
        if (const std::optional<float> distance = collider->Meets(ray))
            hits.push_back({collider, *distance, ray.Origin + ray.Direction * *distance});
    }
    // Hits at the same distance stay in the order in which their colliders were enabled, which
    // also decides what Raycast returns.
    std::ranges::stable_sort(hits, {}, &RayHit::Distance);
    return hits;
}

std::optional<RayHit> Raycast(const Ray& ray, const std::vector<std::string>& layers)
{
    const std::vector<RayHit> hits = RaycastAll(ray, layers);
    return hits.empty() ? std::nullopt : std::optional(hits.front());
}

std::optional<glm::vec3> MeetGround(const Ray& ray, float height)
{
    const float distance = (height - ray.Origin.y) / ray.Direction.y;
    // A level ray divides by zero and gives infinity, or NaN when it lies in the plane. The
    // negated comparison refuses NaN along with planes behind the origin. From height 10 with a
    // slope of -0.5 the ground is met at 20.
    if (!(distance >= 0) || std::isinf(distance))
        return {};
    return ray.Origin + ray.Direction * distance;
}

}
