#include "match_flow/planning/PlanningInputModes.h"

#include "engine/input/Input.h"
#include "engine/scene/Object.h"
#include "feedback/hints/HintMessages.h"
#include "feedback/sound/Sounds.h"
#include "match/Game.h"
#include "match/actions/BallInput.h"
#include "match/actions/PlayerMoveInput.h"
#include "match/pictures/FigureOnScreen.h"
#include "match/pieces/GoalBehaviourModule.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "match_flow/tutorial/TutorialGame.h"
#include "park/agents/AnimationModule.h"
#include "park_view/marks/OverlayMessages.h"
#include "ui/over_world/WorldGUIUtils.h"
#include "world/GameEntity.h"
#include "world/GameEntityComponent.h"
#include "world/InputManager.h"

#include <cmath>
#include <limits>

namespace match_flow {
namespace {

using engine::Fixed;
using engine::FixedVector2;

constexpr Fixed kFingerOffset = 2; // The target lies so far beyond a finger, which would hide it.
constexpr const char* kPassIcon = "icon_ingame_pass";
constexpr float kNearMiss = 4; // So many pixels beside a team-mate still mean him.
constexpr Fixed kGoalReach = Fixed::Tenth * 3; // A target that lies so far before the goal is still a shot.

// Chooses between run, pass, shot and long kick by where the pointer is.
class PassAndShootAndMoveInputMode final : public world::InputMode {
public:
    explicit PassAndShootAndMoveInputMode(const match::PlanRequest& request)
        : _request(request)
        , _player(request.Player)
        , _footballer(&request.Player->Real())
    {
        if (request.MovePlayer) {
            const bool carries = request.HasBallPossession;
            _moveInput = engine::MakeRef<match::PlayerMoveInput>(
                *_player, carries ? match::Carrying::Ball : match::Carrying::Nothing);
        }
        _passInput = engine::MakeRef<match::PassBallInput>(*_player);
        _shootInput = engine::MakeRef<match::ShootBallInput>(*_player);
        _kickOffInput = engine::MakeRef<match::KickoffInput>(*_player);
    }

    // The first aim waits for the pointer's next event: the point that is known now may be an old one.
    void Start() override
    {
        _isStarted = true;
        ShowVisualState("ready");
        if (!_moveInput)
            feedback::Sounds::PlaySound("Stereo Out_gui_drag");
    }

    void SetDown(bool down, world::Cell, engine::Handle<world::GameEntity>) override
    {
        if (down)
            Aim();
        else
            _inputManager->StopInputMode(world::InputModeStop::Commit);
    }

    bool ShouldScrollAtBorder() const override { return false; }

private:
    void OnCurrentCellSet(world::Cell, bool) override
    {
        if (_isStarted)
            Aim();
    }

    void Aim()
    {
        if (!_player)
            return;
        const FixedVector2 aim{Fixed(_inputManager->HandledTouchX), Fixed(_inputManager->HandledTouchY)};
        TutorialGame* const lesson = TutorialGame::Of(*_player);
        const auto receiver = _moveInput ? nullptr : TeamMateUnderPointer();
        // In the lesson a run never turns into a shot.
        const bool mayShoot = _request.HasBallPossession && !receiver && !(lesson && _moveInput);
        FixedVector2 target = receiver ? receiver->Position() : BesideFinger(aim);
        if (mayShoot && !LeadsIntoGoal(target) && IsGoalUnderPointer())
            target = OpponentGoal().NearestInMouth(target);
        if (lesson && !_moveInput) {
            const std::optional<FixedVector2> point = lesson->SnapKick(*_player, target, aim);
            _missesLesson = !point;
            target = point.value_or(target);
        }
        const bool hitsGoal = mayShoot && LeadsIntoGoal(target);
        if (_moveInput && !hitsGoal) {
            _moveInput->SetMove(_player->Position(), target);
            if (lesson)
                lesson->SnapRun(*_moveInput, aim);
            Choose(_moveInput);
            ShowSign("");
        } else if (_player->IsGoalkeeper()
            && Distance(_player->Position(), receiver ? target : aim) > _passInput->MaxDistance()) {
            Kick(_kickOffInput, target, "icon_ingame_kickoff");
        } else if (hitsGoal && !_player->IsGoalkeeper()) {
            Kick(_shootInput, target, "icon_ingame_kick");
        } else if (receiver && !lesson) {
            Choose(_passInput);
            _passInput->SetReceiver(*receiver);
            ShowSign(kPassIcon);
        } else {
            Kick(_passInput, target, kPassIcon);
        }
    }

    static engine::Ray PointerRay()
    {
        return ui::WorldGUIUtils::MainCamera().ScreenRay(engine::Input::Current().Pointer);
    }

    // The two sides see the pitch from opposite touchlines.
    FixedVector2 BesideFinger(FixedVector2 aim) const
    {
        if (!engine::Input::Current().IsByFinger)
            return aim;
        return aim + FixedVector2{_player->Team().IsHomeTeam ? -kFingerOffset : kFingerOffset, 0};
    }

    // Returns the team-mate whose figure or ring is there, or nobody. One who is going to run is seen at both
    // ends of his run, and it is his ghost that is returned.
    engine::Handle<match::BasePlayerDataProvider> TeamMateUnderPointer() const
    {
        const glm::vec2 pointer = engine::Input::Current().Pointer;
        engine::Handle<match::BasePlayerDataProvider> found;
        float least = std::numeric_limits<float>::max();
        for (const auto& mate : _player->Game().GetEntitesForTeam(_player->Team())) {
            const auto ghost = mate->GetGhost();
            for (const auto& piece : {mate, ghost}) {
                if (!piece || mate == _footballer)
                    continue;
                const engine::Box figure = match::FigureOnScreen(*piece).Grown(kNearMiss);
                const float aside = std::abs(figure.Middle().x - pointer.x);
                if (figure.Contains(pointer) && aside < least) {
                    found = ghost ? ghost : mate;
                    least = aside;
                }
            }
        }
        return found;
    }

    const match::GoalBehaviourModule& OpponentGoal() const
    {
        return _player->Game().GetGoalForTeam(_player->Game().OpponentTeam());
    }

    bool IsGoalUnderPointer() const
    {
        const std::optional<engine::RayHit> hit = engine::Raycast(PointerRay(), {"Goal"});
        return hit
            && hit->Met->GetObject().GetAbove<world::GameEntityComponent>()->GameEntity()
            == OpponentGoal().Owner();
    }

    bool IsTooShort() const
    {
        const auto kick = engine::RefCast<match::BallInput>(_activeInput);
        return kick && kick->IsTooShort();
    }

    // The arrow of a run ends at its target. That of a pass goes on as far as the ball would roll.
    bool LeadsIntoGoal(FixedVector2 target) const
    {
        const FixedVector2 start = _player->Position();
        const Fixed distance = Distance(start, target);
        const Fixed roll =
            std::min(distance, _passInput->MaxDistance()) * Fixed(match::BallInput::EstBallDistanceFactor);
        const Fixed length = std::max(distance + kGoalReach, _moveInput ? 0 : roll);
        return distance > 0
            && OpponentGoal().IsEnteredBy(start, start + (target - start) / distance * length);
    }

    void Kick(const engine::Ref<match::BallInput>& kick, FixedVector2 target, const std::string& icon)
    {
        Choose(kick);
        kick->SetMove(target);
        ShowSign(IsTooShort() ? "icon_error" : icon);
    }

    // An empty name hides the sign.
    void ShowSign(const std::string& icon) { _bus->Publish(park_view::ShowActionSignMessage{this, icon}); }

    void Choose(const engine::Ref<match::GameInput>& input)
    {
        if (input == _activeInput)
            return;
        if (_activeInput)
            _activeInput->StopPreview();
        _activeInput = input;
        input->StartPreview();
        if (input.Get() == _moveInput.Get())
            ShowRange();
        else
            _bus->Publish(park_view::HideRangeMessage{this});
    }

    void ShowRange()
    {
        constexpr FixedVector2 kFar{1000, 1000};
        const glm::vec3 least = match::ToWorld(_player->PhysicsModule().NearestInPlayArea(-kFar));
        const glm::vec3 size = match::ToWorld(_player->PhysicsModule().NearestInPlayArea(kFar)) - least;
        _bus->Publish(park_view::ShowRangeMessage{this, match::ToWorld(_player->Position()),
            static_cast<float>(_moveInput->MaxDistance()),
            geometry::Rectangle2D(least.x, least.z, size.x, size.z)});
    }

    void ShowVisualState(const std::string& state)
    {
        if (_footballer)
            _footballer->Owner()->GetModule<park::AnimationModule>()->SetVisualState(state);
    }

    void CommitInternal() override
    {
        using Insert = match::BasePlayerDataProvider::Insert;
        if (_missesLesson)
            _bus->Publish(feedback::AnimateHintMessage{this});
        if (!_activeInput || !_player || IsTooShort() || _missesLesson) {
            CancelInternal();
            return;
        }
        _player->SetInput(_activeInput, _request.InsertInputAsFirst ? Insert::First : Insert::Last);
        if (!_moveInput)
            feedback::Sounds::PlaySound("Stereo Out_gui_drop");
    }

    void CancelInternal() override
    {
        if (!_footballer)
            return;
        if (_activeInput) {
            _activeInput->Reset();
            _activeInput->StopPreview();
        }
        ShowVisualState("default");
        _footballer->CancelPlanning();
    }

    void CleanUp() override
    {
        ShowSign("");
        _bus->Publish(park_view::HideRangeMessage{this});
        _bus->Publish(match::DeselectPlayersMessage{this});
    }

    const match::PlanRequest _request;
    const engine::Handle<match::BasePlayerDataProvider> _player; // It may be a ghost.
    const engine::Handle<match::BasePlayerDataProvider> _footballer;
    core::EnsuredService<world::IInputManager> _inputManager;
    core::EnsuredService<core::IMessageBus> _bus;

    engine::Ref<match::PlayerMoveInput> _moveInput; // It is empty when the gesture cannot plan a run.
    engine::Ref<match::PassBallInput> _passInput;
    engine::Ref<match::BallInput> _shootInput, _kickOffInput;
    engine::Ref<match::GameInput> _activeInput; // The one that is previewed; empty before the first aim.
    bool _isStarted = false;
    bool _missesLesson = false; // The kick is not the one that the tutorial asks for.
};

}

engine::Ref<world::IInputMode> GetInputMode(match::BasePlayerDataProvider& player, match::Gesture gesture)
{
    TutorialGame* const lesson = TutorialGame::Of(player);
    if (lesson && player.IsOwn())
        lesson->StopDemonstration(); // It has turned the footballer, and the gesture notes where he looks.
    const std::optional<match::PlanRequest> request = player.BeginPlanning(gesture);
    if (!request)
        return {};
    if (lesson && request->MovePlayer && !lesson->CanPlayerMove(*request->Player)) {
        request->Player->SetSelected(false);
        request->Player->CancelPlanning();
        return {};
    }
    return engine::MakeRef<PassAndShootAndMoveInputMode>(*request);
}

}
