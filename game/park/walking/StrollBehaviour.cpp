#include "park/walking/StrollBehaviour.h"

#include "core/Collections.h"
#include "park/walking/PathJobs.h"
#include "world/GameEntity.h"

#include <glm/geometric.hpp>

#include <random>

namespace park {
namespace {

constexpr int kFirstRow = 16; // Nobody strolls into a rectangle that begins before it.
constexpr float kBackwards = -0.5f; // The cosine below which a way leads back.

bool TossCoin() { return std::bernoulli_distribution()(core::CosmeticRandom()); }

}

void StrollBehaviour::FillQueue(JobQueue& animationJobs, world::GameEntity& owner, float, IAgentController&)
{
    const engine::Handle<NavRect> own = _pathManager->GetNavRectContainingCell(owner.Spatial->Cell());
    if (!own || !animationJobs.empty())
        return;
    if (const auto goal = GetNextGoal(*own, owner.GetModule<WalkerModule>()->Forward())) {
        for (const glm::vec3& point : WayInto(*own, *goal))
            animationJobs.push_back(engine::MakeRef<MoveToJob>(point, MoveSpeed::Walk));
    }
}

engine::Handle<NavRect> StrollBehaviour::GetNextGoal(const NavRect& own, const glm::vec3& forward)
{
    engine::Handle<NavRect> best;
    float bestDot = -1;
    for (const engine::Handle<NavRect>& neighbour : own.GetNeighbours()) {
        if (neighbour->Area().Y < kFirstRow)
            continue;
        const glm::vec3 way = neighbour->Position() - own.Position();
        const float dot = glm::dot(glm::normalize(glm::vec3(way.x, 0, way.y)), forward);
        if (bestDot < kBackwards || (dot >= kBackwards && TossCoin())
            || (!best->StrollingArea && neighbour->StrollingArea)) {
            best = neighbour;
            bestDot = dot;
        }
    }
    return best;
}

}
