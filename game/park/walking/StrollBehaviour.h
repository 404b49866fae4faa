#pragma once

#include "park/agents/AgentModule.h"
#include "park/paths/PathManager.h"

namespace park {

// Walks an agent into a neighbouring rectangle. He turns back only when no other way is left.
class StrollBehaviour final : public IAgentBehaviour {
public:
    explicit StrollBehaviour(PathManager& pathManager)
        : _pathManager(&pathManager)
    {
    }

    void FillQueue(JobQueue& animationJobs, world::GameEntity& owner, float, IAgentController&) override;

private:
    static engine::Handle<NavRect> GetNextGoal(const NavRect& own, const glm::vec3& forward); // or null

    engine::Handle<PathManager> _pathManager;
};

}
