#pragma once

#include "animation/AutoAnimationController.h"
#include "core/MessageBus.h"
#include "park_view/marks/ContextMenuMessages.h"
#include "world/EntityManager.h"
#include "world/EntityModules.h"

#include <algorithm>
#include <deque>
#include <map>
#include <span>
#include <string>
#include <vector>

namespace feedback {
class IAudioSource;
}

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

using JobQueue = std::deque<engine::Ref<IBehaviourJob>>;

// Decides what an agent does when he has no job.
class IAgentBehaviour {
public:
    virtual ~IAgentBehaviour() = default;

    // It may add jobs to the empty queue. `timePassed` is the seconds since the behaviours were last asked.
    virtual void FillQueue(
        JobQueue& animationJobs, world::GameEntity& owner, float timePassed, IAgentController& ctrl) = 0;
    virtual void ResetTime() { } // It is called after FillQueue has added a job.
};

// An agent's job has ended and no other has begun.
struct AllJobsFinishedMessage : core::MessageBase {
    engine::Handle<AgentModule> Agent;
};

enum class CurrentJobIs { Kept, Cancelled };

// Makes an entity act over time: it runs the entity's jobs one after the other, on the fixed step. When none
// is left it asks the behaviours of its state for more, in their order. The entity needs an AnimationModule
// before this one.
class AgentModule final : public world::IGameEntityModule,
                          public world::IGameEntityStateListener,
                          public park_view::IContextMenuVisibilityHandler {
public:
    using Job = engine::Ref<IBehaviourJob>;
    using BehaviourList = std::vector<engine::Ref<IAgentBehaviour>>;

    static constexpr const char* STATE_DEFAULT = "default";

    explicit AgentModule(core::Service<core::IMessageBus> bus)
        : _bus(bus)
    {
    }

    bool HoldsPose = false; // While it is set, his jobs, his animations and his figure stand still.
    engine::Handle<feedback::IAudioSource> SoundSource; // Without one, a default source plays his sounds.

    // Another state cancels the current job. It throws for a state that was never given a behaviour.
    void SetState(const std::string& state);
    const std::string& State() const { return _state; }
    void AddBehaviour(
        const engine::Ref<IAgentBehaviour>& behaviour, const std::string& state = STATE_DEFAULT);
    BehaviourList Behaviours() const; // Returns those of the current state.
    // Returns the first behaviour of that class in the current state, or an empty Ref.
    template <class T>
    engine::Ref<T> GetBehaviour() const
    {
        for (const auto& behaviour : Behaviours()) {
            if (const auto found = engine::RefCast<T>(behaviour))
                return found;
        }
        return {};
    }

    void AddBehaviourJob(const Job& job, CurrentJobIs current = CurrentJobIs::Kept);
    void CancelCurrentJob(); // It ends in the next step.
    void CancelPendingJobs(); // They are neither started nor stopped.
    // Forgets all jobs at once, without stopping them, without callbacks and without a message.
    void DropJobs();

    bool HasActiveJob() const { return static_cast<bool>(_currentJob); }
    bool IsIdle() const { return !_currentJob && _behaviourJobs.empty(); }
    const Job& CurrentJob() const { return _currentJob; }
    const JobQueue& BehaviourJobs() const { return _behaviourJobs; } // those that wait
    // Returns whether the current job or one that waits is of that class or of a derived one.
    template <class T>
    bool ContainsJob() const
    {
        const auto isOne = [](const Job& job) { return dynamic_cast<const T*>(job.Get()) != nullptr; };
        return isOne(_currentJob) || std::ranges::any_of(_behaviourJobs, isOne);
    }

    // While the agent waits, his current job is paused and no other starts.
    void WaitForInteraction(bool waiting);
    void PauseCurrentJob();
    void ResumeCurrentJob();

    void PlaySound(const std::string& soundName) const;
    void PlaySounds(std::span<const char* const> soundNames) const; // It plays any one of them.

    // An agent with behaviours waits while his menu is open, and they give him no new job. A footballer goes
    // on, because the other side of his match does not know of the menu.
    void OnContextMenuPreOpen() override { NoteMenu(true); }
    void OnContextMenuOpened() override { }
    void OnContextMenuClosed() override { NoteMenu(false); }

    void SetOwner(engine::Handle<world::GameEntity> owner) override;
    void OnEntityStateChanged(world::GameEntityState oldState, world::GameEntityState newState) override;
    void Dispose() override;

private:
    friend class AgentGroup;

    void Advance();
    void AskBehaviours();
    void NoteMenu(bool isOpen);
    void TellOwner(const BehaviourList& behaviours) const;

    core::Service<core::IMessageBus> _bus;
    engine::Handle<AnimationModule> _controller;
    JobQueue _behaviourJobs;
    Job _currentJob;
    bool _waitingForInteraction = false;
    bool _isInGroup = false;
    bool _isMenuOpen = false;
    float _passedTime = 0; // seconds since the behaviours were last asked
    std::map<std::string, BehaviourList> _behaviours; // by state
    std::string _state = STATE_DEFAULT;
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
