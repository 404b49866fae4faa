#include "match/GameSimulator.h"

#include "engine/base/Log.h"
#include "match/Game.h"
#include "match/GamePresenter.h"
#include "match/GameXpManager.h"
#include "match/Tackle.h"
#include "match/actions/DebugBallInputMessage.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/FootballerJobs.h"
#include "match/pieces/GoalBehaviourModule.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "match/pieces/PlayerDataProvider.h"
#include "world/GameEntity.h"

#include <algorithm>

namespace match {
namespace {

using club::PlayerStat;
using match_flow::XpType;

constexpr int kMostClumpFixes = 3;
constexpr Fixed kClumpRadius = Fixed::Tenth * 11;
constexpr int kMostTurnsWithoutTouch = 2;
constexpr Fixed kDeepestDive = Fixed::Tenth * 22; // From the back of the goal.

template <class Job>
engine::Ref<Job> JobOf(const BasePlayerDataProvider& player)
{
    const park::AgentModule& agent = player.PhysicsModule().Agent();
    return engine::RefCast<Job>(
        agent.BehaviourJobs().empty() ? agent.CurrentJob() : agent.BehaviourJobs().back());
}

engine::Ref<BallInput> FirstKickOf(const Actions& home, const Actions& away)
{
    for (const Actions* side : {&home, &away}) {
        for (const engine::Ref<GameInput>& action : *side) {
            for (const engine::Ref<GameInput>& step : StepsOf(action)) {
                if (engine::Ref<BallInput> kick = engine::RefCast<BallInput>(step))
                    return kick;
            }
        }
    }
    return {};
}

// Returns the chance that a keeper catches a ball which passes him at that share of his reach.
Fixed CatchChance(int catching, Fixed shareOfReach, Fixed ballSpeed)
{
    const Fixed byPlace = std::max(Fixed::Hundredth * 5 * catching, 1 - shareOfReach);
    const Fixed speed = std::min<Fixed>(1, ballSpeed / (Fixed::Tenth * 235));
    const Fixed skill = Fixed(1 + catching) / 11;
    const Fixed bySpeed = speed <= Fixed::Tenth * 2 ? 1 : skill / (speed + skill);
    return (byPlace + bySpeed) / 2;
}

// Returns where a field player steps to who stands too near to another. The ball's holder stays.
std::optional<FixedVector2> WayOutOfClump(
    const BasePlayerDataProvider& player, const BasePlayerDataProvider& other, int sideOnSamePoint)
{
    const FixedVector2 apart = player.Position() - other.Position();
    if (player.HoldsBall() || ExactSquare(apart) >= ExactSquare(kClumpRadius))
        return {};
    const FixedVector2 away = apart == FixedVector2() ? FixedVector2{sideOnSamePoint, 0} : Normalized(apart);
    const Fixed factor = other.HoldsBall() ? Fixed::Hundredth * 125 : 1;
    const FixedVector2 target =
        player.Position() + away * (kClumpRadius - Length(apart) / 2) * factor * (Fixed::Tenth * 9);
    const BasePlayerBehaviourModule& behaviour = player.PhysicsModule();
    if (!behaviour.IsInPlayArea(target) || behaviour.IsInGoalArea(target))
        return {};
    return target;
}

}

GameSimulator::GameSimulator(Game& game)
    : _game(game)
{
}

GameSimulator::~GameSimulator() = default;

void GameSimulator::Init()
{
    _ball = _game.GetBall();
    for (const auto& entity : _game.GetEntities())
        _physicsListeners.push_back(entity->GetModule<PhysicsListenerModule>());
    _agents = std::make_unique<park::AgentGroup>(_game.GetEntities());
}

void GameSimulator::Deinit()
{
    if (!_agents)
        return;
    DropActions();
    _agents = nullptr;
    _game.Pitch().Silence();
    if (_ball)
        _ball->EndKick(); // A long kick must not stay in the air.
    // Pictures no longer stand between two steps.
    for (const auto& listener : std::exchange(_physicsListeners, {})) {
        if (listener)
            listener->RootPosition().BeginStep();
    }
}

void GameSimulator::SaveTurnStart() { _turnStart = _game.Pitch().World.Save(); }

void GameSimulator::RestoreTurnStart()
{
    for (const auto& player : _game.GetFootballers())
        player->PhysicsModule().Interrupt();
    _game.Pitch().World.Restore(_turnStart);
}

Actions GameSimulator::GetUserActions() const
{
    Actions actions;
    for (const auto& player : _game.GetEntitesForTeam(_game.UserTeam())) {
        if (player->GetInput())
            actions.push_back(player->GetInput());
    }
    return actions;
}

void GameSimulator::CalculateAndExecuteActions(const Actions& home, const Actions& away)
{
    for (const auto& player : _game.GetFootballers())
        player->RemoveInput();
    RestoreTurnStart();
    _steps = _clumpFixingIteration = 0;
    _looseBallAtStart.reset();
    if (!_game.GetPlayerWithBallPossession()) {
        // Whoever stands on a loose ball takes it now.
        _ball->RootPosition().ForgetContacts();
        _looseBallAtStart = _ball->Position();
    }
    _game.Bus().Publish(DebugBallInputMessage{this, FirstKickOf(home, away)});
    for (const Actions* side : {&home, &away}) {
        for (const engine::Ref<GameInput>& action : *side)
            action->Execute(nullptr);
    }
}

void GameSimulator::Step()
{
    if (!_agents)
        return;
    for (const auto& listener : _physicsListeners)
        listener->RootPosition().BeginStep();
    _agents->Step();
    if (!_game.HasFlag(TurnFlags::Executing))
        return;
    if (++_steps >= kMostSteps)
        return BreakOff();
    if (_tackle && _tackle->IsOver())
        std::exchange(_tackle, nullptr)->Resolve();
    if (_tackle)
        return;

    for (const auto& listener : _physicsListeners)
        listener->Update();
    _game.Pitch().World.Step();
    if (!_game.IsEnded() && !_tackle && !_ball->RootPosition().IsAwake())
        OnDeactivatedBall();
}

void GameSimulator::DropActions()
{
    _tackle = nullptr;
    for (const auto& player : _game.GetFootballers()) {
        if (!JobOf<GoalkeeperJumpJob>(*player))
            player->PhysicsModule().Interrupt();
    }
}

void GameSimulator::ReleaseBall(BasePlayerDataProvider& kicker, ActiveBallInput kind, FixedVector2 target)
{
    _game.Presenter().OnBallKicked();
    _ball->MoveBall(kind, target);
    const bool isPass = kind == ActiveBallInput::Pass;
    ++kicker.Team().Deeds[isPass ? Deed::Pass : kind == ActiveBallInput::Shoot ? Deed::Shot : Deed::Kickoff];
    if (isPass)
        _game.XpManager().AddXp(XpType::Pass, kicker);
}

void GameSimulator::TriggerBallTouched(BasePlayerDataProvider& toucher)
{
    if (_game.IsInterrupted() || JobOf<GoalkeeperJumpJob>(toucher))
        return;
    const auto kicker = _ball->ActuatingPlayer();
    const bool isOpponent = kicker && &kicker->Team() != &toucher.Team();
    const ActiveBallInput kind = _ball->CurrentActiveBallInput();
    if (kind == ActiveBallInput::Shoot) {
        const Fixed draw = _game.Pitch().Random.Value();
        // The slower a shot has become, the likelier an opponent stops it.
        const Fixed kickSpeed = _ball->KickSpeed();
        const Fixed speedLeft = kickSpeed == 0 ? 0 : Length(_ball->RootPosition().Velocity()) / kickSpeed;
        if (toucher.IsGoalkeeper())
            Dive(toucher, draw);
        else if (isOpponent && draw > speedLeft)
            Intercept(toucher);
    } else if (kind == ActiveBallInput::Pass && isOpponent && !toucher.IsGoalkeeper()) {
        Intercept(toucher);
    } else {
        if (kind == ActiveBallInput::Pass && !isOpponent && kicker.Get() != &toucher)
            ++toucher.Team().Deeds[Deed::PassCompleted];
        _game.ChangeBallPossession(&toucher);
    }
}

void GameSimulator::Intercept(BasePlayerDataProvider& toucher)
{
    ++toucher.Team().Deeds[Deed::Interception];
    _game.Presenter().ShowText(toucher, "scrolling_message_pass_intercepted");
    _game.ChangeBallPossession(&toucher);
}

void GameSimulator::Dive(BasePlayerDataProvider& keeper, Fixed draw)
{
    FixedPointPositionModule& ball = _ball->RootPosition();
    const FixedVector2 place = keeper.Position();
    // A post may have turned the ball from the way in which it was kicked.
    const FixedVector2 way = ball.Velocity() != FixedVector2() ? ball.Velocity() : ball.Forward();
    FixedVector2 target = NearestPointOnLine(ball.Position(), way, place);
    const Fixed distance = std::max<Fixed>(0, Distance(place, target) - BallOffsetY);
    const Fixed reach = Fixed::Tenth * 15 + Fixed::Hundredth * keeper.Stat(PlayerStat::Diving) * 15;

    std::function<void()> onSaved;
    if (distance <= reach) {
        const Fixed chance =
            CatchChance(keeper.Stat(PlayerStat::Catching), distance / reach, Length(ball.Velocity()));
        _game.Presenter().ShowChance(keeper, "game_precentage_goal_parade", chance);
        if (draw <= chance && !_game.IsTutorial()) {
            _game.SetTurnFlag(TurnFlags::ExecutingGoalkeeperSave);
            onSaved = [this, saver = engine::Handle(&keeper)] { Save(*saver); };
        }
    } else {
        target = RestrictDistance(target, place, reach);
        _game.Presenter().ShowText(keeper, "game_goalkeeper_out_of_reach");
    }
    // A keeper who caught the ball inside his goal would score against himself with his next kick.
    target.Y = std::clamp(target.Y, kHomeGoalPosition.Y + kDeepestDive, kAwayGoalPosition.Y - kDeepestDive);
    BasePlayerBehaviourModule& behaviour = keeper.PhysicsModule();
    behaviour.Interrupt();
    behaviour.SetRotation(keeper.Team().IsHomeTeam ? 0 : 180);
    behaviour.Agent().AddBehaviourJob(engine::MakeRef<GoalkeeperJumpJob>(target, keeper, ball, onSaved));
}

void GameSimulator::Save(BasePlayerDataProvider& keeper)
{
    if (_game.IsEnded())
        return;
    _game.ChangeBallPossession(&keeper);
    ++keeper.Team().Deeds[Deed::Save];
    _game.Presenter().OnSave(keeper);
    _game.XpManager().AddXp(XpType::Save, keeper);
    _game.UnsetTurnFlag(TurnFlags::ExecutingGoalkeeperSave);
}

void GameSimulator::TriggerTackle(
    BasePlayerDataProvider& tacklingPlayer, BasePlayerDataProvider& tackledPlayer)
{
    const bool isRefused = &tacklingPlayer.Team() == &tackledPlayer.Team() || tackledPlayer.IsGoalkeeper()
        || _game.HasFlag(TurnFlags::ExecutingGoal) || _tackle || _ball->UsingBall || _game.IsTutorial();
    if (!isRefused)
        _tackle = std::make_unique<Tackle>(tacklingPlayer, tackledPlayer);
}

// Runs in each step in which the ball sleeps, and is the only place that ends an execution in good order.
void GameSimulator::OnDeactivatedBall()
{
    const bool isLoose = !_game.GetPlayerWithBallPossession() && !_game.IsInterrupted();
    _ball->EndKick();
    for (const auto& team : _game.GetTeams()) {
        if (isLoose && _game.GetGoalForTeam(*team).ContainsPoint(_ball->Position()))
            return _game.ChangeBallPossession(_game.GetEntitesForTeam(*team).front());
    }

    const auto isIdle = [](const auto& player) { return player->PhysicsModule().Agent().IsIdle(); };
    if (!std::ranges::all_of(_game.GetFootballers(), isIdle))
        return;
    if (_clumpFixingIteration < kMostClumpFixes && !FixPlayerClumps())
        ++_clumpFixingIteration;
    else
        EndExecution();
}

// Sends field players apart who stand on top of each other. Returns whether nobody had to move.
bool GameSimulator::FixPlayerClumps()
{
    const Footballers& players = _game.GetFootballers();
    bool isClear = true;
    for (size_t i = 0; i < players.size(); ++i) {
        for (size_t j = 0; j < players.size(); ++j) {
            if (i == j || players[i]->IsGoalkeeper() || players[j]->IsGoalkeeper())
                continue;
            if (const auto target = WayOutOfClump(*players[i], *players[j], i < j ? -1 : 1)) {
                players[i]->PhysicsModule().MoveToPosition(*target);
                isClear = false;
                break;
            }
        }
    }
    return isClear;
}

// A ball that nobody fetches goes to the nearer keeper, so that the match goes on.
void GameSimulator::RescueForgottenBall()
{
    const bool isUntouched = !_game.GetPlayerWithBallPossession() && _looseBallAtStart == _ball->Position();
    _turnsWithoutTouch = isUntouched ? _turnsWithoutTouch + 1 : 0;
    if (_turnsWithoutTouch < kMostTurnsWithoutTouch)
        return;
    const auto keeperOf = [this](size_t side) {
        return _game.GetEntitesForTeam(*_game.GetTeams()[side]).front();
    };
    const auto distanceOf = [&](size_t side) {
        return Distance(keeperOf(side)->Position(), _ball->Position());
    };
    _game.ChangeBallPossession(keeperOf(distanceOf(0) <= distanceOf(1) ? 0 : 1));
}

void GameSimulator::BreakOff()
{
    engine::Log(engine::LogKind::Warning, "A turn did not come to rest within a minute and was broken off");
    _tackle = nullptr;
    for (const auto& player : _game.GetFootballers()) {
        if (const auto run = JobOf<FPMoveToJob>(*player))
            player->Transform().SetPosition(run->TargetPosition());
        player->PhysicsModule().Interrupt();
    }
    _ball->ResetForce();
    _ball->EndKick();
    if (const auto holder = _game.GetPlayerWithBallPossession())
        _ball->MoveInFrontOfPlayer(holder->Transform());
    _game.UnsetTurnFlag(TurnFlags::ExecutingGoalkeeperSave);
    EndExecution();
}

void GameSimulator::EndExecution()
{
    RescueForgottenBall();
    _game.UnsetTurnFlag(TurnFlags::Executing);
}

}
