/*
 * Runs a match of two turns in which a plan is let through only if it is the one being taught.
 * StartTurn sets the circles and opens an advisor step; when that step closes, a hint routine
 * tests the plan every few seconds and demonstrates the first thing missing. SnapRun and SnapKick
 * pull nearly right gestures onto the wanted points, and EndOwnTurn applies the same test as the
 * hints. A goal in turn 2 leads to the first match once its step is closed; a turn that goes
 * otherwise only raises a flag, on which Update acts later.
 */
#include "match_flow/tutorial/TutorialGame.h"

#include "app/Sequencer.h"
#include "core/CoroutineStarter.h"
#include "core/Localization.h"
#include "engine/base/Log.h"
#include "engine/scene/Object.h"
#include "feedback/effects/ScrollingMessages.h"
#include "feedback/hints/HintMessages.h"
#include "feedback/popups/PopupMessages.h"
#include "match/GamePresenter.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "match_flow/GameManager.h"
#include "match_flow/tutorial/DragEffects.h"
#include "match_flow/tutorial/TutorialCircles.h"
#include "match_flow/tutorial/TutorialPositions.h"
#include "model/match_flow/VOGameTemplate.h"
#include "park_view/camera/CameraMessages.h"
#include "park_view/entities/MeshRenderModule.h"
#include "ui/Navigator.h"
#include "world/GameEntity.h"
#include "world/InputManager.h"

#include <algorithm>
#include <utility>

namespace match_flow {
namespace {

using namespace TutorialPositions;

constexpr size_t kPupilsOfSide = 3; // The keeper and two field players take part.
constexpr float kSecondsBetweenHints = 5;
constexpr Fixed kPointerTolerance = 3; // A gesture whose pointer comes so near to the lesson's point counts.
constexpr Fixed kRoomForCircle = 3; // A team-mate's ghost that is nearer would push a run out of the centre.

// Puts both sides on the lesson's spots, and the ball at the feet of the first home field player.
class SequencerStateModifyPlayersForTutorial final : public app::AbstractSequencerState {
public:
    explicit SequencerStateModifyPlayersForTutorial(const match::Game& game)
        : _game(game)
    {
    }

    void Process() override
    {
        // Spots are matched to footballers by their order in the team, so each side needs at least
        // as many spots as it has footballers.
        for (const auto& team : _game.GetTeams()) {
            const auto spots = GetIngamePositions(team->IsHomeTeam);
            for (size_t i = 0; const auto& player : _game.GetEntitesForTeam(*team))
                player->PhysicsModule().SnapToPosition(spots[i++]);
        }
        _game.GetBall()->SnapToPosition(GetIngamePositions(true)[1]);
        Done();
    }

private:
    const match::Game& _game;
};

// The others wait in a huddle at the far end, which a wide window shows. Their models come a frame after
// them.
void HideWaitingFootballers(const match::Game& game)
{
    for (const auto& team : game.GetTeams()) {
        for (size_t i = 0; const auto& player : game.GetEntitesForTeam(*team)) {
            // The count goes up before the model is tested, so a footballer whose model has not
            // come yet still takes his number.
            if (const auto model = park_view::ModelOf(*player->Owner()); i++ >= kPupilsOfSide && model)
                model->SetActive(false);
        }
    }
}

TutorialSpawnerComponent& Spawner() { return *TutorialSpawnerComponent::Instance; }

size_t StepsPlannedBy(const match::BasePlayerDataProvider& footballer)
{
    return footballer.GetInput() ? footballer.GetInput()->Inputs().size() : 0;
}

// Takes back a stray run whose ghost's ball pin lies over the holder. The pin would get the drag that the
// demonstration asks for, again and again.
void UncoverHolder(match::BasePlayerDataProvider& footballer)
{
    constexpr Fixed kCovered = 5;
    const auto ghost = footballer.GetGhost();
    if (!ghost || !footballer.HoldsBall())
        return;
    // The pin hangs beside the ghost along X, so it is the pin's place and not the ghost's that is
    // compared with the holder.
    const engine::FixedVector2 pin = ghost->Position() + engine::FixedVector2{PlayerPinOffset, 0};
    if (Distance(pin, footballer.Position()) < kCovered)
        footballer.TakeBackRun();
}

}

TutorialGame::TutorialGame(core::ServiceManager& services, engine::Ref<VOGame> record,
    engine::Ref<VOGameTemplate> gameTemplate, const core::MongoId& userId)
    : Game(services, std::move(record), std::move(gameTemplate), userId)
    , _games(services.GetService<IGameManager>())
    , _input(services.GetService<world::IInputManager>())
    , _routines(services.GetService<core::ICoroutineStarter>())
{
    _tokens.push_back(Bus().Subscribe<TutorialUiDeactivatedMessage>(
        [this](auto& message) { OnUiDeactivated(message.Step); }));
    _tokens.push_back(
        Bus().Subscribe<ShowSingleTutorialHintMessage>([this](auto&) { StartHintRoutine(Repeat::No); }));
    _tokens.push_back(_input->OnInputModeChanged.Subscribe([this] { OnInputModeChanged(); }));
}

TutorialGame::~TutorialGame() { _hintRoutine.Stop(); }

TutorialGame* TutorialGame::Of(const Footballer& piece) { return dynamic_cast<TutorialGame*>(&piece.Game()); }

void TutorialGame::Start()
{
    // The texts stay hidden until CleanUp shows them again.
    Bus().Publish(feedback::ChangeScrollingTextsVisibilityMessage{this, false});
    Game::Start();
}

// No window hides the loading of the level. A camera whose zoom is blocked ignores every zoom.
match::StartStates TutorialGame::OwnStartStates()
{
    // The fixed zoom must go out before the block, or it would be ignored itself. CleanUp lifts
    // the block.
    return {{engine::MakeRef<app::SequencerStateBlendOut>()},
        {app::PublishState(park_view::ZoomCameraMessage{this, park_view::ZoomType::FIXED, 0, false}),
            app::PublishState(park_view::BlockCameraZoomMessage{this, true}),
            engine::MakeRef<SequencerStateModifyPlayersForTutorial>(*this)}};
}

// A lesson that has gone astray is noticed in the middle of a step, when its pieces must not be taken away.
void TutorialGame::Update()
{
    Game::Update();
    if (!IsCleanedUp())
        HideWaitingFootballers(*this);
    if (!_hasGoneAstray || IsOver())
        return;
    engine::Log(
        engine::LogKind::Warning, "Turn " + std::to_string(CurrentTurn()) + " of the lesson has gone astray");
    GoToFirstMatch();
}

void TutorialGame::StartTurn()
{
    // The number is still that of the turn before: 0 here opens turn 1, and 1 opens turn 2 if the
    // pass has arrived. In any other case no turn is opened, and Update leads away.
    if (CurrentTurn() == 0) {
        Game::StartTurn();
        // The order of the circles is the order of the demonstrations, because FirstEmptyCircle
        // takes the earliest: in turn 1 the passer's run is shown before the receiver's.
        Spawner().SpawnTutorialCircle(*FieldPlayer(1), CirclePosition_1_1);
        Spawner().SpawnTutorialCircle(*FieldPlayer(2), CirclePosition_1_2);
        ActivateUiStep(TutorialStep::Introduction);
    } else if (CurrentTurn() == 1 && FieldPlayer(2)->HoldsBall()) {
        Game::StartTurn();
        Spawner().SpawnTutorialCircle(*FieldPlayer(2), CirclePosition_2_1);
        ActivateUiStep(TutorialStep::Shot);
    } else {
        _hasGoneAstray = true;
    }
}

// The turn of the goal never ends, so that no third one opens.
void TutorialGame::OnGoalSequenceCompleted()
{
    // A goal in turn 1, or a turn 2 that ends with no goal, fails this test and counts as astray.
    _gameEnded = CurrentTurn() == 2 && UserTeam().Goals == 1;
    _hasGoneAstray = !_gameEnded;
    if (!_gameEnded)
        return;
    Presenter().OnFinalWhistle();
    ActivateUiStep(TutorialStep::Goal);
}

// Without a surrender it is the template that ends the match, by its goals or its turns.
void TutorialGame::EndGame(std::optional<match::Side> conceding)
{
    if (conceding)
        GoToClub();
    else
        OnGoalSequenceCompleted();
}

void TutorialGame::EndOwnTurn()
{
    if (!TurnActive())
        return;
    // A gesture that is still under way is dropped first, so that it has no part in the plan that
    // is tested.
    Presenter().CancelInput();
    // A refused plan leaves the turn open: the hints start afresh and the shown hint is animated
    // to draw the eye.
    if (!CheckTutorialSteps()) {
        StartHintRoutine(Repeat::Yes);
        Bus().Publish(feedback::AnimateHintMessage{this});
        return;
    }
    // The hints end before the circles go, because Demonstrate takes it for granted that the
    // kicker has a circle.
    StopHints();
    _isAdvisorSpeaking = false;
    Spawner().CleanUp();
    Game::EndOwnTurn();
}

engine::Handle<TutorialGame::Footballer> TutorialGame::FieldPlayer(size_t number) const
{
    return GetEntitesForTeam(UserTeam())[number];
}

TutorialGame::Kick TutorialGame::KickOfTurn() const
{
    // Turn 1 asks for a pass to the receiver's circle, within his reach for a catch; otherwise the
    // shot at the goal is wanted.
    if (CurrentTurn() == 1)
        return {FieldPlayer(1), CirclePosition_1_2, match::PlayerCatchRadius, false};
    return {FieldPlayer(2), GoalTargetPosition, GoalTolerance, true};
}

engine::Handle<TutorialCircleScript> TutorialGame::CircleOf(const Footballer& footballer) const
{
    for (const auto& circle : Spawner().Circles()) {
        if (circle->Footballer.Get() == &footballer)
            return circle;
    }
    return nullptr;
}

engine::Handle<TutorialCircleScript> TutorialGame::FirstEmptyCircle() const
{
    for (const auto& circle : Spawner().Circles()) {
        if (!circle->ContainsGhost())
            return circle;
    }
    return nullptr;
}

bool TutorialGame::CheckTutorialSteps() const
{
    // With no circles at all FirstEmptyCircle is null too, so the open turn is tested first.
    if (!TurnActive() || FirstEmptyCircle())
        return false;
    const Kick wanted = KickOfTurn();
    // The kicker needs exactly two steps, a run and then the kick. For a pass the receiver needs
    // exactly one, his run, so a further step of his spoils the plan.
    if (StepsPlannedBy(*wanted.Kicker) != 2 || (!wanted.IsShot && StepsPlannedBy(*FieldPlayer(2)) != 1))
        return false;
    // The cast gives null when the last step is no kick, for instance a second run.
    const auto kick = engine::RefCast<match::BallInput>(wanted.Kicker->GetInput()->Inputs().back());
    if (!kick
        || kick->Kind() != (wanted.IsShot ? match::ActiveBallInput::Shoot : match::ActiveBallInput::Pass))
        return false;
    // A pass is measured against the place where the receiver's ghost really stands, not the
    // centre of his circle. The ghost exists, since no circle is empty.
    const FixedVector2 point = wanted.IsShot ? wanted.Point : FieldPlayer(2)->GetGhost()->Position();
    return ValidateIfTargetWillBeHit(kick->Start(), kick->Target, point, wanted.Radius, wanted.IsShot);
}

bool TutorialGame::ValidateIfTargetWillBeHit(FixedVector2 playerPos, FixedVector2 shotTarget,
    FixedVector2 targetPos, Fixed targetRadius, bool equalizeY)
{
    FixedVector2 nearest = match::NearestPointOnLine(playerPos, shotTarget - playerPos, targetPos);
    if (equalizeY)
        nearest.Y = targetPos.Y;
    // The line may miss by 1.7 radii, and the kick may fall short by 8. With a radius of 2 and a
    // target 30 away, a miss of 3.4 and a length of 14 still count; a kick that is too long does
    // as well.
    return Distance(targetPos, nearest) <= targetRadius * Fixed::Tenth * 17
        && Distance(playerPos, shotTarget) >= Distance(playerPos, targetPos) - targetRadius * 8;
}

bool TutorialGame::CanPlayerMove(const Footballer& player) const
{
    const auto circle = CircleOf(player);
    return !circle || !circle->ContainsGhost();
}

void TutorialGame::SnapRun(match::PlayerMoveInput& run, FixedVector2 pointer)
{
    const auto circle = CircleOf(run.Player());
    if (!circle)
        return;
    // This is set anew at each call, so the glow goes out when the drag leaves the circle. Either
    // the end of the run or the pointer may qualify.
    circle->IsGhostHeld =
        circle->Contains(run.Target) || Distance(pointer, circle->Centre) <= kPointerTolerance;
    if (!circle->IsGhostHeld)
        return;
    // The centre is cleared before the run is moved there, as a ghost left near it would push the
    // run aside.
    for (const auto& mate : GetEntitesForTeam(UserTeam())) {
        if (const auto ghost = mate->GetGhost();
            ghost && Distance(ghost->Position(), circle->Centre) < kRoomForCircle)
            mate->TakeBackRun();
    }
    run.SetMove(run.Position, circle->Centre);
}

std::optional<TutorialGame::FixedVector2> TutorialGame::SnapKick(
    Footballer& from, FixedVector2 target, FixedVector2 pointer) const
{
    const Kick wanted = KickOfTurn();
    // The kick has to start from the ghost of the right kicker, and only after his run has reached
    // the circle.
    if (wanted.Kicker->GetGhost().Get() != &from || !CircleOf(*wanted.Kicker)->ContainsGhost())
        return {};
    const bool counts = Distance(pointer, wanted.Point) <= kPointerTolerance
        || ValidateIfTargetWillBeHit(from.Position(), target, wanted.Point, wanted.Radius, wanted.IsShot);
    return counts ? std::optional(wanted.Point) : std::nullopt;
}

void TutorialGame::ActivateUiStep(TutorialStep step, int subStep)
{
    StopDemonstration();
    // The flag is set before the message goes out, because the step may end at once; set
    // afterwards, it would stay up and keep the hints away.
    _isAdvisorSpeaking = true;
    Bus().Publish(ActivateTutorialUiStepMessage{this, step, subStep});
}

void TutorialGame::OnUiDeactivated(TutorialStep step)
{
    // StartHintRoutine refuses while the advisor speaks, so the flag must fall first.
    _isAdvisorSpeaking = false;
    _lastShownUiStep = step;
    if (_gameEnded)
        GoToFirstMatch();
    else
        StartHintRoutine(Repeat::Yes);
}

void TutorialGame::OnInputModeChanged()
{
    if (!TurnActive())
        return;
    // No ghost is held once a gesture begins or ends; SnapRun lights the glow again during a drag.
    for (const auto& circle : Spawner().Circles())
        circle->IsGhostHeld = false;
    StartHintRoutine(Repeat::Yes);
}

// During a gesture this only ends the hints; they begin again when it is over.
void TutorialGame::StartHintRoutine(Repeat repeat)
{
    StopHints();
    if (TurnActive() && !_isAdvisorSpeaking && _input->IsDefaultInputMode())
        _hintRoutine = _routines->StartCoroutine(ShowHint(repeat));
}

void TutorialGame::StopHints()
{
    _hintRoutine.Stop();
    StopDemonstration();
    Bus().Publish(ShowTutorialGoButtonHandMessage{this, false});
}

// It begins a frame later, because a step that it asks for may end at once and start the next routine.
engine::Routine TutorialGame::ShowHint(Repeat repeat)
{
    co_await engine::NextFrame();
    // The pass is explained once, when the circles are first filled. The comparison relies on the
    // order of the steps in the enum.
    if (repeat == Repeat::Yes && _lastShownUiStep < TutorialStep::Pass && !FirstEmptyCircle()) {
        ActivateUiStep(TutorialStep::Pass);
        co_return;
    }
    // The plan is tested again after each wait, so the demonstration moves on to the next missing
    // thing by itself.
    while (!CheckTutorialSteps()) {
        Demonstrate();
        if (repeat == Repeat::No)
            co_return;
        co_await engine::Seconds(kSecondsBetweenHints);
    }
    // If the advisor has already told him to go and the turn is still open, a hand points at the
    // button for five seconds before he is told again.
    if (_lastShownUiStep == TutorialStep::Go) {
        Bus().Publish(feedback::HideHintMessage{this, HINT_TYPE});
        Bus().Publish(ShowTutorialGoButtonHandMessage{this, true});
        co_await engine::Seconds(kSecondsBetweenHints);
        Bus().Publish(ShowTutorialGoButtonHandMessage{this, false});
    }
    ActivateUiStep(TutorialStep::Go, CurrentTurn() == 1 ? 0 : 1);
}

// Shows the first thing that is missing in the plan.
void TutorialGame::Demonstrate()
{
    StopDemonstration();
    const Kick wanted = KickOfTurn();
    if (const auto circle = FirstEmptyCircle()) {
        // This comes before the effect is made, because it may take back the run whose pin is in
        // the way.
        UncoverHolder(*circle->Footballer);
        return StartEffect(engine::MakeRef<DragPlayerEffect>(*circle->Footballer, circle->Centre),
            wanted.IsShot ? "tutorial_advisor_text_4_1" : "tutorial_advisor_text_1_3");
    }
    // No circle is empty here, so the kicker has a ghost. The drag begins at the pin beside it,
    // where the ball is to be grasped.
    Footballer& ghost = *wanted.Kicker->GetGhost();
    const FixedVector2 pin = CircleOf(*wanted.Kicker)->Centre + FixedVector2{PlayerPinOffset, 0};
    if (wanted.IsShot)
        StartEffect(
            engine::MakeRef<DragShootBallEffect>(ghost, pin, wanted.Point), "tutorial_advisor_text_4_1");
    else
        StartEffect(
            engine::MakeRef<DragPassBallEffect>(ghost, pin, wanted.Point), "tutorial_advisor_text_2_1");
}

void TutorialGame::StartEffect(engine::Ref<DragEffect> effect, const char* textKey)
{
    Bus().Publish(feedback::ShowHintMessage{this, {HINT_TYPE, core::Loca::Get(textKey)}});
    _helpingHand = std::move(effect);
    _helpingHand->Start();
}

void TutorialGame::StopDemonstration()
{
    // The effect is kept after its end, which does no harm, as cancelling it twice has no further
    // result.
    if (_helpingHand)
        _helpingHand->Cancel();
}

void TutorialGame::EndLesson()
{
    // The end is announced while the pieces still exist; CleanUp comes after it.
    Bus().Publish(match::GameEndedMessage{this, {shared_from_this(), this}, {}});
    CleanUp();
    Bus().Publish(feedback::SetPopupManagerFlagMessage{this, feedback::PopupFlag::ShowDuringMatch, false});
}

void TutorialGame::GoToFirstMatch()
{
    const auto self = shared_from_this(); // The game manager lets go of the lesson for the next match.
    engine::Ref<VOGameTemplate> first = core::FindById(_games->GameTemplates(), "training_first_match");
    // The named template is preferred, then the first offline one; with neither the manager goes
    // to his club.
    if (!first)
        first = _games->FirstTemplate(GameType::Offline);
    if (!first)
        return GoToClub();
    EndLesson();
    _games->ShowMatchMakingWindow(first, Opposition::Offline);
    _games->SearchMatch(first, Opposition::Offline);
}

void TutorialGame::GoToClub()
{
    EndLesson();
    Bus().Publish(ui::Navigate{this, "MainWindow", ui::NavigateAction::Show, ui::kMainWindowMode});
}

void TutorialGame::CleanUp()
{
    if (IsCleanedUp())
        return;
    // The subscriptions go first, so that none of the messages sent below can start the hints
    // again.
    _tokens.clear();
    StopHints();
    // The spawner belongs to the start scene and may be gone before the match is.
    if (TutorialSpawnerComponent::Instance)
        Spawner().CleanUp();
    Bus().Publish(park_view::BlockCameraZoomMessage{this, false});
    Bus().Publish(feedback::ChangeScrollingTextsVisibilityMessage{this, true});
    Game::CleanUp();
}

}
