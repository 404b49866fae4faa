#pragma once

#include "park/agents/AgentModule.h"
#include "park/paths/PathManager.h"

namespace park {

// Returns any cell of the rectangle that is at least `margin` cells away from its edges, or the first that
// lies so far in when the rectangle is too small for that.
world::Cell RandomCellOf(const NavRect& rect, int margin);

// Puts an agent who stands on no path on the first tile of the park, and hides him while there is none. It
// never adds a job.
class StayOnPathBehaviour final : public IAgentBehaviour {
public:
    StayOnPathBehaviour(PathManager& pathManager, CurrentJobIs onReset)
        : _pathManager(&pathManager)
        , _onReset(onReset)
    {
    }

    void FillQueue(JobQueue&, world::GameEntity& owner, float, IAgentController&) override;

private:
    void PutOnPath(world::GameEntity& owner) const;

    engine::Handle<PathManager> _pathManager;
    CurrentJobIs _onReset;
};

}
