#include "core/Localization.h"
#include "engine/canvas/Events.h"
#include "engine/canvas/Rect.h"
#include "engine/scene/Collider.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/hints/HintMessages.h"
#include "match/Game.h"
#include "match/actions/PlayerMoveInput.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "match_flow/planning/PlanningInputModes.h"
#include "match_flow/planning/PlayerInfoMessages.h"
#include "match_flow/planning/SingleActionInputModes.h"
#include "match_flow/tutorial/TutorialGame.h"
#include "park/InstanceManager.h"
#include "park/agents/AnimationModule.h"
#include "park/entities/PinModule.h"
#include "park_view/camera/ParkInputComponent.h"
#include "park_view/entities/EntityInteractionModule.h"
#include "park_view/entities/MeshRenderModule.h"
#include "park_view/marks/ContextMenuMessages.h"
#include "park_view/marks/Pin.h"
#include "ui/ViewModelBehavior.h"
#include "world/GameEntity.h"

// How the player gets hold of a footballer: by his figure, by his ghost, or by the ball that hangs above
// either.
namespace match_flow {
namespace {

using match::BasePlayerDataProvider;
using park_view::PinBaseType;
using Config = engine::Ref<park_view::PinConfig>;

constexpr float kHighlightSeconds = 1.5f;
constexpr const char *kPassIcon = "icon_ingame_pass", *kShotIcon = "icon_ingame_kick";

// Returns whether a gesture has begun. None does while another one lasts.
bool StartPlanning(BasePlayerDataProvider& player, match::Gesture gesture)
{
    const core::EnsuredService<world::IInputManager> inputManager;
    const engine::Ref<world::IInputMode> mode =
        inputManager->IsDefaultInputMode() ? GetInputMode(player, gesture) : nullptr;
    if (mode)
        inputManager->StartInputMode(mode);
    return static_cast<bool>(mode);
}

template <class Kick>
void StartKick(BasePlayerDataProvider& footballer, const char* icon)
{
    const core::EnsuredService<world::IInputManager> inputManager;
    if (!inputManager->IsDefaultInputMode())
        return;
    if (const auto mode = MakeMoveBallInputMode(engine::MakeRef<Kick>(footballer), icon))
        inputManager->StartInputMode(mode);
}

// A footballer who has a plan stands ready.
void RelaxWithoutPlan(const BasePlayerDataProvider& footballer)
{
    if (!footballer.GetInput() || footballer.GetInput()->Inputs().empty())
        footballer.Owner()->GetModule<park::AnimationModule>()->SetVisualState("default");
}

void OnPlanTakenBack(const BasePlayerDataProvider& footballer)
{
    RelaxWithoutPlan(footballer);
    if (TutorialGame* const lesson = TutorialGame::Of(footballer))
        lesson->OnPlanTakenBack();
}

// A drag plans, and a tap takes back.
class PlayerTouchModule final : public world::IGameEntityModule,
                                public park_view::IEntityClickedModule,
                                public park_view::IEntityHeldDownHandler,
                                public park_view::IPinActionHandler,
                                public park_view::IContextMenuButtonProvider,
                                public IBallTouchHandler {
public:
    bool EntityClicked(bool ownPark) override
    {
        BasePlayerDataProvider& footballer = Player().Real();
        if (ownPark && footballer.Game().TurnActive()) {
            footballer.TakeBackRun();
            OnPlanTakenBack(footballer);
        }
        return false;
    }

    void EntityHeldDown(world::Cell) override
    {
        _bus->Publish(park_view::HideContextMenuMessage{this});
        StartPlanning(Player(), match::Gesture::Hold);
    }

    // When there is no kick to take back, a hand shows how to plan one.
    void CommitPinAction(park_view::Pin& pin) override
    {
        if (pin.Config()->PinBaseType != PinBaseType::BallPin)
            return;
        if (BasePlayerDataProvider& footballer = Player().Real(); Player().TakeBackKick()) {
            OnPlanTakenBack(footballer);
            return;
        }
        const glm::vec3 from = pin.Transform().Position() + glm::vec3(0, 0.5f, 0);
        feedback::EffectsHelper::PlayMove(*_bus.Service(), "help_hand_wip", 1, from,
            from + glm::vec3(1.5f, -1.5f, 0), {}, "MoveHandEffect");
        if (Player().Game().IsTutorial()) {
            _bus->Publish(feedback::ShowHintMessage{this,
                {.HintType = "PassHand",
                    .Text = core::Loca::Get("tutorial_pass_pin_clicked"),
                    .LifeTime = 2.5f}});
        }
    }

    // No footballer opens a menu by himself; these are for whoever opens PlayerContextMenu above him.
    std::vector<park_view::ContextMenuButtonConfig> GetButtonConfig() override
    {
        const engine::Handle<BasePlayerDataProvider> player = &Player();
        if (!player->IsOwn() || !player->Game().TurnActive())
            return {};
        if (player->Game().IsTutorial() && !player->IsGoalkeeper())
            return {};
        const park_view::ContextMenuButtonConfig abort{"", "icon_error", [player] { Abort(player->Real()); }};
        if (player->Data().IsGhost)
            return {abort};

        std::vector<park_view::ContextMenuButtonConfig> buttons{
            {"", "icon_ingame_move", [player] { StartPlanning(*player, match::Gesture::Hold); }}};
        if (!player->HoldsBall())
            return buttons;
        if (player->IsGoalkeeper()) {
            buttons.push_back(KickButton<match::KickoffInput>(kPassIcon));
            return buttons;
        }
        buttons.insert(buttons.end(), {KickButton<match::PassBallInput>(kPassIcon), abort});
        if (player->PhysicsModule().GoalInReach(engine::Fixed::Tenth * 15))
            buttons.push_back(KickButton<match::ShootBallInput>(kShotIcon));
        return buttons;
    }

    void OnBallClicked() override { EntityClicked(true); }

    void OnBallHeldDown() override
    {
        if (Player().Game().IsTutorial()) // No kick from where he stands counts there.
            StartPlanning(Player(), match::Gesture::Hold);
        else if (Player().IsGoalkeeper())
            StartKick<match::KickoffInput>(Player(), kPassIcon);
        else if (Player().PhysicsModule().GoalInReach(1))
            StartKick<match::ShootBallInput>(Player(), kShotIcon);
        else
            StartKick<match::PassBallInput>(Player(), kPassIcon);
    }

private:
    static void Abort(BasePlayerDataProvider& footballer)
    {
        footballer.ResetAndRemoveInput();
        OnPlanTakenBack(footballer);
    }

    template <class Kick>
    park_view::ContextMenuButtonConfig KickButton(const char* icon) const
    {
        return {"", icon, [player = engine::Handle(&Player()), icon] { StartKick<Kick>(*player, icon); }};
    }

    BasePlayerDataProvider& Player() const { return *Owner()->GetModule<BasePlayerDataProvider>(); }

    core::EnsuredService<core::IMessageBus> _bus;
};

// The ball above a footballer's head. Its drag goes on as a drag on the pitch.
class DragPin final : public park_view::Pin, public engine::IDrag {
public:
    void OnBeginDrag(engine::PointerEvent& event) override
    {
        if (const auto player = Player(); player && StartPlanning(*player, match::Gesture::DragBall))
            event.Dragged = &park_view::ParkInputComponent::Instance->GetObject();
    }
    void OnDrag(engine::PointerEvent&) override { }

    static const engine::Table kTable;

private:
    void Created() override { _fullSize = engine::Rect::Of(GetObject()).AskedSize(); }

    // While he is dragged or has a run, his pin is a small one: it may hang just where his ghost stands.
    void Update(float) override
    {
        if (const auto player = Player()) {
            const bool isBusy = !player->Data().IsGhost && (player->Selected() || player->GetGhost());
            engine::Rect::Of(GetObject()).SetSize(_fullSize * (isBusy ? 0.62f : 1));
        }
    }

    // Returns null once he is gone.
    engine::Handle<BasePlayerDataProvider> Player() const
    {
        const engine::Handle<world::GameEntity> owner =
            engine::RefCast<park_view::DragPinConfig>(Config())->Entity;
        return owner ? owner->GetModule<BasePlayerDataProvider>() : nullptr;
    }

    glm::vec2 _fullSize{0};
};

const engine::Table DragPin::kTable = engine::Describe<DragPin, park_view::Pin>("DragPin");

// Stands on the model of a footballer or a ghost. It gives the entity the modules that answer to the pointer,
// which a match without pictures does without, and keeps the right pin above him.
class PlayerHandling final : public ui::ViewModelBehavior, public park_view::IEntityView {
public:
    void BindEntity(world::GameEntity& entity) override
    {
        if (entity.GetModule<BasePlayerDataProvider>()->Data().IsPicture) {
            for (engine::Collider* const outline :
                GetObject().GetAllBelow<engine::Collider>(engine::Inactive::Include))
                outline->GetObject().SetActive(false);
            return;
        }
        if (!entity.HasModule<PlayerTouchModule>()) {
            const auto instances = core::EnsuredService<park::IInstanceManager>().Service();
            entity.AddModule(
                engine::MakeRef<park::PinModule>(_bus.Service(), instances, park::PinPosition::Transform));
            entity.AddModule(engine::MakeRef<park_view::EntityInteractionModule>(_bus.Service(), instances));
            entity.AddModule(engine::MakeRef<PlayerTouchModule>());
        }
        _player = entity.GetModule<BasePlayerDataProvider>();
        _pinModule = entity.GetModule<park::PinModule>();

        _highlightPin =
            engine::MakeRef<park_view::PinConfig>("highlight_team_pin", PinBaseType::PlayerHighlight);
        _playerInfoPin = engine::MakeRef<park_view::PinConfig>("player_info_pin", PinBaseType::PlayerInfo);
        _playerInfoPin->Data = _player->Data();
        if (_player->IsOwn())
            _ballPin = engine::MakeRef<park_view::DragPinConfig>("ball_pin", &entity, PinBaseType::BallPin);
        else
            _ballPin =
                engine::MakeRef<park_view::PinConfig>("opponent_ball_pin", PinBaseType::OpponentBallPin);
        _ballPin->IconName = "icon_ingame_football_large";
        _ballPin->ShowOffSceen = _player->IsOwn();
        _ballPin->Sorting = park_view::PinSorting::High;
        for (const Config& pin : {_highlightPin, _playerInfoPin, _ballPin})
            pin->IsBurstPin = pin->RemoveOnClick = false;
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        On<ShowPlayerInfoMessage>([this](auto& message) { _showsInfo = message.Show; });
        On<match::TurnStartedEndedMessage>([this](auto&) { _highlightSeconds = kHighlightSeconds; });
    }

    void Update(float seconds) override
    {
        _highlightSeconds -= seconds;
        if (!_player || !_player->Data().Game)
            return;
        const Config wanted = WantedPin();
        if (_shownPin && _shownPin != wanted)
            _pinModule->HidePin(_shownPin);
        if (wanted)
            _pinModule->ShowPin(wanted); // also again, when the pin of an input mode had taken its place
        _shownPin = wanted;
        const engine::Ref<match::ChainInput>& plan = _player->GetInput();
        if (const auto pass = plan ? plan->First<match::PassBallInput>() : nullptr)
            pass->UpdatePreview();
    }

    Config WantedPin() const
    {
        if (!_player->Game().TurnActive())
            return {};
        if (_player->Data().IsGhost)
            return TakesBallAlong(_player->Real()) && !_showsInfo ? _ballPin : nullptr;
        if (_showsInfo)
            return _playerInfoPin;
        if (_player->HoldsBall())
            return _ballPin;
        const bool isIdle = _player->IsOwn() && !_player->Selected() && !_player->GetInput();
        return isIdle && _highlightSeconds > 0 ? _highlightPin : nullptr;
    }

    static bool TakesBallAlong(const BasePlayerDataProvider& footballer)
    {
        const engine::Ref<match::ChainInput>& plan = footballer.GetInput();
        const engine::Ref<match::PlayerMoveInput> run =
            plan ? plan->First<match::PlayerMoveInput>() : nullptr;
        return run ? run->CarriesBall() : footballer.HoldsBall() && !footballer.KicksFirst();
    }

    engine::Handle<BasePlayerDataProvider> _player;
    engine::Handle<park::PinModule> _pinModule;
    Config _highlightPin, _playerInfoPin, _ballPin;
    Config _shownPin;
    bool _showsInfo = false;
    float _highlightSeconds = 0; // that are left
};

const engine::Table PlayerHandling::kTable =
    engine::Describe<PlayerHandling, ui::ViewModelBehavior>("PlayerHandling");

}
}
