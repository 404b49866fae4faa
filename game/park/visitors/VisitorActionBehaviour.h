#pragma once

#include "park/agents/AgentModule.h"
#include "park/paths/PathManager.h"

namespace park {

// Lets a visitor use a free spot of the rectangle on which he stands, each with its chance. Afterwards he
// takes none until he has entered another rectangle, or a spot with the chance 1 would hold him for ever.
class VisitorActionBehaviour final : public IAgentBehaviour {
public:
    explicit VisitorActionBehaviour(PathManager& pathManager)
        : _pathManager(&pathManager)
    {
    }

    void NoteAction() { _hasJustActed = true; } // He has used a spot that somebody else chose for him.

    void FillQueue(JobQueue& animationJobs, world::GameEntity& owner, float, IAgentController&) override;
    void ResetTime() override { NoteAction(); }

private:
    AgentModule::Job Visit(engine::Handle<IActionSpot> spot, world::GameEntity& owner) const;

    engine::Handle<PathManager> _pathManager;
    engine::Handle<NavRect> _actedIn; // where his last action ended, until he leaves it
    bool _hasJustActed = false;
};

}
