/*
 * Plays a match by hand and checks what appears above footballers and goals: context menus, pins,
 * highlight arrows and the drag cursor. Marks are mostly asked for by messages on the bus or
 * through a footballer's pin module, then counted and read as objects below their layers. Menus
 * and taps lead on to the input modes, so the tests also look at the plan a footballer ends up
 * with. Two small modules at the top stand in for game entities that offer a button or accept a
 * drop.
 */
#include "engine/canvas/Control.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Pointers.h"
#include "feedback/tooltips/ToolTipManager.h"
#include "match/pieces/GoalBehaviourModule.h"
#include "match_flow/MatchByHand.h"
#include "match_flow/planning/SingleActionInputModes.h"
#include "model/economy/Price.h"
#include "park/entities/PinModule.h"
#include "park_view/entities/EntityInteractionModule.h"
#include "park_view/entities/MeshRenderModule.h"
#include "park_view/marks/ContextMenuMessages.h"
#include "park_view/marks/HighlightMessages.h"
#include "support/Match.h"
#include "ui/drag/DragDropManager.h"
#include "ui/over_world/WorldGUIUtils.h"
#include "world/GameEntity.h"

#include <gtest/gtest.h>

#include <memory>

namespace park_view {
namespace {

struct ButtonThatCountsDown final : world::IGameEntityModule,
                                    IContextMenuButtonProvider,
                                    IContextMenuButtonHandler {
    // The label is set here and not in the button's config, so the text shows up only if the
    // preparation runs before the config is read.
    void OnContextMenuButtonsPrepare() override { Label = "Ready"; }
    std::vector<ContextMenuButtonConfig> GetButtonConfig() override
    {
        return {{.Label = Label,
            .RemainingSeconds = 2,
            .Priority = ContextMenuButtonPriority::Normal,
            .ToolTip = "Soon"}};
    }

    std::string Label;
};

// Accepts a dragged int and nothing else, and logs the calls in one string, so a test can compare
// their number and order at once.
struct TakerOfNumbers final : world::IGameEntityModule,
                              IEntityDropHandler,
                              IEntityDragOverHandler,
                              IDragTargetEntityModule {
    bool MayDrop(const std::any& item) const override { return item.type() == typeid(int); }
    void HandleDrop(const std::any&) override { Log += "drop "; }
    void HandleDragOver(const std::any&) override { Log += "over "; }

    std::string Log;
};

class MarksAboveFootballers : public testing::Test, public test::MatchByHand {
protected:
    void OpenMenu(Footballer& footballer, const std::string& menu = "PlayerContextMenu")
    {
        // The menu belongs to the entity that owns the footballer. The wait lets it open before
        // its buttons are looked up.
        Get<core::IMessageBus>()->Publish(ShowContextMenuMessage{this, menu, footballer.Owner()});
        Hand.Wait(0.3);
    }

    std::vector<engine::Graphic*> Arrows()
    {
        // Looked up afresh on each call, since a new message replaces the arrows and pointers from
        // an earlier call may be stale.
        return Runtime.FindObject("Highlights")->GetAllBelow<engine::Graphic>();
    }

    std::vector<engine::Control*> Buttons()
    {
        return Runtime.FindObject("Menus")->GetAllBelow<engine::Control>();
    }
};

TEST_F(MarksAboveFootballers, AButtonOfAFootballersMenuAndATapPlanAPass)
{
    Start();
    Footballer& holder = Own(4);
    GiveBall(holder, {42, 40});
    OpenMenu(holder);
    Picture("menu");
    EXPECT_TRUE(holder.Selected());
    // Button 1 is the pass, after the move. The click closes the menu and starts aiming, so the
    // following tap on the grass sets the target and does not select anything.
    Hand.Click(Buttons().at(1)->GetObject());
    EXPECT_TRUE(Buttons().empty());
    Picture("aiming_by_button");
    Tap(Pixels({46, 44}));
    ASSERT_EQ(PlanOf(holder), "pass");
    EXPECT_TRUE(test::IsAt(holder.GetInput()->First<match::BallInput>()->Target, 46, 44, 0.05));
    Hand.Wait(0.3);
    EXPECT_TRUE(BallPinOf(holder));

    OpenMenu(holder);
    // With this footballer button 2 is the one that takes the plan back, which leaves an empty
    // plan.
    Hand.Click(Buttons().at(2)->GetObject());
    EXPECT_EQ(PlanOf(holder), "");
}

TEST_F(MarksAboveFootballers, TheButtonsAndAHoldOnTheBallSuitWhoHeIsAndWhereHeStands)
{
    Start();
    const auto iconsOf = [](Footballer& piece) {
        std::string icons;
        for (const auto& button : piece.Owner()->GetModule<IContextMenuButtonProvider>()->GetButtonConfig())
            icons += button.Icon.substr(button.Icon.rfind('_'));
        return icons;
    };
    // The same hold on the ball and tap give different plans. From (42, 53) the kick button is
    // offered, but a ball to row 59 is still a pass; from row 57 to (43, 61) it is a shot. Number
    // 0 kicks over 16 rows, while 2 rows give no plan at all.
    const struct {
        size_t Number;
        glm::vec2 Place, Target;
        const char *Icons, *Plan;
    } cases[] = {
        {4, {42, 40}, {42, 46}, "_move_pass_error", "pass"},
        {4, {42, 53}, {42, 59}, "_move_pass_error_kick", "pass"},
        {4, {42, 57}, {43, 61}, "_move_pass_error_kick", "shot"},
        {0, {42, 20}, {42, 36}, "_move_pass", "kick"},
        {0, {42, 20}, {42, 22}, "_move_pass", ""}, // It is too short.
    };
    for (const auto& one : cases) {
        Footballer& holder = Own(one.Number);
        GiveBall(holder, one.Place);
        EXPECT_EQ(iconsOf(holder), one.Icons);
        holder.Owner()->GetModule<match_flow::IBallTouchHandler>()->OnBallHeldDown();
        Tap(Pixels(one.Target));
        EXPECT_EQ(PlanOf(holder), one.Plan);
        // The next case may use the same footballer, who must start it without a plan.
        holder.RemoveInput();
    }
    EXPECT_EQ(iconsOf(Own(2)), "_move");
    EXPECT_FALSE(match_flow::MakePlayerMoveInputMode(Own(0))); // A keeper does not run with the ball.

    GiveBall(Own(2), {50, 30});
    Get<world::IInputManager>()->StartInputMode(match_flow::MakePlayerMoveInputMode(Own(2)));
    Hand.Wait(0.6);
    Picture("running_by_mode");
    // The tap ends the run at (50, 34), where a ghost now stands for him. The ghost has a menu of
    // its own, with nothing but the button that takes the plan back.
    Tap(Pixels({50, 34}));
    EXPECT_TRUE(test::IsAt(Own(2).GetGhost()->Position(), 50, 34, 0.05));
    EXPECT_EQ(iconsOf(*Own(2).GetGhost()), "_error");
    Get<world::IInputManager>()->StartInputMode(match_flow::MakePlayerMoveInputMode(Own(2)));
    // Leaving the mode by the back key must not cost him the run he had planned before.
    Hand.Press(engine::Key::Back);
    EXPECT_TRUE(test::IsAt(Own(2).GetGhost()->Position(), 50, 34, 0.05));

    // Holding the plan here keeps it alive while he is without one, so that it can be handed back
    // to him unchanged. A click on the ball then clears it, as the plan is his again.
    const engine::Ref<match::ChainInput> plan = Own(2).GetInput();
    Own(2).UpdateInput({});
    EXPECT_EQ(PlanOf(Own(2)), "");
    Own(2).UpdateInput(plan);
    Own(2).Owner()->GetModule<match_flow::IBallTouchHandler>()->OnBallClicked();
    EXPECT_EQ(PlanOf(Own(2)), "");
}

TEST_F(MarksAboveFootballers, AMenuWithAnOverlayLiftsItsFootballerUntilItCloses)
{
    Start();
    GiveBall(Own(4), {46, 53});
    const engine::Object& model = *ModelOf(*Own(4).Owner());
    OpenMenu(Own(4), "PlayerSpotlightMenu");
    Picture("menu_overlay");
    // The layer is read again at each check, because the overlay works by moving the model to a
    // layer that the menu's own camera draws and the main camera does not. Closing the menu must
    // put the layer back and remove that camera.
    EXPECT_FALSE(ui::WorldGUIUtils::MainCamera().Sees(model.Layer()));
    EXPECT_TRUE(Runtime.FindObject("ContextMenuCamera")->Get<engine::Camera>()->Sees(model.Layer()));
    Tap({300, 560});
    EXPECT_TRUE(ui::WorldGUIUtils::MainCamera().Sees(model.Layer()));
    EXPECT_FALSE(Runtime.FindObject("ContextMenuCamera"));
}

TEST_F(MarksAboveFootballers, AFootballerHearsOfADragOverHimAndTakesItsItemOnce)
{
    Start();
    const auto taker = engine::MakeRef<TakerOfNumbers>();
    Own(2).Owner()->AddModule(taker);
    // Writes into the footballer's log, so that refusals and drops appear in one sequence.
    const engine::Subscription refusal = Get<core::IMessageBus>()->Subscribe<ui::NoDropTargetFoundMessage>(
        [&](auto&) { taker->Log += "refused "; });
    // A second target with a log of its own. It lets the test see that arrows show the possible
    // targets during a drag and go when it ends.
    Match->GetGoalForTeam(Match->UserTeam()).Owner()->AddModule(engine::MakeRef<TakerOfNumbers>());
    ui::DragDropManager& drags = *Get<ui::DragDropManager>();
    // The first round drops on the footballer and the second four units beside him, where nobody
    // takes the item.
    for (const float aside : {0.f, 4.f}) {
        Hand.Down({640, 690});
        ASSERT_TRUE(drags.DoDragDrop(7, engine::Sprite::Load("icon_team"), {}, ui::DragCursorType::Default));
        // The finger is already down when the drag begins. It is handed over to the drag object,
        // so that the moves and the release that follow go there.
        engine::Pointers::HandOver(*engine::Pointers::Current().FindDown(0), drags.GetObject());
        const engine::Transform& cursor = drags.Cursor()->Transform();
        const float rest = cursor.LocalPosition().y;
        drags.Cursor()->OnBounceCursor();
        Frames(5);
        EXPECT_NEAR(cursor.LocalPosition().y, rest + 100, 10);
        // MoveBy takes a distance, so the starting point (640, 690) is taken off the goal's
        // pixels.
        Hand.MoveBy(Pixels(PlaceOf(Own(2)) + glm::vec2(0, aside), 1) - glm::vec2(640, 690));
        Picture(aside == 0 ? "drag_over" : "drag_beside");
        EXPECT_EQ(drags.Cursor()->Highlight->IsActive(), aside == 0);
        EXPECT_EQ(Arrows().size(), 1u); // above the goal
        Hand.Up();
        EXPECT_TRUE(Arrows().empty());
    }
    // One hover, one drop and one refusal over both rounds: further moves over him do not repeat
    // the hover, and the refused item does not reach him.
    EXPECT_EQ(taker->Log, "over drop refused ");
}

TEST_F(MarksAboveFootballers, AButtonStopsCountingAtZero)
{
    Start();
    Own(4).Owner()->AddModule(engine::MakeRef<ButtonThatCountsDown>());
    OpenMenu(Own(4));
    const engine::Label& text = *Buttons().at(0)->GetObject().GetBelow<engine::Label>();
    EXPECT_NE(text.Text(), "Ready");
    Hand.Hover(test::Hand::MiddleOf(Buttons().at(0)->GetObject()));
    // With the 0.3 seconds of opening, more than the button's 2 seconds have gone by. The text
    // must have settled on the label and not count on below zero. The same label object is read
    // before and after, so the menu may not be rebuilt meanwhile.
    Hand.Wait(3);
    Picture("menu_tooltip");
    EXPECT_EQ(text.Text(), "Ready");
    EXPECT_EQ(feedback::ToolTipManager::Instance().Current()->GetObject().GetBelow<engine::Label>()->Text(),
        "Soon");
}

TEST_F(MarksAboveFootballers, TextsProgressAndArrowsFollowWhatTheyAreGiven)
{
    Start();
    Hand.Wait(2); // The triangles of the turn's start go.
    const auto count = std::make_shared<int>(1);
    const auto words = engine::MakeRef<PinConfig>("words", PinBaseType::RaisingPin);
    // The pin gets a function and not a text. The shared count lets the test change the answer
    // later, while the function's own copy keeps the number alive as long as the pin needs it.
    words->Data = PinInfo([count] { return std::to_string(*count); });
    Own(1).Owner()->GetModule<park::PinModule>()->ShowPin(words);
    const auto progress = engine::MakeRef<PinConfig>("progress", PinBaseType::ProgressPin);
    const auto amounts = engine::MakeRef<PinProgressData>(PinProgressData{1, 3, {}, true});
    progress->Data = amounts;
    const auto price = engine::MakeRef<PinConfig>("price", PinBaseType::RaisingPin);
    // A price in two currencies, one in the price itself and one among its parts, so its pin needs
    // two labels.
    economy::Price parts(economy::Currency::Default, 5000);
    parts.Parts.push_back({economy::Currency::Premium, 3});
    price->Data = parts;
    Own(4).Owner()->GetModule<park::PinModule>()->ShowPin(price);
    Own(5).Owner()->GetModule<park::PinModule>()->ShowPin(
        engine::MakeRef<PinConfig>("icon_error", PinBaseType::RedPin));
    Own(0).Owner()->GetModule<park::PinModule>()->ShowPin(PinTemplate::PIN_FINISH());
    Own(2).Owner()->GetModule<park::PinModule>()->ShowPin(progress);
    Get<core::IMessageBus>()->Publish(
        ShowEntityHighlightArrowsMessage{this, {Own(4).Owner()}, {}, {Own(5).Owner()}});
    Hand.Wait(0.3);
    Picture("marks");
    const engine::Object& pins = *Runtime.FindObject("Pins");
    EXPECT_EQ(Arrows().size(), 2u);
    // The arrows counted before belong to the first and third list of the message, one footballer
    // in each.
    EXPECT_EQ(pins.FindChild("Normal/PricePin")->GetAllBelow<engine::Label>().size(), 2u);
    const engine::Object& finished = *pins.FindChild("Normal/ProgressPin/Pin/Finished");
    EXPECT_FALSE(finished.IsActive());

    *count = 2;
    // The progress goes from 1 of 3 to 3 of 3 in the object that the pin already holds. No pin is
    // shown again, so the new text and the finished mark can only come from reading the data anew.
    amounts->CurrentProgressAmount = 3;
    // A message without entities takes all arrows away.
    Get<core::IMessageBus>()->Publish(ShowEntityHighlightArrowsMessage{this});
    Frames(2);
    EXPECT_EQ(pins.FindChild("Normal/RaisingPin")->GetBelow<engine::Label>()->Text(), "2");
    EXPECT_TRUE(Arrows().empty());
    EXPECT_TRUE(finished.IsActive());
    Hand.Wait(0.5);
    Picture("marks_finished");
}

TEST_F(MarksAboveFootballers, AFootballerAsksForAPinOnceAndTakesItBackOnce)
{
    Start();
    const engine::Ref<PinConfig> pin = PinTemplate::PIN_FINISH();
    std::string asked;
    const auto note = [&](const std::string& what) {
        // The name is copied into the returned function, because the parameter is gone by the time
        // a message arrives. Comparing the config keeps pins that others ask for out of the log.
        return [&asked, pin, what](auto& message) { asked += message.Config == pin ? what : ""; };
    };
    const engine::Subscription tokens[] = {Get<core::IMessageBus>()->Subscribe<ShowPinMessage>(note("show ")),
        Get<core::IMessageBus>()->Subscribe<HidePinMessage>(note("hide "))};
    park::PinModule& pins = *Own(1).Owner()->GetModule<park::PinModule>();
    // Hiding a pin that is not shown sends nothing, and neither does showing it twice or hiding it
    // twice. Five calls thus leave one message of each kind.
    pins.HidePin(pin);
    pins.ShowPin(pin);
    pins.ShowPin(pin);
    pins.HidePin(pin);
    pins.HidePin(pin);
    EXPECT_EQ(asked, "show hide ");
}

TEST_F(MarksAboveFootballers, ArrowsFollowOnlyMovingEntitiesAndGradesCanBeLeftOut)
{
    Start();
    const engine::Handle<world::GameEntity> goal = Match->GetGoalForTeam(Match->UserTeam()).Owner();
    // Builds a second set of layers beside the match's own, with red arrows switched off. The
    // arrows are looked up below this set, so those of the match do not count.
    engine::Object& layers = Add("Layers layer=UI < match/PinLayers + Canvas\n"
                                 "    Highlights + EntityHighlightRenderComponent ShowRedArrows=false");
    for (const bool isMoving : {false, true}) {
        // Puts the goal back to the start of the round, as the previous round left it at row 40.
        goal->Spatial->MoveTo(40, 30, 0);
        Get<core::IMessageBus>()->Publish(
            ShowEntityHighlightArrowsMessage{this, {}, {goal}, {goal}, {}, isMoving});
        Frames(2);
        const std::vector<engine::Graphic*> arrows =
            layers.FindChild("Highlights")->GetAllBelow<engine::Graphic>();
        // The goal stands in two lists of the message, but the red arrow is left out, so a single
        // one remains.
        ASSERT_EQ(arrows.size(), 1u);
        EXPECT_EQ(arrows[0]->GetObject().Name, "hasNoSpace");
        const float before = arrows[0]->Rect().Position().x;
        goal->Spatial->MoveTo(40, 40, 0);
        Frames(1);
        // The goal moved after the arrow was made. The arrow goes along if the message said that
        // its entities move, and otherwise stays where it was first put.
        EXPECT_EQ(arrows[0]->Rect().Position().x != before, isMoving);
    }
}

}
}
