#pragma once

#include "engine/base/Event.h"
#include "engine/scene/ActiveList.h"

#include <glm/vec3.hpp>

#include <optional>
#include <string>
#include <vector>

namespace engine {

struct Ray {
    glm::vec3 Origin{0};
    glm::vec3 Direction{0, 0, 1}; // of length 1
};

class BoxCollider;

// A simple shape that pointers and triggers meet. What decides a match has shapes of its own.
class Collider : public ActiveList<Collider> {
public:
    glm::vec3 Centre{0}; // within the object

    // The distance to where the ray enters; none when it misses or starts inside.
    virtual std::optional<float> Meets(const Ray& ray) const = 0;
    virtual bool Overlaps(const BoxCollider& box) const = 0;

    static const Table kTable;
};

class BoxCollider : public Collider {
public:
    glm::vec3 Size{1};

    std::optional<float> Meets(const Ray& ray) const override;
    bool Overlaps(const BoxCollider& box) const override;

    // The middle and half of each edge, in world space.
    struct Place {
        glm::vec3 Middle;
        glm::vec3 Edges[3];
    };
    Place ToWorld() const;

    static const Table kTable;
};

class SphereCollider : public Collider {
public:
    float Radius = 0.5f;

    std::optional<float> Meets(const Ray& ray) const override;
    bool Overlaps(const BoxCollider& box) const override;

    static const Table kTable;
};

// A box that notices which colliders are in it. Rays pass through.
class TriggerBox : public BoxCollider {
public:
    Event<Collider&> Entered;
    Event<Collider*> Left; // null: it was destroyed or switched off inside

    std::vector<Collider*> Inside() const; // at this very moment, of all layers

    std::optional<float> Meets(const Ray&) const override { return {}; }
    void Disabled() override;
    void LateUpdate(float) override;

    static const Table kTable;

private:
    std::vector<Handle<Collider>> _inside;
};

struct RayHit {
    Handle<Collider> Met;
    float Distance = 0;
    glm::vec3 Point{0};
};

// What the ray meets on these layers, nearest first; all layers when none is named.
std::vector<RayHit> RaycastAll(const Ray& ray, const std::vector<std::string>& layers = {});
std::optional<RayHit> Raycast(const Ray& ray, const std::vector<std::string>& layers = {});

// Where it meets the level plane of that height, in front of its origin.
std::optional<glm::vec3> MeetGround(const Ray& ray, float height = 0);

}
