#pragma once

#include "park/agents/AgentModule.h"

#include <functional>
#include <string>

namespace park {

// Lets another actor play an animation, while the agent follows with his slave animation. The callback comes
// once: when that animation ends in any way, when the master is gone, or when the job is cancelled.
class SlaveAnimationJob final : public IBehaviourJob {
public:
    SlaveAnimationJob(std::string specialAnimation,
        engine::Handle<animation::AutoAnimationController> masterController, std::function<void()> callback,
        Begin begin);

    void Start(world::GameEntity& entity, IAgentController& controller) override;
    bool IsDone(world::GameEntity&, IAgentController&) override;
    void Stop(world::GameEntity&, IAgentController&) override { _following->End(); }

private:
    // The master's request shares it, and may outlive the job.
    struct Following {
        std::function<void()> Callback;
        engine::Handle<animation::AutoAnimationController> Follower{};
        bool HasEnded = false;

        void End();
    };

    std::string _animationName;
    engine::Handle<animation::AutoAnimationController> _masterController;
    Begin _begin;
    engine::Ref<Following> _following;
};

}
