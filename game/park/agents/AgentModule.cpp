#include "park/agents/AgentModule.h"

#include "animation/AnimationRepository.h"
#include "core/measuring/Profiler.h"
#include "park/agents/AnimationModule.h"
#include "park/entities/GameObjectDefinition.h"
#include "world/GameEntity.h"

#include <utility>

namespace park {

void AgentModule::AddBehaviourJob(const Job& job, CurrentJobIs current)
{
    if (current == CurrentJobIs::Cancelled)
        CancelCurrentJob();
    _behaviourJobs.push_back(job);
}

void AgentModule::CancelCurrentJob()
{
    if (_currentJob)
        _currentJob->DoneForced = true;
}

void AgentModule::CancelPendingJobs()
{
    for (const Job& job : _behaviourJobs)
        job->DoneForced = true;
    _behaviourJobs.clear();
}

void AgentModule::DropJobs()
{
    _currentJob = nullptr;
    _behaviourJobs.clear();
}

void AgentModule::WaitForInteraction(bool waiting)
{
    _waitingForInteraction = waiting;
    const auto job = engine::RefCast<IPausableBehaviourJob>(_currentJob);
    if (job && waiting)
        job->Pause(*Owner(), *_controller);
    else if (job)
        job->Resume(*Owner(), *_controller);
}

void AgentModule::SetOwner(engine::Handle<world::GameEntity> owner)
{
    IGameEntityModule::SetOwner(owner);
    _controller = owner ? owner->GetModule<AnimationModule>() : nullptr;
}

void AgentModule::OnEntityStateChanged(world::GameEntityState, world::GameEntityState newState)
{
    if (newState != world::GameEntityState::Placing)
        return;
    if (const Job job = std::exchange(_currentJob, nullptr))
        job->Stop(*Owner(), *_controller);
}

void AgentModule::Dispose()
{
    CancelCurrentJob();
    DropJobs();
}

void AgentModule::Advance()
{
    if (IsIdle())
        return;
    world::GameEntity& entity = *Owner();
    IAgentController& controller = *_controller;
    // The copies keep a job alive that drops itself through a callback.
    bool hasEnded = false;
    if (const Job job = _currentJob) {
        if (job->IsDone(entity, controller)) {
            job->Stop(entity, controller);
            hasEnded = std::exchange(_currentJob, nullptr) == job;
        } else {
            job->Update(entity, controller, kStepSeconds);
        }
    }
    if (!_currentJob && !_waitingForInteraction && !_behaviourJobs.empty()) {
        const Job next = _currentJob = _behaviourJobs.front();
        _behaviourJobs.pop_front();
        if (!std::exchange(next->JobStarted, true))
            next->Start(entity, controller);
    } else if (hasEnded) {
        _bus->Publish(AllJobsFinishedMessage{this, this});
    }
}

void AddAgentModules(world::GameEntity& entity, core::Service<core::IMessageBus> bus)
{
    const core::EnsuredService<animation::AnimationRepository> animations;
    const std::string actor = entity.GetModule<GameObjectDefinition>()->AnimationActor();
    entity.AddModule(engine::MakeRef<AnimationModule>(animations->GetConfig(actor)));
    entity.AddModule(engine::MakeRef<VisitorMotionModule>());
    entity.AddModule(engine::MakeRef<AgentModule>(bus));
}

AgentGroup::AgentGroup(const world::Entities& entities)
    : _agents(engine::MakeRef<std::vector<engine::Handle<AgentModule>>>())
{
    for (const auto& entity : entities) {
        const auto agent = entity ? entity->GetModule<AgentModule>() : nullptr;
        if (agent && !std::exchange(agent->_isInGroup, true))
            _agents->push_back(agent);
    }
}

AgentGroup::~AgentGroup()
{
    for (const auto& agent : *_agents) {
        if (agent)
            agent->_isInGroup = false;
    }
}

void AgentGroup::Step()
{
    const core::ProfilerScope measured("Agents");
    const auto agents = _agents;
    const auto acts = [](const engine::Handle<AgentModule>& agent) {
        return agent && !agent->HoldsPose && agent->Owner()
            && agent->Owner()->CurrentState() == world::GameEntityState::Default;
    };
    for (const auto& agent : *agents) {
        if (acts(agent))
            agent->Advance();
    }
    for (const auto& agent : *agents) {
        if (acts(agent))
            agent->_controller->Step();
    }
}

}
