/*
 * Drives the controller step by step without a scene and writes down what it reports. Completed
 * animations and touches of the ball go into one string, in the order in which they happen, so a
 * single comparison checks both what came and when. Further tests cover the reading of a
 * configuration and the choice by chance.
 */
#include "animation/AutoAnimationController.h"
#include "animation/AnimationRepository.h"

#include <gtest/gtest.h>

namespace animation {
namespace {

class Animations : public testing::Test, public IBallFrameListener {
protected:
    AnimationCompleteCallback Note(const std::string& name)
    {
        return [this, name](AnimationResult result) { heard += name + ":" + engine::NameOf(result) + " "; };
    }
    void Steps(int count)
    {
        // The step is raised after the player has run, so the first step is noted as 0.
        for (int i = 0; i < count; ++i, ++step)
            actor.Player().Step(this);
    }
    void AttachBallToEntity() override { heard += "attach@" + std::to_string(step) + " "; }
    void DetachBallFromEntity() override { heard += "detach@" + std::to_string(step) + " "; }

    // The state flat can be reached from default only through low, by crouch and then lie_down. It
    // also has the one animation with a chance, which is what plays when nothing is asked for.
    AutoAnimationController actor{engine::MakeRef<AutoAnimationConfig>(AutoAnimationConfig{"actor", "",
        {
            {"default",
                {{.Name = "crouch", .TargetState = "low", .StopFrame = 4},
                    {.Name = "kick", .StopFrame = 10, .AttachBall = 0, .DetachBall = 5}}},
            {"low", {{.Name = "lie_down", .TargetState = "flat", .StopFrame = 4}}},
            {"flat", {{.Name = "sleep", .Chance = 1, .Abortable = true, .StopFrame = 3}}},
        }})};
    std::string heard;
    int step = 0;
};

TEST_F(Animations, FramesLastTwoStepsAndTouchTheBallOnce)
{
    actor.PlayAnimation("kick", Note("kick"), Begin::InTurn);
    Steps(22);
    // Frame 0 comes at step 2 and each frame takes two steps, so frame 5 comes at 2 + 2 * 5 = 12.
    // The end at frame 10 falls on step 22, the 23rd to run.
    EXPECT_EQ(heard, "attach@2 detach@12 ");
    Steps(1);
    EXPECT_EQ(heard, "attach@2 detach@12 kick:Success ");
    EXPECT_FALSE(actor.Player().CurrentAnimation());
}

TEST(AnimationRepository, CutsOffTheFractionOfABallFrame)
{
    const auto repository = MakeAnimationRepository();
    repository->Load(resources::MakeXmlGraphSerializerFactory()->CreateSerializer("animations",
        R"(<animations><actor name="keeper"><state name="default">
            <animation name="throw" AttachBall="2" DetachBall="12.7"/></state></actor></animations>)"));
    const AutoAnimationAnimConfig& animation = repository->GetConfig("keeper")->States.at(0).Animations.at(0);
    EXPECT_EQ(animation.AttachBall, 2);
    EXPECT_EQ(animation.DetachBall, 12);
}

TEST_F(Animations, AStateIsReachedThroughItsTransitionsAndThenIdles)
{
    actor.SetVisualState("flat", Note("flat"), Transition::Play);
    // The crouch ends with frame 4 at step 2 + 2 * 4 = 10, the eleventh. The callback stays
    // silent, since low is just a stop on the way.
    Steps(11);
    EXPECT_EQ(actor.CurrentStateName(), "low");
    EXPECT_EQ(heard, "");
    Steps(10);
    EXPECT_EQ(actor.CurrentStateName(), "flat");
    Steps(100);
    // Idling must not call it a second time.
    EXPECT_EQ(heard, "flat:Success ");
    EXPECT_EQ(actor.Player().CurrentAnimation()->Name, "sleep");
}

TEST_F(Animations, AStateWithoutTransitionIsEnteredAtOnce)
{
    actor.SetVisualState("flat", Note("flat"), Transition::Skip);
    EXPECT_EQ(actor.CurrentStateName(), "flat");
    EXPECT_EQ(heard, "flat:Success ");
    EXPECT_FALSE(actor.Player().PendingAnimation());
}

TEST_F(Animations, WhatIsCutShortSucceedsAndWhatWaitsIsAborted)
{
    actor.PlayAnimation("kick", Note("first"), Begin::InTurn);
    Steps(1);
    actor.PlayAnimation("kick", Note("second"), Begin::InTurn);
    EXPECT_EQ(heard, "");
    actor.PlayAnimation("kick", Note("third"), Begin::Immediately);
    actor.Player().AbortAll();
    // The first had begun and counts as a success although it was cut off. The other two never had
    // a step and are aborted.
    EXPECT_EQ(heard, "first:Success second:Aborted third:Aborted ");
}

TEST_F(Animations, ACallbackMayAskForTheNextAnimation)
{
    // The second kick is asked for while the first is still reporting its end at step 22. Its
    // frames start at step 24, so it lets go of the ball at 24 + 2 * 5 = 34.
    const auto again = [this](auto) { actor.PlayAnimation("kick", Note("again"), Begin::Immediately); };
    actor.PlayAnimation("kick", again, Begin::InTurn);
    Steps(100);
    EXPECT_EQ(heard, "attach@2 detach@12 attach@24 detach@34 again:Success ");
}

TEST(AnimationFilter, PicksByChance)
{
    const std::vector<AutoAnimationAnimConfig> all{
        {.Name = "never"}, {.Name = "rare", .Chance = 1}, {.Name = "often", .Chance = 3}};
    // The list points into the vector, which therefore must not grow or go away while it is in
    // use.
    const AnimationList candidates{&all[0], &all[1], &all[2]};
    EXPECT_EQ(FilterAnimations(candidates, 0), nullptr);
    // The chances add up to 4. A draw of 0.25 gives 0.25 * 4 = 1, just within the share of rare,
    // while 0.26 gives 1.04 and falls to often. A draw of 0 picks nothing.
    EXPECT_EQ(FilterAnimations(candidates, 0.25f), &all[1]);
    EXPECT_EQ(FilterAnimations(candidates, 0.26f), &all[2]);
    EXPECT_EQ(FilterAnimations(candidates, 1), &all[2]);
    EXPECT_EQ(FilterAnimations(std::span(candidates).first(1), 0.5f), nullptr);
}

}
}
