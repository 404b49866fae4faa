#include "animation/actors/Path.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>

namespace animation {
namespace {

constexpr float kSamePlace = 0.05f;

}

float WalkNode::Distance(const glm::vec3& position) const { return glm::distance(position, Position); }

float TeleportNode::Distance(const glm::vec3& position) const
{
    return std::min(glm::distance(position, FromPosition), glm::distance(position, ToPosition));
}

float AnimationNode::Distance(const glm::vec3& position) const
{
    return glm::distance(position, AnimoPosition());
}

Path Path::Create(std::span<const glm::vec3> positions)
{
    Path path;
    for (const glm::vec3& position : positions)
        path.JoinBack(position);
    return path;
}

void Path::JoinFront(const glm::vec3& start)
{
    if (Nodes.empty() || Nodes.front()->Distance(start) > kSamePlace)
        Nodes.insert(Nodes.begin(), engine::MakeRef<WalkNode>(start));
}

void Path::JoinBack(const glm::vec3& target)
{
    if (Nodes.empty() || Nodes.back()->Distance(target) > kSamePlace)
        Nodes.push_back(engine::MakeRef<WalkNode>(target));
}

float Path::Length() const
{
    float length = 0;
    for (size_t i = 1; i < Nodes.size(); ++i) {
        const glm::vec3 way = Nodes[i]->TargetPosition() - Nodes[i - 1]->TargetPosition();
        length += std::hypot(way.x, way.z);
    }
    return length;
}

engine::Ref<IPathNode> Path::GetNext(const TeleportNode& node) const
{
    for (size_t i = 1; i < Nodes.size(); ++i) {
        if (Nodes[i - 1].Get() == &node)
            return Nodes[i];
    }
    return nullptr;
}

}
