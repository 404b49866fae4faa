/*
 * Runs a match as a chain of turns, with Update as its clock. Each turn is planned until
 * EndOwnTurn; when both sides have finished, the plans are gathered, and CheckTurnExecution starts
 * the execution once it has both. CheckTurnEnd waits for play, goals and throw-ins to be through,
 * then the turn is recorded and the next one starts or the match ends. Turn flags link these
 * steps: SetTurnFlag and UnsetTurnFlag publish a change and then test whether the match can move
 * on, so a single call may carry it far ahead.
 */
#include "match/Game.h"

#include "engine/base/Log.h"
#include "feedback/popups/PopupMessages.h"
#include "match/GamePieces.h"
#include "match/GamePresenter.h"
#include "match/GameSequences.h"
#include "match/GameSimulator.h"
#include "match/GameXpManager.h"
#include "match/actions/ActionLists.h"
#include "match/actions/BallInput.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/GoalBehaviourModule.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "match/pieces/PlayerDataProvider.h"
#include "model/match_flow/VOGame.h"
#include "model/match_flow/VOGameTemplate.h"
#include "online/RelayEventManager.h"
#include "park/agents/BehaviourJobs.h"
#include "world/GameEntity.h"

#include <set>

namespace match {
namespace {

using enum TurnFlags;

constexpr size_t kTeamSize = 6;
constexpr int kGoalsAfterSurrender = 2;

void Require(bool condition, const std::string& fault)
{
    if (!condition)
        throw engine::ArgumentError("the match cannot be played: " + fault);
}

void CheckRecord(const match_flow::VOGame& record, const core::MongoId& userId)
{
    const auto& teams = record.Teams;
    Require(teams.size() == 2 && teams[0] && teams[1], "it needs two teams");
    // The two tests must differ, which refuses a user who owns neither team as well as one who
    // owns both.
    Require((teams[0]->UserId == userId) != (teams[1]->UserId == userId), "one team must be the user's");
    // Shared by both teams, so an id that occurs once in each is refused too.
    std::set<core::MongoId> ids;
    for (const auto& team : teams) {
        Require(team->Players.size() == kTeamSize, "a team needs six footballers");
        for (const auto& player : team->Players) {
            Require(
                player && player->Id && ids.insert(player->Id).second, "each footballer needs his own id");
            const bool isKeeper = player->PlayerType == club::PlayerType::Goalkeeper;
            // Comparing the two truths covers both faults: a first footballer who is no keeper,
            // and a keeper in a later place.
            Require(isKeeper == (player == team->Players.front()), "the first of a team is its only keeper");
        }
    }
}

// Puts a planner's actions where those of the player would be, for the opponent's planner to read.
void PlanOnFootballers(const Actions& actions)
{
    for (const engine::Ref<GameInput>& action : actions) {
        for (const engine::Ref<GameInput>& step : StepsOf(action))
            PlayerOf(step).SetInput(step);
    }
}

}

Game::Game(core::ServiceManager& services, engine::Ref<match_flow::VOGame> record,
    engine::Ref<match_flow::VOGameTemplate> gameTemplate, const core::MongoId& userId)
    : _bus(services.GetService<core::IMessageBus>())
    , _record(std::move(record))
    , _template(std::move(gameTemplate))
{
    // The message is built even if the template is there, so the record must not be null.
    Require(static_cast<bool>(_template), "there is no template " + _record->GameTemplateId.Value());
    CheckRecord(*_record, userId);
    // From here on, an empty _relay is what marks an offline match for the rest of the class.
    if (!IsOffline()) {
        _relay = services.GetService<online::IRelayEventManager>();
        Require(static_cast<bool>(_relay), "there is no relay");
    }
    for (size_t i = 0; i < _teams.size(); ++i)
        _teams[i] = engine::MakeRef<GameTeam>(GameTeam{.Data = _record->Teams[i], .IsHomeTeam = i == 0});
    _userIndex = _teams[0]->UserId() == userId ? 0 : 1;

    // The seed comes from the record, so the same record starts with the same random numbers.
    _pitch = std::make_unique<match::Pitch>(_record->RandomSeed);
    _presenter = std::make_unique<GamePresenter>(*this, services);
    _pieces = std::make_unique<GamePieces>(*this, services);
    _simulator = std::make_unique<GameSimulator>(*this);
    _xpManager = std::make_unique<GameXpManager>(*this, services);
    _sequences = std::make_unique<GameSequences>(*this, services);
}

Game::~Game() { _pieces->ForgetIfGone(); }

void Game::SetPlanner(Side side, engine::Ref<IGameKI> planner)
{
    (side == Side::User ? _userPlanner : _opponentPlanner) = std::move(planner);
}

const core::MongoId& Game::Id() const { return _record->Id; }
bool Game::IsOffline() const { return _record->IsOffline; }
int Game::TurnTime() const { return _template->TurnTime; }
float Game::SecondsLeft() const { return static_cast<float>(_planningStepsLeft) / kStepsPerSecond; }

const world::Entities& Game::GetEntities() const { return _pieces->_entities; }
const Footballers& Game::GetFootballers() const { return _pieces->_footballers; }
const Footballers& Game::GetEntitesForTeam(const GameTeam& team) const
{
    // Home is side 0 and away is side 1, hence the negation: a home team gives !true, which is 0.
    return _pieces->_sides[!team.IsHomeTeam];
}
engine::Handle<BallBehaviourModule> Game::GetBall() const { return _pieces->_ball; }
GoalBehaviourModule& Game::GetGoalForTeam(const GameTeam& team) const
{
    return *_pieces->_goals[!team.IsHomeTeam];
}

engine::Handle<BasePlayerDataProvider> Game::GetPlayer(const core::MongoId& playerId) const
{
    for (const auto& player : GetFootballers()) {
        if (player->Id() == playerId)
            return player;
    }
    return nullptr;
}

uint64_t Game::GetEntitiesHashCode() const
{
    uint64_t hash = 0;
    for (const auto& entity : GetEntities()) {
        const FixedVector2 position = entity->GetModule<FixedPointPositionModule>()->Position();
        // Exclusive or makes the hash independent of the order of the entities. The casts to
        // unsigned let the sum wrap without undefined behaviour.
        hash ^= static_cast<uint64_t>(position.X.Raw) + static_cast<uint64_t>(position.Y.Raw);
    }
    return hash;
}

// Null sets the ball free. The former holder hears of it first, then the new one, then the ball.
// _lastBallHolder outlives a free ball, because BallOutOfPlay falls back on it to find the
// culprit.
void Game::ChangeBallPossession(engine::Handle<BasePlayerDataProvider> toPlayer)
{
    if (const auto former = std::exchange(_ballHolder, toPlayer))
        former->PossessionChanged(false);
    if (toPlayer) {
        _lastBallHolder = toPlayer;
        toPlayer->PossessionChanged(true);
    }
    GetBall()->PossessionChanged(toPlayer);
}

void Game::Start()
{
    // A second call does nothing, nor does a first call after the clean-up.
    if (std::exchange(_started, true) || IsOver())
        return;
    _bus->Publish(feedback::SetPopupManagerFlagMessage{this, feedback::PopupFlag::ShowDuringMatch, true});
    _bus->Publish(GameStartingMessage{this});
    _sequences->RunStart(OwnStartStates(), [this] { OnStartSequenceCompleted(); });
}

void Game::OnStartSequenceCompleted()
{
    _simulator->Init();
    _initialized = true;
    _pitch->World.Step(); // The footballer who stands on the ball takes it.
    _presenter->OnArrival();
    // This is read before the relay is told. Should the opponent's readiness arrive during
    // SendGameStart, SetOpponentReadyForStart finishes the start itself, and the old value kept
    // here prevents a second time.
    const bool isOpponentThere = _opponentReadyForStart || !_relay;
    if (_relay)
        _relay->SendGameStart();
    if (isOpponentThere)
        FinalizeGameStart();
}

void Game::SetOpponentReadyForStart()
{
    // If the opponent is ready before the pieces stand, this is only noted, and
    // OnStartSequenceCompleted goes on from there. Whichever side comes last triggers the start.
    if (!std::exchange(_opponentReadyForStart, true) && _initialized && _relay && !IsOver())
        FinalizeGameStart();
}

void Game::FinalizeGameStart()
{
    _sequences->RunStartCompletion([this] { OnGameStarts(); });
}

void Game::OnGameStarts()
{
    StartTurn();
    _presenter->OnKickOff();
}

void Game::Update()
{
    if (!_started || IsOver())
        return;
    // Those who hear of the end may let go of the match.
    const auto self = shared_from_this();
    // Once ActionsReceived is set, the turn has all it needs from the opponent and is played out.
    // Before that, his leaving ends the match.
    if (_hasOpponentLeft && _turn > 0 && !HasFlag(ActionsReceived)) {
        _presenter->OnOpponentLeft();
        return EndGame(Side::Opponent);
    }
    if (TurnActive()) {
        LetPassFollow();
        // Without a time limit the counter stays at 0, so the first test fails and the planning is
        // never cut short.
        if (_planningStepsLeft > 0 && --_planningStepsLeft == 0)
            ForceEndTurn();
    }
    _sequences->Step();
    _simulator->Step();
}

void Game::StartTurn()
{
    // The assignment wipes all flags of the last turn at once, and no flag message is published
    // for them.
    _flags = TurnFlags::TurnActive;
    ++_turn;
    _planningStepsLeft = std::max(TurnTime(), 0) * kStepsPerSecond;
    for (const auto& player : GetFootballers()) {
        player->PhysicsModule().OnTurnStarted();
        if (!player->IsGoalkeeper())
            player->PhysicsModule().LookAt(GetBall()->Position());
    }
    // What follows happens on this side alone.
    _simulator->SaveTurnStart();
    // This must stay behind SaveTurnStart: the saved state is the one that RestoreTurnStart brings
    // back before the execution, without what is done from here on.
    for (const auto& player : GetFootballers())
        player->OnTurnStarted();
    _presenter->OnTurnStarted();
    _bus->Publish(TurnStartedEndedMessage{this, true, _turn});
}

void Game::EndOwnTurn()
{
    if (!TurnActive())
        return;
    _presenter->CancelInput();
    GetEntitesForTeam(UserTeam()).front()->TryForcingPassInput();
    LetPassFollow(); // For the last time: what is sent is what is played.
    _planningStepsLeft = 0;
    // This also calls CheckTurnEnd, which does nothing yet because no turn has been executed.
    UnsetTurnFlag(TurnFlags::TurnActive);
    SetTurnFlag(OwnTurnFinished);
    _bus->Publish(TurnStartedEndedMessage{this, false, _turn});
    // Offline nobody else reports the opponent's end of turn. EndOpponentTurn finds
    // OwnTurnFinished set and goes straight on to the execution.
    if (!_relay)
        return EndOpponentTurn();
    // Taken before sending for the same reason as at the start: if the opponent's end arrives
    // during SendTurnFinished, EndOpponentTurn gathers the plans, and this must not do so again.
    const bool hasOpponentFinished = HasFlag(OpponentTurnFinished);
    _relay->SendTurnFinished(_turn);
    if (hasOpponentFinished)
        SendCurrentTurnAndExecute();
}

// Aims the pass that the holder has planned anew, if its receiver has been told to run elsewhere.
void Game::LetPassFollow()
{
    const auto plan = _ballHolder ? _ballHolder->GetInput() : nullptr;
    if (const auto pass = plan ? plan->First<PassBallInput>() : nullptr)
        pass->FollowReceiver();
}

void Game::EndOpponentTurn()
{
    // Reports before the first turn, repeated ones and those after the end are dropped.
    if (_turn == 0 || HasFlag(OpponentTurnFinished) || IsOver())
        return;
    SetTurnFlag(OpponentTurnFinished);
    if (HasFlag(OwnTurnFinished))
        SendCurrentTurnAndExecute();
}

// Gathers the plans once both sides have finished. Online it sends the user's plan and leaves the
// other to ReceiveOpponentActions; offline it makes both here.
void Game::SendCurrentTurnAndExecute()
{
    _simulator->RestoreTurnStart();
    if (_userPlanner) {
        // Old inputs are removed first, so that the footballers carry nothing but the planner's
        // actions when the opponent's planner reads them.
        for (const auto& player : GetEntitesForTeam(UserTeam()))
            player->RemoveInput();
        _userActions = _userPlanner->CreateOpponentActions(*this, UserTeam());
        PlanOnFootballers(*_userActions);
        // Planning comes between the first restore and the execution, so the start is restored
        // once more for what follows.
        _simulator->RestoreTurnStart();
    } else {
        _userActions = _simulator->GetUserActions();
    }
    if (_relay) {
        _relay->SendTurnExecute(WriteActions(*_userActions));
        // The opponent's plan may have come first, as ReceiveOpponentActions does not wait for the
        // user's. If it is still missing, this does nothing and its arrival starts the execution.
        CheckTurnExecution();
        return;
    }
    // Without a planner the plan is empty but present. CheckTurnExecution tests for presence, so
    // the turn is still played.
    _opponentActions =
        _opponentPlanner ? _opponentPlanner->CreateOpponentActions(*this, OpponentTeam()) : Actions();
    SetTurnFlag(ActionsReceived);
}

void Game::ReceiveOpponentActions(std::string_view text)
{
    // A plan counts only after the opponent has finished his turn, and only the first one.
    if (!HasFlag(OpponentTurnFinished) || HasFlag(ActionsReceived) || IsOver())
        return;
    try {
        _opponentActions = ReadForeignPlan(*this, OpponentTeam(), text);
    } catch (const IllegalActions& fault) {
        engine::Log(engine::LogKind::Warning, std::string("async game: ") + fault.what());
        return ConcedeGame(Side::Opponent);
    }
    SetTurnFlag(ActionsReceived);
}

// The order matters: listeners already see the new flag, and the match moves on only after they
// have heard of it.
void Game::SetTurnFlag(TurnFlags flag)
{
    _flags = _flags | flag;
    _bus->Publish(GameTurnFlagChangedMessage{this, this, flag});
    CheckTurnExecution();
}

void Game::UnsetTurnFlag(TurnFlags flag)
{
    _flags = static_cast<TurnFlags>(static_cast<int>(_flags) & ~static_cast<int>(flag));
    _bus->Publish(GameTurnFlagChangedMessage{this, this, flag});
    // Only the removal of a flag can end a turn, so each phase that holds it open must unset its
    // own.
    CheckTurnEnd();
}

void Game::CheckTurnExecution()
{
    if (!_userActions || !_opponentActions || IsOver())
        return;
    // Both plans are taken out before any flag is set. SetTurnFlag(Executing) below calls this
    // method again, which then finds them gone and returns.
    Actions home = *std::exchange(_userActions, std::nullopt);
    Actions away = *std::exchange(_opponentActions, std::nullopt);
    // From here on the order is home, away, whichever side the user plays, so that two programs
    // with opposite users execute the same lists.
    if (!UserTeam().IsHomeTeam)
        std::swap(home, away);
    // The draws are noted after the planning and before the execution, which is where a replay
    // must begin. The record must also exist before play starts, since GoalConceded and
    // CheckTurnEnd refuse to act without it.
    _executedTurn = TurnRecord{WriteActions(home), WriteActions(away), _pitch->Random.Draws()};
    SetTurnFlag(Executing);
    _simulator->CalculateAndExecuteActions(home, away);
    FocusBall(true);
}

void Game::FocusBall(bool track) { _presenter->FocusBall(track); }

void Game::CheckTurnEnd()
{
    // HasFlag is true for any of these. If Executing is unset during a goal, ExecutingGoal still
    // holds the turn open until the goal sequence is through. TurnEnded lets the turn end only
    // once.
    if (!_executedTurn || HasFlag(Executing | ExecutingGoal | ExecutingThrowIn | TurnEnded) || IsOver())
        return;
    SetTurnFlag(TurnEnded);
    if (_relay)
        _relay->SendStartNextTurn(_turn + 1);
    SetReadyForNextTurn(Side::User);
}

// The opponent's readiness is only noted: nothing waits for it.
void Game::SetReadyForNextTurn(Side side)
{
    SetTurnFlag(side == Side::User ? SelfReadyForNextTurn : OpponentReadyForNextTurn);
    if (side == Side::User)
        StartNextTurn();
}

void Game::StartNextTurn()
{
    if (HasFlag(GoalScoredThisTurn))
        _pitch->World.Step(); // The footballer who kicks off takes the ball.
    // The record is closed before the next turn turns the footballers or counts steps anew, and
    // after the kick-off step above, so that its hash includes that step.
    CloseTurnRecord();
    FocusBall(false);
    // GameTime counts turns: with 10, the match ends after turn 10. With 0 there is no limit.
    if (_template->GameTime > 0 && _turn >= _template->GameTime)
        EndGame(std::nullopt);
    else
        StartTurn();
}

void Game::CloseTurnRecord()
{
    // Needs an executed turn, as the empty optional is not tested here. Taking it out also keeps
    // CheckTurnEnd from ending the same turn again.
    TurnRecord& record = _history.emplace_back(*std::exchange(_executedTurn, std::nullopt));
    record.Steps = _simulator->StepsOfTurn();
    record.Draws = _pitch->Random.Draws();
    record.Hash = _pitch->World.Hash();
}

bool Game::IsInterrupted() const
{
    return HasFlag(ExecutingGoal | ExecutingThrowIn | ExecutingGoalkeeperSave);
}

void Game::GoalConceded(GameTeam& team)
{
    if (!_executedTurn || IsInterrupted() || IsOver())
        return;
    // Set first, because IsInterrupted then turns away a second goal or a ball out of play while
    // this one is handled.
    SetTurnFlag(ExecutingGoal);
    SetTurnFlag(GoalScoredThisTurn);
    GameTeam& scoringTeam = OtherTeam(team);
    ++scoringTeam.Goals;
    _simulator->DropActions();
    _presenter->OnGoal(scoringTeam);

    auto scorer = GetBall()->ActuatingPlayer();
    // For an own goal the last to play the ball belongs to the conceding side. The goal counts,
    // but there is no scorer and nobody earns XP for it.
    if (scorer && &scorer->Team() != &scoringTeam)
        scorer = nullptr;
    if (scorer)
        _xpManager->AddXp(match_flow::XpType::Goal, *scorer);

    if (_template->RequiredGoals > 0 && scoringTeam.Goals >= _template->RequiredGoals) {
        // This way out skips StartNextTurn, so the last turn has to be recorded here or it would
        // be missing from the history. With RequiredGoals 0 no number of goals ends the match.
        CloseTurnRecord();
        return EndGame(std::nullopt);
    }
    _sequences->RunGoal(scoringTeam, scorer, [this] { OnGoalSequenceCompleted(); });
}

void Game::OnGoalSequenceCompleted()
{
    // Comes before the flag is unset, as unsetting it may start the next turn at once.
    _presenter->OnRestart();
    UnsetTurnFlag(ExecutingGoal);
}

void Game::BallOutOfPlay(engine::Handle<BasePlayerDataProvider> actuatingPlayer, FixedVector2 throwInPosition)
{
    if (IsInterrupted() || IsOver())
        return;
    SetTurnFlag(ExecutingThrowIn);
    SetTurnFlag(ThrowInThisTurn);
    const auto culprit = actuatingPlayer ? actuatingPlayer : _lastBallHolder;
    // If nobody has held the ball yet, there is no culprit and the away side throws in.
    GameTeam& throwingTeam = culprit ? OtherTeam(culprit->Team()) : *_teams.back();
    ++throwingTeam.Deeds[Deed::ThrowIn];
    _presenter->OnBallOut();
    _sequences->RunBallOut(throwingTeam, throwInPosition, [this] { UnsetTurnFlag(ExecutingThrowIn); });
}

void Game::ConcedeGame(Side whoGivesUp)
{
    if (IsOver())
        return;
    if (whoGivesUp == Side::Opponent)
        _presenter->OnOpponentConceded();
    else if (_relay)
        _relay->SendGameConcede();
    EndGame(whoGivesUp);
}

void Game::EndGame(std::optional<Side> conceding)
{
    using match_flow::Result;
    if (conceding) {
        // A surrender replaces the score: if the user gives up, he gets 0 and the opponent 2 - 0 =
        // 2; if the opponent does, it is 2 and 2 - 2 = 0.
        UserTeam().Goals = *conceding == Side::User ? 0 : kGoalsAfterSurrender;
        OpponentTeam().Goals = kGoalsAfterSurrender - UserTeam().Goals;
    }
    const int lead = _teams[0]->Goals - _teams[1]->Goals;
    const auto winner = lead > 0 ? Result::HomeWin : lead < 0 ? Result::AwayWin : Result::Draw;
    // From this assignment on IsOver is true, so late reports and flag checks no longer move the
    // match.
    _result = engine::MakeRef<match_flow::GameResult>(match_flow::GameResult{.GameId = Id(),
        .Checksum = ChecksumOf(Id(), winner),
        .UserLeft = conceding == Side::User,
        .Winner = winner,
        .UserGoals = UserTeam().Goals});
    if (!_xpManager->GetXpList().empty())
        _result->PlayerXp = _xpManager->GetXpList();

    // Play stops before anyone outside is told, so listeners meet a match at rest. The message
    // goes last, with a Ref of its own, since they may take over the match or drop it.
    StopPlay();
    if (_relay)
        _relay->SendGameEnd(*_result);
    PlayEndGameSequence();
    _presenter->OnFinalWhistle();
    _bus->Publish(GameEndedMessage{this, {shared_from_this(), this}, _result});
}

// Runs at the whistle and again in CleanUp, so everything called here must bear being stopped
// twice.
void Game::StopPlay()
{
    _presenter->CancelInput();
    _sequences->Stop();
    _simulator->Deinit();
    _userActions = _opponentActions = std::nullopt;
    for (const auto& player : GetFootballers())
        player->RemoveInput();
}

void Game::PlayEndGameSequence()
{
    const bool showsXp = _template->Type != match_flow::GameType::Offline && !_result->UserLeft;
    for (const auto& player : GetFootballers()) {
        // A draw has no winner: at 1 to 1 both sides are angry.
        const bool hasWon = player->Team().Goals > OtherTeam(player->Team()).Goals;
        player->PhysicsModule().Agent().AddBehaviourJob(
            engine::MakeRef<park::ChangeVisualStateJob>(hasWon ? "cheer" : "angry"),
            park::CurrentJobIs::Cancelled);
        if (showsXp && player->IsOwn())
            _xpManager->ShowBaseXp(*player);
    }
}

void Game::CleanUp()
{
    // A match that never started is only marked. The mark makes IsOver true, so a later Start does
    // nothing.
    if (std::exchange(_cleanedUp, true) || !_started)
        return;
    _pieces->ForgetIfGone();
    StopPlay();
    _presenter->OnDeparture();
    _sequences->ClearLevel();
    _pieces->RemoveAll();
    // The handles are cleared after the pieces are removed, so that none is left pointing at a
    // footballer who is gone.
    _ballHolder = _lastBallHolder = nullptr;
}

}
