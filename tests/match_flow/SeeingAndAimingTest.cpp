#include "engine/canvas/Control.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Rect.h"
#include "engine/draw/Screen.h"
#include "match/GamePresenter.h"
#include "match/GameSimulator.h"
#include "match/actions/ActionLists.h"
#include "match/pictures/FigureOnScreen.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/GoalBehaviourModule.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "match_flow/MatchByHand.h"
#include "park_view/camera/CameraMessages.h"
#include "park_view/marks/OverlayMessages.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace match_flow {
namespace {

using Seat = test::MatchByHand::Seat;

engine::FixedVector2 Exact(const glm::vec2& place)
{
    return {engine::Fixed(place.x), engine::Fixed(place.y)};
}
glm::vec2 Flat(engine::FixedVector2 place) { return park_view::OnGround(match::ToWorld(place)); }

class SeeingAndAiming : public testing::Test, public test::MatchByHand {
protected:
    ~SeeingAndAiming() override { Resize(1280); }

    static void Resize(float width)
    {
        engine::Screen::Current().Size = {width, 720};
        engine::Screen::Resized()();
    }

    static engine::Box OnScreen(engine::Object& object)
    {
        const engine::Rect& rect = engine::Rect::Of(object);
        const glm::vec2 corner = rect.ToScreen({0, 1}), other = rect.ToScreen({1, 0});
        return engine::Box::At(glm::min(corner, other), glm::abs(other - corner));
    }

    static bool IsInWindow(const engine::Box& box)
    {
        return box.Within(engine::Box::At({0, 0}, engine::Screen::Current().Size)) == box;
    }

    Footballer& Opponent(size_t number)
    {
        return *Match->GetEntitesForTeam(Match->OpponentTeam()).at(number);
    }
    static void Put(Footballer& footballer, const glm::vec2& place)
    {
        footballer.PhysicsModule().SnapToPosition(Exact(place));
    }

    // Leaves the pitch to two of the user's side.
    void SendTheOthersAway()
    {
        for (size_t number : {1, 2, 5})
            Put(Own(number), {30 + number, 59});
        for (size_t number : {1, 2, 3, 4, 5})
            Put(Opponent(number), {50 + number, 59});
    }

    // Returns where the arrow of the planned or dragged kick ends.
    glm::vec2 EndOfKick()
    {
        return park_view::OnGround(Runtime.FindObject("GhostBall")->Transform().Position());
    }
};

TEST_F(SeeingAndAiming, AHolderAndHisPinAreWholeAndClearOfAllControlsInEveryCorner)
{
    for (const Seat seat : {Seat::Home, Seat::Away}) {
        Start(seat);
        Footballer& holder = Own(4);
        // A throw-in stands at the least, and a run may end at the most.
        const glm::vec2 least = Flat(match::PitchDimension.Min());
        const glm::vec2 most = Flat(holder.PhysicsModule().NearestInPlayArea({100, 100}));
        for (const float width : {960.f, 1280.f, 1680.f}) {
            Resize(width);
            for (const glm::vec2& corner :
                {least, most, glm::vec2(least.x, most.y), glm::vec2(most.x, least.y)}) {
                const std::string name = fmt::format(
                    "corner_{}_{}_{:.0f}_{:.0f}", static_cast<int>(seat), width, corner.x, corner.y);
                SCOPED_TRACE(name);
                GiveBall(holder, corner);
                Picture(name);
                const engine::Box figure = match::FigureOnScreen(holder);
                const engine::Box pin = OnScreen(BallPinOf(holder)->GetObject());
                for (const engine::Box& box : {figure, pin}) {
                    EXPECT_TRUE(IsInWindow(box));
                    for (const char* const buttons : {"Buttons", "GoArea"})
                        EXPECT_TRUE(box.Within(OnScreen(Control(buttons))).IsEmpty()) << buttons;
                }
                EXPECT_TRUE(pin.Within(OnScreen(Control("Score"))).IsEmpty());
            }
        }
        Match->CleanUp();
    }
}

TEST_F(SeeingAndAiming, TheOwnBallPinStaysAtTheEdgeOfAZoomedView)
{
    Start();
    Get<core::IMessageBus>()->Publish(park_view::ZoomCameraMessage{this, park_view::ZoomType::FIXED, 1.8f});
    GiveBall(Own(4), {30, 58});
    Picture("zoomed");
    EXPECT_FALSE(IsInWindow(match::FigureOnScreen(Own(4))));
    EXPECT_TRUE(IsInWindow(OnScreen(engine::Handle(BallPinOf(Own(4)))->GetObject())));
    DragBall(Own(4), {36, 48});
    Hand.Up();
    EXPECT_EQ(PlanOf(Own(4)), "pass");

    Own(4).RemoveInput();
    GiveBall(Own(4), {29, 30}); // behind the score
    EXPECT_LT(Control("Score").Get<engine::Group>()->Alpha(), 1);
}

TEST_F(SeeingAndAiming, NeitherAFigureHidesTheBallNorAPinAFigure)
{
    Start();
    Put(Opponent(3), {32, 50});
    GiveBall(Own(4), {46, 44});
    const engine::Group& pin = *BallPinOf(Own(4))->GetObject().Parent()->Get<engine::Group>();
    EXPECT_EQ(pin.Alpha(), 1);
    Put(Opponent(3), {41, 44.3f});
    Hand.Wait(0.5);
    Picture("behind_pin");
    EXPECT_LT(pin.Alpha(), 0.7f);
    DragBall(Own(4), {50, 48});
    Hand.Up();
    EXPECT_EQ(PlanOf(Own(4)), "pass");

    Own(4).RemoveInput();
    Match->ChangeBallPossession(nullptr);
    Match->GetBall()->SnapToPosition(Exact({44, 44.1f}));
    Hand.Wait(0.5);
    Picture("behind_figure");
    const engine::Object& inSight = *Runtime.FindObject("InSight");
    EXPECT_TRUE(inSight.GetBelow<engine::MeshRenderer>()->Material->IsOnTop);
    Hand.Click(Control("GoArea/Go"));
    EXPECT_EQ(inSight.IsActive(), Match->TurnActive());
}

TEST_F(SeeingAndAiming, AKickIsAShotExactlyWhenItsArrowEndsBetweenThePosts)
{
    for (const Seat seat : {Seat::Home, Seat::Away}) {
        Start(seat);
        const glm::vec2 goal = Flat(Match->GetGoalForTeam(Match->OpponentTeam()).Position());
        const float outwards = seat == Seat::Home ? -1 : 1, line = goal.y + 2.58f * outwards;
        Footballer& holder = Own(4);
        for (const float from : {0.f, -5.f}) {
            const glm::vec2 start(goal.x + from, line + 7 * outwards);
            GiveBall(holder, start);
            for (const float aside : {-4.5f, -3.4f, -2.6f, 0.f, 2.6f, 3.4f}) {
                for (const float share : {0.5f, 0.7f, 1.f}) { // The ball rolls on beyond its target.
                    SCOPED_TRACE(fmt::format("{} {} {}", from, aside, share));
                    DragBall(holder, glm::mix(start, glm::vec2(goal.x + aside, line), share));
                    if (share == 1 && from == 0)
                        Picture(fmt::format("mouth_{}_{}", static_cast<int>(seat), aside));
                    const glm::vec3 end = Runtime.FindObject("GhostBall")->Transform().Position();
                    Hand.Up();
                    const bool isIn = std::abs(end.x - goal.x) < 3 && (end.z - line) * outwards < 0;
                    EXPECT_EQ(isIn, std::abs(aside) < 3 && share > 0.5f);
                    EXPECT_EQ(PlanOf(holder), isIn ? "shot" : "pass");
                    match::CheckActions(*Match, Match->UserTeam(), {holder.GetInput()});
                }
            }
            holder.RemoveInput();
        }
        Match->CleanUp();
    }
}

TEST_F(SeeingAndAiming, ABallThatIsDroppedOnATeamMateReachesHim)
{
    const struct {
        glm::vec2 Aside;
        float Height;
    } spots[] = {{{0, 0}, 2.2f}, {{0, 0}, 1.2f}, {{0, 0}, 0}, {{0, 0.7f}, 0}, {{-0.7f, 0}, 0}};
    const glm::vec2 ways[] = {{0, 3.5f}, {-7, 4}, {7, -9}, {1, 13}};
    int drops = 0;
    for (const Seat seat : {Seat::Home, Seat::Away}) {
        for (const bool isByFinger : {false, true}) {
            Start(seat);
            engine::Input::Current().IsByFinger = isByFinger;
            Footballer &holder = Own(4), &mate = Own(3);
            for (const auto& [aside, height] : spots) {
                const glm::vec2 way = ways[drops % std::size(ways)], start(42, 41);
                SCOPED_TRACE(fmt::format("{} {} {}", drops++, isByFinger, height));
                SendTheOthersAway();
                const bool runs = drops % 2 == 0;
                Put(mate, start + way + glm::vec2(runs ? 3 : 0, 0));
                GiveBall(holder, start);
                if (runs) {
                    DragFootballer(mate, start + way);
                    Hand.Up();
                }
                DragBallOnto(holder, Pixels(start + way + aside, height));
                EXPECT_LT(glm::distance(EndOfKick(), start + way), 0.5f);
                if (drops == 1)
                    Picture("on_his_head");
                Hand.Up();
                EXPECT_EQ(PlanOf(holder), "pass");
                match::CheckActions(*Match, Match->UserTeam(), {holder.GetInput()});
                Hand.Click(Control("GoArea/Go"));
                WaitForPlanning();
                EXPECT_TRUE(mate.HoldsBall());
            }
            Match->CleanUp();
        }
    }
}

TEST_F(SeeingAndAiming, APassFollowsATeamMateWhoIsToldToRunLaterUntilTheTurnEnds)
{
    for (const Seat seat : {Seat::Home, Seat::Away}) {
        Start(seat);
        SendTheOthersAway();
        Footballer &holder = Own(4), &mate = Own(3);
        const glm::vec2 stand(42, 46), run(36, 42);
        Put(mate, stand);
        GiveBall(holder, {42, 38});
        DragBall(holder, {46, 42}); // onto the grass
        Hand.Up();
        const auto pass = holder.GetInput()->First<match::PassBallInput>();
        const engine::FixedVector2 target = pass->Target;
        DragFootballer(mate, run);
        Hand.Up();
        Hand.Wait(0.1);
        EXPECT_EQ(pass->Target, target);

        DragBallOnto(holder, Pixels(run, 1));
        Hand.Up();
        Tap(Pixels(run, 1.5f));
        Hand.Wait(0.1);
        EXPECT_LT(glm::distance(EndOfKick(), stand), 0.5f);
        DragBall(holder, {46, 42});
        Hand.Up(engine::TouchPhase::Canceled); // gives back the pass to him
        DragFootballer(mate, run);
        Hand.Up();
        Hand.Wait(0.1);
        Picture("followed");
        EXPECT_LT(glm::distance(EndOfKick(), run), 0.5f);

        DragFootballer(mate, {48, 46}); // The clock gives him back the run that he had.
        Picture("dragged_anew");
        while (Match->TurnActive())
            Frames(1, 0.1);
        Hand.Up();
        WaitForPlanning();
        EXPECT_TRUE(mate.HoldsBall());
        Match->CleanUp();
    }
}

TEST_F(SeeingAndAiming, WhatIsDroppedOnTheDrawnGoalIsAShotUnlessATeamMateStandsBeforeIt)
{
    for (const Seat seat : {Seat::Home, Seat::Away}) {
        Start(seat);
        const glm::vec2 goal = Flat(Match->GetGoalForTeam(Match->OpponentTeam()).Position());
        const float outwards = seat == Seat::Home ? -1 : 1;
        Footballer& holder = Own(4);
        GiveBall(holder, {46, goal.y + 10 * outwards});
        for (const float aside : {-2.7f, 0.f, 2.7f}) {
            for (const float height : {0.1f, 1.8f}) {
                SCOPED_TRACE(fmt::format("{} {}", aside, height));
                DragBallOnto(holder, Pixels({goal.x + aside, goal.y + 1.6f * outwards}, height));
                if (aside * outwards > 0 && height > 1)
                    Picture(fmt::format("far_net_{}", static_cast<int>(seat)));
                Hand.Up();
                EXPECT_EQ(PlanOf(holder), "shot");
            }
        }
        const glm::vec2 before(goal.x, goal.y + 4 * outwards);
        Put(Own(3), before);
        DragBallOnto(holder, Pixels(before, 1.8f));
        Hand.Up();
        EXPECT_EQ(PlanOf(holder), "pass");
        Match->CleanUp();
    }
}

TEST_F(SeeingAndAiming, InACrowdAPressTakesTheFigureOrTheRingThatItIsOn)
{
    Start();
    Footballer &front = Own(4), &rear = Own(3);
    Put(rear, {44, 39.5f});
    GiveBall(front, {46, 39.5f});
    Picture("crowd");
    const std::pair<glm::vec2, Footballer*> presses[] = {{Pixels({44, 40.2f}), &rear},
        {Pixels({44, 38.8f}), &rear}, {Pixels({46, 39.5f}, 1.9f), &front}, {Pixels({46, 40.2f}), &front},
        {Pixels({44, 42}), &front}};
    for (const auto& [pixels, meant] : presses) {
        Hand.Down(pixels);
        Hand.MoveBy({80, 0}, 3);
        EXPECT_TRUE(meant->Selected()) << pixels.x << ' ' << pixels.y;
        Hand.Up(engine::TouchPhase::Canceled);
    }
}

TEST_F(SeeingAndAiming, ARunKeepsItsLengthWhenThePassBeforeItIsAimedAgain)
{
    Start();
    Footballer& holder = Own(4);
    GiveBall(holder, {46, 32});
    DragBall(holder, {50, 36});
    Hand.Up();
    DragFootballer(holder, {46, 52});
    Hand.Up();
    const auto run = [&] { return holder.GetInput()->First<match::PlayerMoveInput>(); };
    const engine::FixedVector2 target = run()->Target;

    DragBall(holder, {50, 28});
    Picture("aimed_again");
    EXPECT_FALSE(BallPinOf(*holder.GetGhost()));
    Hand.Up();
    EXPECT_EQ(PlanOf(holder), "pass run");
    EXPECT_EQ(run()->Target, target);

    Tap(test::Hand::MiddleOf(BallPinOf(holder)->GetObject())); // Now he really carries the ball.
    EXPECT_LT(Distance(holder.Position(), run()->Target), Distance(holder.Position(), target) * 6 / 10);
}

TEST_F(SeeingAndAiming, TheDrawnRangeEndsWhereARunCanEnd)
{
    geometry::Rectangle2D drawn;
    const engine::Subscription showing = Get<core::IMessageBus>()->Subscribe<park_view::ShowRangeMessage>(
        [&](auto& message) { drawn = message.Within; });
    for (const Seat seat : {Seat::Home, Seat::Away}) {
        Start(seat);
        DragFootballer(Own(0), PlaceOf(Own(0)) + glm::vec2(5, 4));
        Picture("keeper_range");
        Hand.Up();
        EXPECT_NEAR(PlaceOf(*Own(0).GetGhost()).x, drawn.Right(), 0.01);
        EXPECT_NEAR(PlaceOf(*Own(0).GetGhost()).y, drawn.Bottom(), 0.01);
        Match->CleanUp();
    }
}

TEST_F(SeeingAndAiming, AChanceGoesWhenTheResultOfTheTackleComes)
{
    Start();
    Match->Presenter().ShowChance(Own(4), "game_percentage_tackle", engine::Fixed(0.5f));
    Frames(3, 0.1);
    const engine::Object& texts = *Runtime.FindObject("ScrollingTexts");
    ASSERT_EQ(texts.Children().size(), 1u);
    EXPECT_EQ(texts.GetBelow<engine::Label>()->Text(), "Your chance: 50%");
    Match->Presenter().ShowText(Own(4), "scrolling_message_tackle_success");
    Frames(10, 0.1);
    ASSERT_EQ(texts.Children().size(), 1u);
    EXPECT_EQ(texts.GetBelow<engine::Label>()->Text(), "Tackle won!");
}

TEST_F(SeeingAndAiming, FloatingTextsCoverNeitherEachOtherNorTheScoreNorAPin)
{
    Start();
    Put(Own(1), {28, 24}); // His texts rise towards the score.
    GiveBall(Own(4), {46, 44});
    for (Footballer* const footballer : {&Own(1), &Own(4)}) {
        Match->Presenter().ShowText(*footballer, "scrolling_message_tackle_success");
        Match->Presenter().ShowText(*footballer, "scrolling_text_player_xp", {{"xp", 8}});
    }
    for (int frame = 0; frame < 28; ++frame) {
        Frames(1, 0.1);
        std::vector<engine::Box> taken{OnScreen(Control("Score")), OnScreen(BallPinOf(Own(4))->GetObject())};
        for (const auto& text : Runtime.FindObject("ScrollingTexts")->Children()) {
            for (const engine::Box& other : taken)
                EXPECT_TRUE(OnScreen(*text).Within(other).IsEmpty()) << frame;
            EXPECT_TRUE(IsInWindow(taken.emplace_back(OnScreen(*text))));
        }
        if (frame == 14) {
            Picture("floating_texts");
            EXPECT_EQ(taken.size(), 6u);
        }
    }
}

TEST_F(SeeingAndAiming, OnlyThePlayersGoalsGetTheBannerAndConfetti)
{
    Start();
    for (const match::GameTeam* const team : {&Match->OpponentTeam(), &Match->UserTeam()}) {
        Match->Presenter().OnGoal(*team);
        Frames(7, 0.1);
        Picture(team == &Match->UserTeam() ? "own_goal_banner" : "their_goal_banner");
        for (const char* const name : {"GoalText", "LevelUp3DEffect"})
            EXPECT_EQ(Runtime.FindObject(name) != nullptr, team == &Match->UserTeam()) << name;
        Frames(35, 0.1);
    }
}

}
}
