#include "park/agents/AgentModule.h"

#include "core/measuring/Profiler.h"
#include "feedback/sound/SoundManager.h"
#include "park/agents/AnimationModule.h"
#include "world/GameEntity.h"

#include <utility>

namespace park {

void AgentModule::SetState(const std::string& state)
{
    if (state != STATE_DEFAULT && !_behaviours.contains(state))
        throw engine::Error("State: " + state + " not found!");
    if (std::exchange(_state, state) != state)
        CancelCurrentJob();
}

void AgentModule::AddBehaviour(const engine::Ref<IAgentBehaviour>& behaviour, const std::string& state)
{
    _behaviours[state].push_back(behaviour);
    TellOwner({behaviour});
}

AgentModule::BehaviourList AgentModule::Behaviours() const
{
    const auto found = _behaviours.find(_state);
    return found == _behaviours.end() ? BehaviourList() : found->second;
}

void AgentModule::TellOwner(const BehaviourList& behaviours) const
{
    for (const auto& behaviour : behaviours) {
        if (const auto module = engine::RefCast<world::IGameEntityModule>(behaviour))
            module->SetOwner(Owner());
    }
}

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
    if (waiting)
        PauseCurrentJob();
    else
        ResumeCurrentJob();
}

void AgentModule::PauseCurrentJob()
{
    if (const auto job = engine::RefCast<IPausableBehaviourJob>(_currentJob))
        job->Pause(*Owner(), *_controller);
}

void AgentModule::ResumeCurrentJob()
{
    if (const auto job = engine::RefCast<IPausableBehaviourJob>(_currentJob))
        job->Resume(*Owner(), *_controller);
}

void AgentModule::NoteMenu(bool isOpen)
{
    if (_behaviours.empty())
        return;
    _isMenuOpen = isOpen;
    WaitForInteraction(isOpen);
}

void AgentModule::PlaySound(const std::string& soundName) const
{
    core::EnsuredService<feedback::ISoundManager>()->PlaySound(soundName, {.Source = SoundSource});
}

void AgentModule::PlaySounds(std::span<const char* const> soundNames) const
{
    core::EnsuredService<feedback::ISoundManager>()->PlayRandomSound(soundNames, {.Source = SoundSource});
}

void AgentModule::SetOwner(engine::Handle<world::GameEntity> owner)
{
    IGameEntityModule::SetOwner(owner);
    _controller = owner ? owner->GetModule<AnimationModule>() : nullptr;
    TellOwner(Behaviours());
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
    _behaviours.clear();
}

void AgentModule::Advance()
{
    if (IsIdle() && _behaviours.empty())
        return;
    _passedTime += kStepSeconds;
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
    if (_currentJob)
        return;
    if (!_waitingForInteraction && !_behaviourJobs.empty()) {
        const Job next = _currentJob = _behaviourJobs.front();
        _behaviourJobs.pop_front();
        if (!std::exchange(next->JobStarted, true))
            next->Start(entity, controller);
        return;
    }
    if (!_waitingForInteraction && !_isMenuOpen)
        AskBehaviours();
    if (hasEnded)
        _bus->Publish(AllJobsFinishedMessage{this, this});
}

void AgentModule::AskBehaviours()
{
    const float passed = std::exchange(_passedTime, 0);
    for (const auto& behaviour : Behaviours()) {
        behaviour->FillQueue(_behaviourJobs, *Owner(), passed, *_controller);
        if (!_behaviourJobs.empty()) {
            behaviour->ResetTime();
            return;
        }
    }
}

void AddAgentModules(world::GameEntity& entity, core::Service<core::IMessageBus> bus)
{
    AddAnimationModule(entity, animation::Idles::OutsideDefaultState);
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
