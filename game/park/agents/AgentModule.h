#pragma once

#include "animation/AutoAnimationController.h"
#include "core/MessageBus.h"
#include "world/EntityManager.h"
#include "world/EntityModules.h"

#include <deque>
#include <string>
#include <vector>

namespace park {

class AgentModule;
class AnimationModule;

using animation::AnimationCompleteCallback;
using animation::AnimationResult;
using animation::Begin;
using animation::IBallFrameListener;
using animation::Transition;

inline constexpr float kStepSeconds = 0.02f;

// What a job asks of its agent's figure. It works with and without a model.
class IAgentController {
public:
    virtual ~IAgentController() = default;

    virtual animation::AutoAnimationController& AAC() = 0;
    void PlaySpecialAnimation(
        const std::string& animationName, AnimationCompleteCallback callback, Begin begin)
    {
        AAC().PlayAnimation(animationName, std::move(callback), begin);
    }
    void SetVisualState(const std::string& visualState, AnimationCompleteCallback callback = nullptr,
        Transition transition = Transition::Play)
    {
        AAC().SetVisualState(visualState, std::move(callback), transition);
    }
};

// One piece of an agent's work. It is started when it reaches the head of the queue. In each later step it is
// stopped and dropped if it is done, and updated if it is not.
class IBehaviourJob {
public:
    virtual ~IBehaviourJob() = default;

    bool DoneForced = false; // The job was cancelled.
    bool JobStarted = false;

    virtual void Start(world::GameEntity&, IAgentController&) { }
    virtual void Update(world::GameEntity&, IAgentController&, float /* seconds */) { }
    virtual bool IsDone(world::GameEntity& entity, IAgentController& controller) = 0;
    virtual void Stop(world::GameEntity&, IAgentController&) { }
};

class IPausableBehaviourJob {
public:
    virtual ~IPausableBehaviourJob() = default;
    virtual void Pause(world::GameEntity& entity, IAgentController& controller) = 0;
    virtual void Resume(world::GameEntity& entity, IAgentController& controller) = 0;
};

// An agent's job has ended and no other has begun.
struct AllJobsFinishedMessage : core::MessageBase {
    engine::Handle<AgentModule> Agent;
};

enum class CurrentJobIs { Kept, Cancelled };

// Makes an entity act over time: it runs the entity's jobs one after the other, on the fixed step. The entity
// needs an AnimationModule before this one.
class AgentModule final : public world::IGameEntityModule, public world::IGameEntityStateListener {
public:
    using Job = engine::Ref<IBehaviourJob>;

    explicit AgentModule(core::Service<core::IMessageBus> bus)
        : _bus(bus)
    {
    }

    bool HoldsPose = false; // While it is set, his jobs, his animations and his figure stand still.

    void AddBehaviourJob(const Job& job, CurrentJobIs current = CurrentJobIs::Kept);
    void CancelCurrentJob(); // It ends in the next step.
    void CancelPendingJobs(); // They are neither started nor stopped.
    // Forgets all jobs at once, without stopping them, without callbacks and without a message.
    void DropJobs();

    bool HasActiveJob() const { return static_cast<bool>(_currentJob); }
    bool IsIdle() const { return !_currentJob && _behaviourJobs.empty(); }
    const Job& CurrentJob() const { return _currentJob; }
    const std::deque<Job>& BehaviourJobs() const { return _behaviourJobs; } // those that wait

    // While the agent waits, his current job is paused and no other starts.
    void WaitForInteraction(bool waiting);

    void SetOwner(engine::Handle<world::GameEntity> owner) override;
    void OnEntityStateChanged(world::GameEntityState oldState, world::GameEntityState newState) override;
    void Dispose() override;

private:
    friend class AgentGroup;

    void Advance();

    core::Service<core::IMessageBus> _bus;
    engine::Handle<AnimationModule> _controller;
    std::deque<Job> _behaviourJobs;
    Job _currentJob;
    bool _waitingForInteraction = false;
    bool _isInGroup = false;
};

// Adds what makes an entity an agent: an AnimationModule with the animations of the entity's definition, a
// VisitorMotionModule and an AgentModule.
void AddAgentModules(world::GameEntity& entity, core::Service<core::IMessageBus> bus);

// Agents that are stepped together, in the order of their entities. An agent belongs to the first group that
// takes him for as long as that group lives: the renderer steps only those whom no match has taken.
class AgentGroup {
public:
    explicit AgentGroup(const world::Entities& entities); // Entities that are no agents are passed over.
    ~AgentGroup();
    AgentGroup(const AgentGroup&) = delete;
    AgentGroup& operator=(const AgentGroup&) = delete;

    // Runs one fixed step: the jobs of all agents, then the frames of their animations. A job or a callback
    // may destroy the group.
    void Step();

private:
    engine::Ref<std::vector<engine::Handle<AgentModule>>> _agents;
};

}
