/*
 * Plays matches through the real screen with a simulated mouse, finger and keyboard, and checks
 * the plans, marks and dialogs that result. Start sets up a match and must come before anything
 * that touches Match or a footballer; GiveBall then fixes who holds the ball. DragFootballer and
 * DragBall leave the pointer down, so a test can look at the unfinished gesture, and Hand.Up ends
 * it and makes the plan. PlanOf then gives the plan as words in the order of play, such as "run
 * shot".
 */
#include "engine/canvas/Label.h"
#include "feedback/popups/PopupManager.h"
#include "match/GameSimulator.h"
#include "match/opponent/GameKI.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/GoalBehaviourModule.h"
#include "match_flow/Emotes.h"
#include "match_flow/GameManager.h"
#include "match_flow/MatchByHand.h"
#include "model/match_flow/VOGameTemplate.h"
#include "park_view/camera/CameraComponent.h"
#include "park_view/marks/GroundShapes.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

namespace match_flow {
namespace {

using Seat = test::MatchByHand::Seat;

// Brings a place of the simulation into the flat ground coordinates that PlaceOf and the drags
// use, so that the two can be compared.
glm::vec2 Flat(engine::FixedVector2 place) { return park_view::OnGround(match::ToWorld(place)); }

// An opponent who does nothing but play the ball over the far touchline.
struct KickIntoTouch final : match::IGameKI {
    match::Actions CreateOpponentActions(match::Game& game, const match::GameTeam&) override
    {
        // Somebody must hold the ball when the turn is planned, as the result is dereferenced at
        // once. The throw-in test gives it to an opponent first.
        const auto pass = engine::MakeRef<match::PassBallInput>(*game.GetPlayerWithBallPossession());
        // SetMove takes the place to reach and not an offset, hence the start is part of the sum.
        pass->SetMove(pass->Start() - engine::FixedVector2{4, 0});
        const auto chain = engine::MakeRef<match::ChainInput>();
        chain->AddInput(pass);
        return {chain};
    }
};

class PlayingByHand : public testing::Test, public test::MatchByHand {
protected:
    // Needs a planned run, since the first move input is used unchecked. Tests therefore assert
    // the plan "run" before they ask for its target.
    glm::vec2 RunOf(const Footballer& footballer)
    {
        return Flat(footballer.GetInput()->First<match::PlayerMoveInput>()->Target);
    }

    static glm::vec3 View() { return park_view::CameraComponent::Instance->GetCurrentWorldViewPosition(); }

    // Shapes the marks anew for the main camera at each call, so the mesh shows their present
    // state.
    engine::Mesh Marks()
    {
        engine::Mesh mesh;
        Runtime.FindObject("Marks")->Get<engine::ShapeRenderer>()->Shape(
            ui::WorldGUIUtils::MainCamera(), mesh);
        return mesh;
    }

    // Counts indices, so 0 means that no mark is drawn at all, and a larger number means that more
    // is drawn.
    size_t DrawnMarks() { return Marks().Indices.size(); }

    std::string TextOf(const std::string& path) { return Control(path).GetBelow<engine::Label>()->Text(); }

    // The holder shoots when he can and runs at the goal otherwise. The others go for the ball or ahead of
    // it.
    void PlanTurn()
    {
        const glm::vec2 goal = Flat(Match->GetGoalForTeam(Match->OpponentTeam()).Position());
        const glm::vec2 ball = Flat(Match->GetBall()->Position());
        // Null while nobody has the ball; then the own players chase it as they do when the
        // opponent holds it.
        const auto holder = Match->GetPlayerWithBallPossession();
        const bool attacks = holder && holder->IsOwn();
        // The keeper shoots from any distance because he can't run with the ball. The others run 8
        // towards the goal until they are closer than 16.
        if (attacks && (holder->IsGoalkeeper() || glm::distance(ball, goal) < 16))
            DragBall(*holder, goal + glm::vec2(1, 0));
        else if (attacks)
            DragFootballer(*holder, ball + glm::normalize(goal - ball) * 8.f);
        // Ends whichever of the two drags was begun above.
        if (attacks)
            Hand.Up();
        for (size_t number = 3; number < 6; ++number) {
            // The holder has his plan already, and another drag would change it.
            if (Own(number).HoldsBall())
                continue;
            // Spreads players 3, 4 and 5 to -6, 0 and 6, so that they don't all run to one spot.
            // In defence a quarter of that, -1.5 to 1.5, keeps them near the ball.
            const glm::vec2 aside(static_cast<float>(number) * 6 - 24, 0);
            DragFootballer(Own(number), attacks ? glm::mix(ball, goal, 0.4f) + aside : ball + aside / 4.f);
            Hand.Up();
        }
    }

    void PlayToTheWhistle(const std::string& side)
    {
        // Names of the pictures already taken, so that each is taken once in a match however often
        // its moment comes.
        std::set<std::string> seen;
        const auto picture = [&](bool isTheMoment, const std::string& name, int framesLater) {
            // The order matters: a name is only marked as seen when its moment has come.
            if (!isTheMoment || !seen.insert(name).second)
                return;
            // Lets the match run on a little, so that the picture shows the scene in full swing
            // and not its first frame.
            Frames(framesLater, 0.1);
            Picture(side + '_' + name);
        };
        // Stops at the first failure too, as a match that is stuck might never end.
        while (!Match->IsEnded() && !HasFailure()) {
            const int turn = Match->CurrentTurn();
            PlanTurn();
            picture(turn == 2, "planning", 0);
            picture(turn == Match->GameTemplate()->GameTime, "last_turn", 0);
            Hand.Click(Control("GoArea/Go"));
            // Go must have ended the planning: either the turn is no longer active or the next one
            // has already begun. A failure leaves only this helper, so callers should do nothing
            // after it that relies on a finished match.
            ASSERT_TRUE(!Match->TurnActive() || Match->CurrentTurn() > turn);
            // The limit of 600 rounds keeps a turn that never finishes from hanging the test.
            for (int frame = 0; frame < 600 && Match->HasFlag(match::TurnFlags::Executing); ++frame) {
                picture(frame == 8, "play", 0);
                picture(Match->Simulator().ExecutingTackles(), "tackle", 5);
                picture(Match->HasFlag(match::TurnFlags::ExecutingGoalkeeperSave), "save", 3);
                picture(Match->HasFlag(match::TurnFlags::ExecutingGoal), "goal", 8);
                Frames(1, 0.1);
            }
            WaitForPlanning();
        }
        // At least one of the planned shots must really have been taken.
        EXPECT_GT(Match->UserTeam().Deeds[match::Deed::Shot], 0);
    }
};

TEST_F(PlayingByHand, AWholeMatchAtHomeWithTheMouse)
{
    Start(Seat::Home, engine::MakeRef<match::GameKI>(0, 1));
    PlayToTheWhistle("home");
}

TEST_F(PlayingByHand, AWholeMatchAwayWithAFinger)
{
    Hand.UseFinger();
    Start(Seat::Away, engine::MakeRef<match::GameKI>(0, 1));
    PlayToTheWhistle("away");
}

TEST_F(PlayingByHand, ADragPlansARunToThePointerAndATapTakesItBack)
{
    for (const Seat seat : {Seat::Home, Seat::Away}) {
        Start(seat);
        Picture(seat == Seat::Home ? "line_up_home" : "line_up_away");
        // Another player gets the ball, so that the drag plans a plain run for the runner.
        GiveBall(Own(1), {33, 30});
        Footballer& runner = Own(4);
        const glm::vec2 target = PlaceOf(runner) + glm::vec2(0, 4);
        const glm::vec3 view = View();
        EXPECT_EQ(DrawnMarks(), 0u);
        DragFootballer(runner, target);
        const size_t whileDragging = DrawnMarks();
        Picture("running");
        Hand.Up();
        ASSERT_EQ(PlanOf(runner), "run");
        EXPECT_LT(glm::distance(RunOf(runner), target), 0.05f);
        // Dragging a footballer must not drag the camera along.
        EXPECT_EQ(View(), view);
        EXPECT_GT(DrawnMarks(), 0u);
        EXPECT_LT(DrawnMarks(), whileDragging); // The range has gone.

        Tap(Pixels(target, 1.5f)); // on his ghost
        EXPECT_EQ(PlanOf(runner), "");
        EXPECT_EQ(DrawnMarks(), 0u);

        // A press 2.5 away from the runner still takes hold of him.
        Hand.Down(Pixels(PlaceOf(runner) + glm::vec2(0, 2.5f))); // beside him
        Hand.MoveBy({60, 0}, 3);
        Hand.Up();
        EXPECT_EQ(PlanOf(runner), "run");
    }
}

TEST_F(PlayingByHand, ArrowAndGhostFollowThePointerInTheSameFrame)
{
    Start();
    GiveBall(Own(1), {33, 30});
    Footballer& runner = Own(4);
    DragFootballer(runner, PlaceOf(runner) + glm::vec2(0, 4));
    const glm::vec2 target = PlaceOf(runner) + glm::vec2(5, 0);
    // MoveBy takes a distance in pixels, so the pointer's present place is subtracted. No further
    // frames are run before the checks, which would otherwise hide a ghost that lags behind.
    Hand.MoveBy(PointerFor(target) - engine::Input::Current().Pointer);

    const glm::vec3 ghost = engine::Handle(Runtime.FindObject("Ghost"))->Transform().Position();
    EXPECT_LT(glm::distance(park_view::OnGround(ghost), target), 0.05f);
    EXPECT_TRUE(std::ranges::any_of(Marks().Vertices, [&](auto& corner) { // The tip stops short of him.
        return glm::distance(park_view::OnGround(corner.Position), target) < 0.9f;
    }));
}

TEST_F(PlayingByHand, TheBallPinPlansPassAndShotBeforeOrAfterARun)
{
    Start();
    Footballer& holder = Own(4);
    GiveBall(holder, {42, 48});
    DragBall(holder, {49, 52});
    Picture("aiming");
    Hand.Up();
    EXPECT_EQ(PlanOf(holder), "pass");
    DragFootballer(holder, {36, 48});
    Hand.Up();
    EXPECT_EQ(PlanOf(holder), "pass run");
    // The pass comes before the run, so at the end of the run he has no ball left to play.
    EXPECT_FALSE(BallPinOf(*holder.GetGhost()));
    // A tap on the pin removes the pass alone, whereas the tap on the footballer further down
    // clears run and shot together.
    Tap(test::Hand::MiddleOf(BallPinOf(holder)->GetObject()));
    EXPECT_EQ(PlanOf(holder), "run");

    DragBall(*holder.GetGhost(), {40, 60.9f}); // The target lies on the goal line.
    Picture("shooting");
    Hand.Up();
    EXPECT_EQ(PlanOf(holder), "run shot");
    Tap(Pixels(PlaceOf(holder), 1));
    EXPECT_EQ(PlanOf(holder), "");

    // Here the footballer himself is dragged and not the pin. As the drag ends beyond the goal
    // line, it becomes a shot and not a run.
    DragFootballer(holder, {40, 62});
    Hand.Up();
    EXPECT_EQ(PlanOf(holder), "shot");
}

TEST_F(PlayingByHand, AKeeperPassesOrKicksLongButNeverRunsWithTheBall)
{
    Start();
    Footballer& keeper = Own(0);
    GiveBall(keeper, PlaceOf(keeper));
    // A pass that is too short leaves the plan as it was.
    const std::pair<float, const char*> cases[] = {{2, ""}, {7, "pass"}, {18, "kick"}, {2, "kick"}};
    // The cases share one match and build on each other: the first drag of 2 finds no plan and
    // leaves none, the last finds the kick and leaves that. The 18 replaces the pass of the 7.
    for (const auto& [distance, plan] : cases) {
        DragFootballer(keeper, PlaceOf(keeper) + glm::vec2(0, distance));
        Picture("keeper_" + std::to_string(static_cast<int>(distance)));
        Hand.Up();
        EXPECT_EQ(PlanOf(keeper), plan);
    }
}

TEST_F(PlayingByHand, ADragThatIsCancelledOrOutlastsTheClockGivesBackTheFormerPlan)
{
    Start();
    GiveBall(Own(1), {33, 30});
    Footballer& runner = Own(4);
    const glm::vec2 start = PlaceOf(runner), first = start + glm::vec2(0, 4);
    DragFootballer(runner, first);
    Hand.Up();
    DragFootballer(runner, start - glm::vec2(0, 4));
    // A touch that the system cancels must not count as letting go.
    Hand.Up(engine::TouchPhase::Canceled);
    ASSERT_EQ(PlanOf(runner), "run");
    EXPECT_LT(glm::distance(RunOf(runner), first), 0.05f);

    DragFootballer(runner, start - glm::vec2(0, 4));
    // Back ends the drag and nothing more: it must not also ask about giving up, and the release
    // that follows must not plan anything.
    Hand.Press(engine::Key::Back);
    Hand.Up();
    ASSERT_EQ(PlanOf(runner), "run");
    EXPECT_LT(glm::distance(RunOf(runner), first), 0.05f);
    EXPECT_TRUE(Popups.empty());

    DragFootballer(runner, start - glm::vec2(0, 4));
    // Nobody clicks Go; the clock ends the first turn while the pointer is still down.
    while (Match->CurrentTurn() == 1)
        Frames(1, 0.1);
    // The gesture belongs to a turn that is over, so moving and releasing now must have no effect.
    // The runner has gone to the former target and has no new plan.
    Hand.MoveBy({40, 0});
    Hand.Up();
    EXPECT_LT(glm::distance(PlaceOf(runner), first), 0.5f);
    EXPECT_EQ(PlanOf(runner), "");
    EXPECT_EQ(DrawnMarks(), 0u);
}

TEST_F(PlayingByHand, TheScreenShowsStatsHelpAndEmotesAndAsksBeforeGivingUp)
{
    Start();
    const int turns = Match->GameTemplate()->GameTime;
    EXPECT_EQ(TextOf("Score/Turns/Number"), "1 / " + std::to_string(turns));

    Hand.Click(Control("Buttons/Players"));
    Hand.Wait(0.4);
    Picture("players");
    std::vector<engine::Box> panels;
    for (park_view::Pin* const pin : Runtime.FindObject("Pins")->GetAllBelow<park_view::Pin>()) {
        // Corners 0 and 2 lie opposite each other, which is enough for a box. Each panel is
        // compared with those before it, so every pair is checked once.
        const auto corners =
            engine::Rect::Of(*engine::Handle(pin->GetObject().FindChild("Panel"))).WorldCorners();
        const engine::Box panel{corners[0].x, corners[0].y, corners[2].x, corners[2].y};
        for (const engine::Box& other : panels)
            EXPECT_TRUE(panel.Within(other).IsEmpty());
        panels.push_back(panel);
    }
    // Six players on each side. The count also keeps the loop from passing because it found no
    // panels.
    EXPECT_EQ(panels.size(), 12u);
    Hand.Press(engine::Key::Back);
    // Back closes the innermost thing that is open. The empty list of popups shows that the same
    // press didn't reach the question about giving up.
    EXPECT_FALSE(Control("Buttons/Players/On").IsActive());
    EXPECT_TRUE(Popups.empty());

    Hand.Click(Control("Buttons/Question"));
    Hand.Wait(0.1);
    Picture("help");
    EXPECT_NE(TextOf("Help/Facts/Turns").find(std::to_string(turns) + "</color> of"), std::string::npos);
    Tap({640, 300});
    EXPECT_FALSE(Control("Help").IsActive());
    Hand.Click(Control("Buttons/Question"));
    Hand.Press(engine::Key::Back);
    EXPECT_FALSE(Control("Help").IsActive());
    EXPECT_TRUE(Popups.empty());

    Hand.Click(Control("Buttons/Chat"));
    // The label is only the text, so the click goes to its parent. Index 1 is the second emote of
    // the list.
    Hand.Click(*Control("Emotes/List").GetAllBelow<engine::Label>().at(1)->GetObject().Parent());
    EXPECT_EQ(TextOf("OwnBubble"), "Got you!");
    EXPECT_TRUE(Control("OpponentBubble").IsActive());
    Hand.Click(Control("Buttons/Chat"));
    Hand.Wait(0.3);
    Picture("emotes");
    Tap({300, 600});
    // Gives the opponent's bubble time to vanish. If one is visible after the message below, it
    // can only come from that text, which is no known emote and must not be shown.
    Hand.Wait(3);
    Get<core::IMessageBus>()->Publish(ShowEmoteMessage{this, "<color=red>no emote"});
    EXPECT_FALSE(Control("OpponentBubble").IsActive());

    Hand.Click(Control("Buttons/Surrender"));
    Hand.Wait(0.5);
    Picture("surrender");
    EXPECT_EQ(Popups.back(), "The match ends now, and your opponent wins.");
    Hand.Press(engine::Key::Back); // closes the question
    Hand.Wait(0.5);
    EXPECT_FALSE(Match->IsEnded());
    Hand.Press(engine::Key::Back); // asks it again
    Hand.Wait(0.5);
    // The list keeps every question that was asked, also those closed since, so the second one
    // makes it 2.
    EXPECT_EQ(Popups.size(), 2u);
    Hand.Press(engine::Key::Return); // says no
    Hand.Wait(0.5);
    EXPECT_FALSE(Match->IsEnded());
    Hand.Press(engine::Key::Back);
    Hand.Wait(0.5);
    // Return alone chose no above, so the selection has to move before it can confirm.
    Hand.Press(engine::Key::Left);
    Hand.Press(engine::Key::Return);
    EXPECT_TRUE(Match->IsEnded());
}

TEST_F(PlayingByHand, TheWhistleTakesTheQuestionAboutGivingUpAway)
{
    Start();
    const feedback::PopupManager& popups = *Runtime.FindObject("Popups")->GetBelow<feedback::PopupManager>();
    Hand.Click(Control("Buttons/Surrender"));
    Hand.Wait(0.5);
    ASSERT_TRUE(popups.GetActiveNotification());
    while (!Match->IsEnded() && !HasFailure()) {
        // Ends the turns without a click, so that the open question isn't touched and only the end
        // of the match can close it.
        Get<IGameManager>()->EndOwnTurn();
        WaitForPlanning();
    }
    EXPECT_FALSE(popups.GetActiveNotification());
}

TEST_F(PlayingByHand, WhoThrowsInHasThePinToPassFrom)
{
    Start(Seat::Home, engine::MakeRef<KickIntoTouch>());
    GiveBall(*Match->GetEntitesForTeam(Match->OpponentTeam()).at(3), {30, 27});
    Hand.Click(Control("GoArea/Go"));
    WaitForPlanning();
    Picture("throw_in");
    Footballer& thrower = *Match->GetPlayerWithBallPossession();
    ASSERT_TRUE(thrower.IsOwn());
    // He stands exactly on the touchline, where his pin must still be within reach.
    EXPECT_FLOAT_EQ(PlaceOf(thrower).x, match::PitchDimension.X);
    DragBall(thrower, PlaceOf(thrower) + glm::vec2(5, 0));
    Hand.Up();
    EXPECT_EQ(PlanOf(thrower), "pass");
}

TEST_F(PlayingByHand, ASecondFingerNeitherAimsNorEndsADrag)
{
    Hand.UseFinger();
    Start();
    GiveBall(Own(1), {33, 30});
    // The second finger will come down on player 2, who must end up without a plan.
    const glm::vec2 target = PlaceOf(Own(4)) + glm::vec2(0, 4), other = Pixels(PlaceOf(Own(2)), 1);
    DragFootballer(Own(4), target);
    engine::Input& input = engine::Input::Current();
    // Touch 1 is written into the input by hand, beside the one that Hand keeps down. It lands,
    // moves 60 pixels to the left in each later phase and lifts, all during the first finger's
    // drag.
    for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Moved, engine::TouchPhase::Moved,
             engine::TouchPhase::Ended}) {
        const glm::vec2 way(phase == engine::TouchPhase::Began ? 0 : -60, 0);
        // Puts the second touch back if it is missing; one that is still there keeps the position
        // it has reached.
        input.Touches.resize(2, {1, other});
        input.Touches[1] = {1, input.Touches[1].Position + way, way, phase};
        Frames(1);
        input.NextFrame();
    }
    // Two fingers would be a pinch, but not while one of them is dragging a footballer.
    EXPECT_EQ(park_view::CameraComponent::Instance->Zoom(), 0);
    // Still no plan, as the lifting of the second finger must not end the drag of the first.
    EXPECT_EQ(PlanOf(Own(4)), "");
    Hand.Up();
    ASSERT_EQ(PlanOf(Own(4)), "run");
    EXPECT_LT(glm::distance(RunOf(Own(4)), target), 0.05f);
    EXPECT_EQ(PlanOf(Own(2)), "");
}

TEST_F(PlayingByHand, MatchesLeaveNothingBehind)
{
    std::vector<size_t> alive;
    for (int round = 0; round < 6; ++round) {
        Start(round % 2 ? Seat::Away : Seat::Home);
        DragFootballer(Own(4), {42, 40}); // The match ends in the middle of a gesture.
        Match->CleanUp();
        Hand.Up();
        // Time for whatever the match left to be destroyed before the objects are counted.
        Frames(30, 0.1);
        EXPECT_EQ(DrawnMarks(), 0u);
        alive.push_back(engine::HandleBase::All().size());
    }
    // Both rounds are played from the away seat, so like is compared with like. What is created
    // once and kept, in the first home and the first away match, is already part of alive[1].
    EXPECT_EQ(alive[5], alive[1]);
    EXPECT_EQ(ui::WorldGUIUtils::MainCamera().GetObject().Parent()->Name, "Stadium");
}

}
}
