#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Vectors.h"

#include <span>
#include <vector>

namespace engine {
class Clip;
}

namespace animation {

class IPathNode {
public:
    virtual ~IPathNode() = default;
    virtual float Distance(const glm::vec3& position) const = 0;
    virtual glm::vec3 TargetPosition() const = 0;
    virtual void SetTargetPosition(const glm::vec3& position) = 0;
};

struct WalkNode final : IPathNode {
    explicit WalkNode(const glm::vec3& position)
        : Position(position)
    {
    }

    glm::vec3 Position;

    float Distance(const glm::vec3& position) const override;
    glm::vec3 TargetPosition() const override { return Position; }
    void SetTargetPosition(const glm::vec3& position) override { Position = position; }
};

struct TeleportNode final : IPathNode {
    glm::vec3 FromPosition{0}, ToPosition{0};

    float Distance(const glm::vec3& position) const override; // to the nearer end
    glm::vec3 TargetPosition() const override { return ToPosition; }
    void SetTargetPosition(const glm::vec3& position) override { ToPosition = position; }
};

// A clip that is played on the way. It has no place of its own, so it stands at the origin.
struct AnimationNode final : IPathNode {
    engine::Ref<engine::Clip> Clip;

    glm::vec3 AnimoPosition() const { return glm::vec3(0); }
    glm::quat AnimoRotation() const { return {1, 0, 0, 0}; }

    float Distance(const glm::vec3& position) const override;
    glm::vec3 TargetPosition() const override { return AnimoPosition(); }
    void SetTargetPosition(const glm::vec3&) override { }
};

// The way of an actor through the world.
struct Path {
    std::vector<engine::Ref<IPathNode>> Nodes;

    static Path Create(std::span<const glm::vec3> positions);

    // Each adds a WalkNode, unless the path ends within 0.05 of that place already.
    void JoinFront(const glm::vec3& start);
    void JoinBack(const glm::vec3& target);

    float Length() const; // Heights do not count.
    // Returns the node after this one, or null when it is the last or not in the path.
    engine::Ref<IPathNode> GetNext(const TeleportNode& node) const;
};

}
