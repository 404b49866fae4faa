#pragma once

#include "engine/scene/Component.h"
#include "park/spots/Claim.h"

#include <string>

namespace park {

class AgentModule;

// A spot in the model of an object. The agent steps to the seat, enters the state, and then plays the
// animation or stays for so many seconds; what is not set is left out.
class WorldActionSpot : public engine::Component, public IActionSpot {
public:
    std::string Animation;
    std::string State;
    float Seconds = 0;
    engine::Handle<engine::Object> ParentPosition; // He looks at its first collider, or else at its place.
    engine::Handle<engine::Object> Seat; // Where exactly he stands, however the object is turned.

    glm::vec3 WorldPos() const final;
    glm::vec3 OwnerPos() const final;
    glm::vec3 CalcInteractionPos(IAgentController&, world::GameEntity&) const override { return WorldPos(); }
    world::Cell Cell() const final;
    float Chance() const override { return 1; }
    bool MayInteract(const world::GameEntity&) const override;

    bool Occupied() const final { return _occupied; }
    void Occupy() final { _occupied = true; }
    void UnOccupy() final { _occupied = false; }
    void ExecuteAction(world::GameEntity& entity, std::function<void()> onDone) override;

    // While the claim lasts, the agent is the one who uses the spot. ExecuteAction makes this claim itself.
    [[nodiscard]] Claim Host(world::GameEntity& entity);
    // Sends away whoever uses the spot or waits for it, because its object moves or goes.
    virtual void CancelAllJobs();

    static const engine::Table kTable;

protected:
    // Gives the agent the jobs that follow his arrival. The last of them calls `onDone`.
    virtual void AddActionJobs(AgentModule& agent, std::function<void()> onDone);

private:
    engine::Handle<AgentModule> _guest;
    bool _occupied = false;
};

}
