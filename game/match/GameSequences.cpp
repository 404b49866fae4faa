#include "match/GameSequences.h"

#include "app/Sequencer.h"
#include "core/CoroutineStarter.h"
#include "match/GamePieces.h"
#include "match/pieces/FootballerJobs.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "match/pieces/PlayerDataProvider.h"
#include "park/agents/BehaviourJobs.h"
#include "park_view/LevelLoader.h"
#include "park_view/camera/SequencerStateChangeCamera.h"
#include "ui/LoadingScreenMessages.h"
#include "ui/Navigator.h"
#include "ui/over_world/ScreenFader.h"

namespace match {
namespace {

using State = engine::Ref<app::AbstractSequencerState>;

// Does one thing and is done.
class SequencerStateCall final : public app::AbstractSequencerState {
public:
    explicit SequencerStateCall(std::function<void()> work)
        : _work(std::move(work))
    {
    }

    void Process() override
    {
        _work();
        Done();
    }

private:
    std::function<void()> _work;
};

// Waits until a flag of the turn is clear.
class SequencerStateWaitForTurnFlag final : public app::AbstractSequencerState {
public:
    SequencerStateWaitForTurnFlag(const Game& game, TurnFlags flag)
        : _game(game)
        , _flag(flag)
    {
    }

    void Process() override { Step(); }
    void Step() override
    {
        if (!_game.HasFlag(_flag))
            Done();
    }

private:
    const Game& _game;
    TurnFlags _flag;
};

// A level that cannot be loaded is logged by its routine, and the match is played without it.
class SequencerStateLoadLevel final : public app::AbstractSequencerState {
public:
    SequencerStateLoadLevel(std::string name, core::Service<park_view::ILevelLoader> levels,
        core::Service<core::ICoroutineStarter> routines)
        : _name(std::move(name))
        , _levels(levels)
        , _routines(routines)
    {
    }

    void Process() override
    {
        if (_levels)
            _loading = _routines->StartCoroutine(_levels->Load(_name));
        Step();
    }
    void Step() override
    {
        if (!_loading.IsRunning())
            Done();
    }
    void DeInit() override { _loading.Stop(); }

private:
    std::string _name;
    core::Service<park_view::ILevelLoader> _levels;
    core::Service<core::ICoroutineStarter> _routines;
    engine::RoutineHandle _loading;
};

State Call(std::function<void()> work) { return engine::MakeRef<SequencerStateCall>(std::move(work)); }
State Wait(float seconds) { return engine::MakeRef<app::SequencerStateWait>(seconds); }
State BlendOut() { return engine::MakeRef<app::SequencerStateBlendOut>(); }
State BlendIn() { return engine::MakeRef<app::SequencerStateBlendIn>(); }
State WaitForRest(const Game& game)
{
    return engine::MakeRef<SequencerStateWaitForTurnFlag>(game, TurnFlags::Executing);
}

}

GameSequences::GameSequences(Game& game, core::ServiceManager& services)
    : _game(game)
    , _levels(services.GetService<park_view::ILevelLoader>())
    , _routines(services.GetService<core::ICoroutineStarter>())
{
}

void GameSequences::RunStart(const StartStates& own, Callback onComplete)
{
    using park_view::MatchView;
    const MatchView side = _game.UserTeam().IsHomeTeam ? MatchView::Home : MatchView::Away;
    std::vector<State> states = own.BeforeLevel;
    states.push_back(Call([this] { ShowLoadingIndicator(true); }));
    states.push_back(engine::MakeRef<SequencerStateLoadLevel>("Vel", _levels, _routines));
    states.push_back(Call([this] { _game.Pieces().Create(); }));
    states.insert(states.end(), own.AfterPieces.begin(), own.AfterPieces.end());
    states.push_back(engine::MakeRef<park_view::SequencerStateChangeCamera>(
        _game.IsTutorial() ? MatchView::Tutorial : side, _game.Bus(),
        glm::vec2(PitchDimension.X, PitchDimension.Y),
        glm::vec2(PitchDimension.Width, PitchDimension.Height)));
    Run(std::move(states), "StartGame", std::move(onComplete));
}

void GameSequences::RunStartCompletion(Callback onComplete)
{
    Run(
        {
            BlendOut(),
            app::PublishState(ui::HideAllWindowsMessage{this}),
            Call([this] { ShowLoadingIndicator(false); }),
            BlendIn(),
            app::PublishState(ToggleGameUIMessage{this, true}),
        },
        "StartGame", std::move(onComplete));
}

void GameSequences::RunGoal(
    GameTeam& scoringTeam, engine::Handle<BasePlayerDataProvider> scorer, Callback onComplete)
{
    Run(
        {
            app::PublishState(GoalScoredMessage{this, _game.GetTeams()[!scoringTeam.IsHomeTeam]}),
            Call([=, this, &scoringTeam] { PlayGoalAnimation(scoringTeam, scorer); }),
            WaitForRest(_game),
            BlendOut(),
            Call([this, &scoringTeam] { _game.Pieces().ResetTeams(_game.OtherTeam(scoringTeam)); }),
            Wait(0.5f),
            BlendIn(),
        },
        "GoalConceded", std::move(onComplete));
}

void GameSequences::PlayGoalAnimation(
    const GameTeam& scoringTeam, engine::Handle<BasePlayerDataProvider> scorer) const
{
    for (const auto& player : _game.GetFootballers()) {
        if (player->IsGoalkeeper())
            continue;
        park::AgentModule& agent = player->PhysicsModule().Agent();
        if (player == scorer)
            agent.AddBehaviourJob(engine::MakeRef<SpecialCheerJob>(*player));
        agent.AddBehaviourJob(
            engine::MakeRef<park::ChangeVisualStateJob>(&player->Team() == &scoringTeam ? "cheer" : "angry"));
    }
}

void GameSequences::RunBallOut(GameTeam& throwingTeam, FixedVector2 position, Callback onComplete)
{
    Run(
        {
            WaitForRest(_game),
            BlendOut(),
            Call([=, this, &throwingTeam] { _game.Pieces().ThrowIn(throwingTeam, position); }),
            BlendIn(),
        },
        "BallOut", std::move(onComplete));
}

void GameSequences::Run(std::vector<State> states, std::string tag, Callback onComplete)
{
    const auto machine = _running = engine::MakeRef<app::SequenceMachine>(std::move(states), std::move(tag));
    machine->OnComplete = std::move(onComplete);
    machine->Run();
}

void GameSequences::Step()
{
    if (const auto machine = _running)
        machine->Step();
}

void GameSequences::Stop()
{
    ShowLoadingIndicator(false);
    const auto machine = std::exchange(_running, nullptr);
    if (!machine || !machine->IsRunning())
        return;
    machine->Reset();
    if (ui::ScreenFader::Instance)
        ui::ScreenFader::Instance->FadeToClear();
}

void GameSequences::ClearLevel()
{
    if (_levels)
        _levels->Clear();
}

void GameSequences::ShowLoadingIndicator(bool shown)
{
    if (std::exchange(_showsLoadingIndicator, shown) == shown)
        return;
    if (shown)
        _game.Bus().Publish(ui::ShowLoadingIndicatorMessage{this});
    else
        _game.Bus().Publish(ui::HideLoadingIndicatorMessage{this});
}

}
