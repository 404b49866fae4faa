#include "park/ParkSimulator.h"

#include "core/ApplicationMessages.h"
#include "core/InitializableService.h"
#include "core/ParkMessage.h"
#include "core/Updater.h"
#include "engine/base/Calendar.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "model/tasks/TaskRules.h"
#include "net/Changes.h"
#include "net/ServerMessages.h"
#include "park/InstanceManager.h"
#include "park/ParkManager.h"
#include "world/EntityMessages.h"
#include "world/GameEntity.h"

#include <algorithm>
#include <deque>
#include <vector>

namespace park {
namespace {

constexpr float kGameTickSeconds = 3;
constexpr float kServerTickSeconds = 60;
constexpr int WORKTICKS = 1; // The server ticks of one round of work.
constexpr int kOfflineSeconds = 120;
constexpr int64_t kLongestAbsence = 24 * 60 * 60; // seconds

class Simulator final : public ParkSimulator, public core::InitializableService, public core::IUpdatable {
public:
    Simulator(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : _bus(bus)
        , _changes(changes)
    {
    }

    void RegisterSimulationListener(ISimulationListener& listener) override
    {
        if (!IsRegistered(listener))
            _simulationListeners.push_back(listener);
    }
    void DeregisterSimulationListener(ISimulationListener& listener) override
    {
        std::erase(_simulationListeners, Listener(listener));
    }
    ParkState& GetCurrentParkState() override { return _mainParkState; }
    void UpdateParkState(const ParkState& state) override
    {
        ForEachListener([&](ISimulationListener& listener) { listener.AdvanceSimulation(state); });
    }
    float TimeSinceLastTick() const override { return _simTickDelta; }

    void WhenAnswered(std::function<void()> action) override
    {
        _waitingActions.push_back(std::move(action));
        RunWaitingActions();
    }
    void ExpectAnswer() override { ++_unanswered; }
    void NoteAnswer() override
    {
        --_unanswered;
        RunWaitingActions();
    }

    int PriorityNum() const override { return 2; }
    void SetUpdater(core::Service<core::IUpdater> updater) override { updater->AddUpdatable(*this); }
    bool OnFixedUpdate(float) override { return true; }

    bool TimedUpdate(float dtime) override
    {
        if (!_allInitialized || !_parkHandled || _simTickPaused || MatchRunning)
            return true;
        _gameTickDelta += dtime;
        _simTickDelta += dtime;
        if (_gameTickDelta >= kGameTickSeconds) {
            _gameTickDelta -= kGameTickSeconds;
            ForEachListener([](ISimulationListener& listener) { listener.UpdateSimulation(); });
            _bus->Publish(GameTickMessage{this});
        }
        if (_simTickDelta >= kServerTickSeconds)
            RefreshMainParkSimulation();
        return true;
    }

private:
    using Listener = core::Service<ISimulationListener>;

    void InitializeSelf() override
    {
        On<world::EntitiesAddedMessage>([this](auto& message) {
            ForModulesOf(message.Entities, &Simulator::RegisterSimulationListener);
        });
        On<world::EntitiesRemovedMessage>([this](auto& message) {
            ForModulesOf(message.Entities, &Simulator::DeregisterSimulationListener);
        });
        On<core::GameResumedMessage>([this](auto&) { _simTickDelta = kServerTickSeconds; });
        On<net::ServerTimeOutMessage>(
            [this](auto& message) { _simTickPaused = !message.ConnectionEstablished; });
        On<core::ParkMessage>([this](auto& message) {
            if (_parkHandled)
                return;
            _mainParkState.LastSimUpdate = message.Park->last_sim_update;
            _mainParkState.LastSimTick = message.Park->last_sim_tick;
        });
        On<core::AllInitializedMessage>([this](auto&) { OnStartSignal(_allInitialized); });
        On<CompleteParkHandledMessage>([this](auto&) { OnStartSignal(_parkHandled); });
        On<ParkSwitchStartedMessage>([this](auto&) { _switching = true; });
        On<ParkSwitchedMessage>([this](auto&) { _switching = false; });
        IsInitializedSelf = true;
    }

    void DeInitializeSelf() override
    {
        _allInitialized = _parkHandled = _switching = false;
        _gameTickDelta = _simTickDelta = 0;
    }

    void OnStartSignal(bool& signal)
    {
        if (!std::exchange(signal, true) && _allInitialized && _parkHandled)
            RefreshMainParkSimulation();
    }

    void RefreshMainParkSimulation()
    {
        if (_switching)
            return;
        _simTickDelta = 0;
        const int64_t now =
            engine::Clock::Current().UnixMilliseconds() - core::Clocks::ClientServerTimeDiff.count();
        const int64_t last = _mainParkState.LastSimUpdate.UnixMilliseconds;
        const int absent = static_cast<int>(std::clamp<int64_t>((now - last) / 1000, 0, kLongestAbsence));
        const engine::CalendarTime today = engine::ToUtc(now), before = engine::ToUtc(last);
        ParkState& state = _mainParkState;
        state.LastSimUpdate = {now};
        state.NewDay = today.Day != before.Day || today.Month != before.Month;
        state.WasOffline = absent > kOfflineSeconds;
        state.LastSimTick =
            state.WasOffline || state.LastSimTick >= WORKTICKS - 1 ? 0 : state.LastSimTick + 1;
        state.SetData({});
        ExpectAnswer();
        _changes->Make(
            UpdateParkSimulationCommand{absent, now / 1000}, net::IChanges::Send::Now,
            [this, statistics = _changes->Club().User->Statistics](auto& result) {
                engine::Guard([&] { OnAnswer(result.data, statistics); });
                NoteAnswer();
            },
            [this](auto& result) {
                net::LogRefusal(result);
                NoteAnswer();
            },
            net::IChanges::Kind::Hint);
        UpdateParkState(state);
        _bus->Publish(SimTickMessage{this, _mainParkState});
    }

    void OnAnswer(const engine::JsonText& data, const std::map<std::string, float>& statisticsAtTick)
    {
        if (data.Text.empty() || data.Text == "null")
            return;
        const auto answer = engine::FromJson<ParkSimulationResponse>(data.Text);
        _changes->Adopt([&](model::Club& club) {
            if (answer.DayChanged)
                CountNewDay(club, statisticsAtTick);
            if (answer.CalendarAdvanced && answer.CalendarData)
                *club.User->RewardCalendar = *answer.CalendarData;
            tasks::AdoptOffers(club, {answer.NewDailyTasks, answer.DroppedTasks, answer.KeptTasks});
        });
        _bus->Publish(ParkBackendSimulationMessage{this, answer});
    }

    // An action may ask the server itself, and then the next one waits for that answer.
    void RunWaitingActions()
    {
        while (_unanswered == 0 && !_waitingActions.empty()) {
            const std::function<void()> action = std::move(_waitingActions.front());
            _waitingActions.pop_front();
            engine::Guard(action);
        }
    }

    bool IsRegistered(ISimulationListener& listener) const
    {
        return std::ranges::count(_simulationListeners, Listener(listener)) > 0;
    }

    template <class Call>
    void ForEachListener(Call call)
    {
        for (const Listener& listener : std::vector(_simulationListeners)) {
            if (IsRegistered(*listener))
                call(*listener);
        }
    }

    void ForModulesOf(const world::Entities& entities, void (Simulator::*call)(ISimulationListener&))
    {
        for (const auto& entity : entities) {
            if (entity)
                entity->ForEachModule<ISimulationListener>([&](auto& listener) { (this->*call)(listener); });
        }
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    ParkState _mainParkState;
    std::vector<Listener> _simulationListeners;
    int _unanswered = 0;
    std::deque<std::function<void()>> _waitingActions;
    float _gameTickDelta = 0, _simTickDelta = 0; // seconds since the last tick
    bool _allInitialized = false, _parkHandled = false;
    bool _simTickPaused = false, _switching = false;
};

}

std::unique_ptr<ParkSimulator> MakeParkSimulator(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<Simulator>(bus, changes);
}

}
