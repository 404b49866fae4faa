/*
 * Steps animation players by hand and checks on which step events fire, how a slave controller
 * keeps to its master's frame, and how visual states and reference curves are read. The fixture is
 * itself the event listener, so what it hears and the step counter stand side by side in one
 * string. Serve() starts the master, Steps() moves master and slave together, and the expected
 * numbers follow from half a frame per step after two steps of delay. The job test runs the same
 * pair through an agent's job queue.
 */
#include "animation/AnimationReference.h"
#include "animation/AutoAnimationController.h"
#include "animation/events/AnimationEventProvider.h"
#include "park/agents/AnimationModule.h"
#include "park/agents/SlaveAnimationJob.h"
#include "support/Program.h"
#include "world/GameEntity.h"

#include <gtest/gtest.h>

namespace animation {
namespace {

using engine::MakeRef;

AutoAnimationController::Config ConfigOf(std::vector<AutoAnimationAnimConfig> animations)
{
    return MakeRef<AutoAnimationConfig>(
        AutoAnimationConfig{"actor", "", {{"default", std::move(animations)}}});
}

// A master who serves, with events, and an actor who can follow him.
class Following : public testing::Test, public engine::Living, public IAnimationEventListener {
protected:
    Following() { events.AnimationEvent.Add(this); }

    void OnAnimationEvent(const AnimationEventConfig& event) override
    {
        heard += event.Name + "@" + std::to_string(step) + " ";
    }
    void Steps(int count)
    {
        for (int i = 0; i < count; ++i, ++step) {
            // The master moves first, so that the slave finds him already on the frame of this
            // step.
            master.Player().Step(nullptr);
            slave.Player().Step(nullptr);
        }
    }
    void Serve() { master.PlayAnimation("serve", nullptr, Begin::Immediately); }

    AutoAnimationController master{
        ConfigOf({{.Name = "serve", .StopFrame = 10, .Id = 7}, {.Name = "wipe", .StopFrame = 10, .Id = 8}})};
    AutoAnimationController slave{ConfigOf({{.Name = "take", .StopFrame = 20, .MasterAnimation = 7}})};
    // While serve plays, neither "beyond" nor "other" may be heard: the one lies past the last
    // frame, 10, and the other belongs to animation 8.
    AnimationEventProvider events{master.Player(),
        {{"last", 10, "sfx", {7}}, {"first", 0, "attachment", {7}}, {"off", 6.25f, "detachment", {7}},
            {"beyond", 11, "detachment", {7}}, {"other", 3, "detachment", {8}}}};
    std::string heard;
    int step = 0;
};

TEST_F(Following, EachEventFiresOnceFromTheFirstFrameToTheLast)
{
    Serve();
    Steps(40);
    // Frame 0 comes at step 2 and each step adds half a frame. Frame 6.25 is first passed at step
    // 15, (15 - 2) / 2 = 6.5, and frame 10 is reached at step 22.
    EXPECT_EQ(heard, "first@2 off@15 last@22 ");
    Serve();
    Steps(3);
    EXPECT_EQ(heard, "first@2 off@15 last@22 first@42 ");
}

TEST_F(Following, AnAnimationThatIsCutShortFiresOnlyItsDetachments)
{
    for (const auto cut :
        {&AnimationPlayer::CompleteCurrentAnimation, &AnimationPlayer::AbortAll, &AnimationPlayer::Reset}) {
        heard.clear();
        step = 0;
        Serve();
        Steps(5);
        (master.Player().*cut)();
        Steps(30);
        // Five steps are done at the cut, so the detachment is heard with @5, ahead of its frame.
        // The sound at frame 10 is lost, and the 30 steps after the cut add nothing.
        EXPECT_EQ(heard, "first@2 off@5 ");
    }
}

TEST_F(Following, ASlaveStaysOnItsMastersFrameAndPlaysOnAfterHim)
{
    ASSERT_TRUE(slave.StartListenForMasterAnimations(master));
    // Animation 8 is not the one that "take" names as its master, so the slave stays still.
    master.PlayAnimation("wipe", nullptr, Begin::InTurn);
    Steps(3);
    EXPECT_FALSE(slave.Player().CurrentAnimation());

    Serve();
    Steps(3);
    // The expected values take 4.5 as a frame: the next step makes it 5, which is 5 / 20 = 0.25 of
    // the slave's longer animation.
    master.Player().SyncronizeNormalizedTime(4.5f);
    Steps(1);
    EXPECT_EQ(slave.Player().CurrentFrame(), 5);
    EXPECT_EQ(slave.Player().NormalizedTime(), 0.25f);
    // Twenty steps are ten frames. The master ends at his frame 10 while the slave goes on alone
    // from 5 to 15.
    Steps(20);
    EXPECT_FALSE(master.Player().CurrentAnimation());
    EXPECT_EQ(slave.Player().CurrentFrame(), 15);

    slave.StopListenForMasterAnimations();
    Serve();
    Steps(2);
    // Left alone, "take" would now be on frame 16 of 20, so the end of listening has to end it as
    // well.
    EXPECT_FALSE(slave.Player().CurrentAnimation());
}

TEST_F(Following, CirclesAndTwoSlavesOfOneMasterAreRefused)
{
    slave.StartListenForMasterAnimations(master);
    EXPECT_FALSE(master.StartListenForMasterAnimations(master));
    EXPECT_FALSE(master.StartListenForMasterAnimations(slave));
    // A second animation for master animation 7 would leave the choice open. The refused
    // configuration must leave nothing behind.
    EXPECT_THROW(slave.AddConfigs({ConfigOf({{.Name = "grab", .MasterAnimation = 7}})}), engine::Error);
    EXPECT_FALSE(slave.HasAnimation("grab"));
}

TEST_F(Following, TheJobReportsOnceHoweverItEnds)
{
    test::Program program;
    for (const std::string end : {"played", "master gone", "cancelled"}) {
        core::MessageBus bus;
        const auto entity = MakeRef<world::GameEntity>();
        const auto agent = MakeRef<park::AgentModule>(bus);
        const auto animations = MakeRef<park::AnimationModule>(
            ConfigOf({{.Name = "take", .StopFrame = 20, .MasterAnimation = 7}}));
        entity->AddModule(animations);
        entity->AddModule(agent);
        entity->SetCurrentState(world::GameEntityState::Default);
        // The job gets a bare pointer to this controller, which the "master gone" case destroys
        // while the job still runs.
        auto kiosk = std::make_unique<AutoAnimationController>(
            ConfigOf({{.Name = "serve", .StopFrame = 10, .Id = 7}}));
        int reports = 0;
        agent->AddBehaviourJob(MakeRef<park::SlaveAnimationJob>(
            "serve", kiosk.get(), [&] { ++reports; }, Begin::InTurn));

        park::AgentGroup group(world::Entities{entity.Get()});
        for (int i = 0; i < 30; ++i) {
            if (kiosk)
                kiosk->Player().Step(nullptr);
            group.Step();
            if (i != 5)
                continue;
            EXPECT_TRUE(animations->AAC().Player().CurrentAnimation()) << end;
            if (end == "master gone")
                kiosk.reset();
            else if (end == "cancelled")
                agent->CancelCurrentJob();
        }
        EXPECT_EQ(reports, 1) << end;
        EXPECT_TRUE(agent->IsIdle()) << end;
        EXPECT_FALSE(animations->AAC().Player().CurrentAnimation()) << end;
    }
}

TEST(AnimationStates, ConfigurationsMergeAndAnUndefinedTargetIsEnteredEmpty)
{
    AutoAnimationController actor(
        ConfigOf({{.Name = "wave_a", .Chance = 1, .StopFrame = 2, .Id = 4}}), Idles::Always);
    std::string entered;
    const auto token =
        actor.VisualStateChanged.Subscribe([&](auto&, const std::string& state) { entered += state; });
    EXPECT_EQ(actor.Player().PendingAnimation(), &actor.GetAnimationConfigById(4))
        << "it idles without being asked";

    // The same configuration is given twice, yet its animation may be listed only once. Its target
    // state "gone" is defined nowhere.
    const auto more = ConfigOf({{.Name = "wave_b", .TargetState = "gone"}});
    actor.AddConfigs({more, more});
    EXPECT_EQ(actor.GetAnimationVariants("wave"), (std::vector<std::string>{"wave_a", "wave_b"}));
    EXPECT_EQ(&actor.SourceOf(actor.GetAnimationConfig("wave_b")), more.Get());
    // "wave" is only the common stem of the variants; a single configuration needs the full name.
    EXPECT_THROW(actor.GetAnimationConfig("wave"), engine::Error);
    EXPECT_FALSE(actor.HasAnimation(5));

    actor.Player().Step(nullptr);
    actor.SetAnimationPending();
    actor.StopAnimation();
    EXPECT_FALSE(actor.Player().PendingAnimation()) << "its idle animation is not abortable";
    EXPECT_TRUE(actor.HasValidAnimations());

    actor.PlayAnimation("wave_b", nullptr, Begin::InTurn);
    for (int i = 0; i < 4; ++i)
        actor.Player().Step(nullptr);
    EXPECT_EQ(entered, "gone");
    EXPECT_FALSE(actor.HasValidAnimations());

    actor.ClearConfigs();
    EXPECT_FALSE(actor.HasAnimation("wave_a"));
    EXPECT_EQ(actor.CurrentStateName(), "gone");
    std::optional<AnimationResult> result;
    // The callback is expected to run within this call, since the result is read without another
    // step.
    actor.SetVisualState(
        "default", [&](AnimationResult told) { result = told; }, Transition::Play);
    EXPECT_EQ(result, AnimationResult::Failed) << "the former states are forgotten too";
}

TEST(AnimationStates, AReferenceInTheOlderFormatIsMirrored)
{
    const auto reference = MakeRef<AnimationReference>();
    // The keys are pairs of time and value: 1 at time 0 and 5 at time 2.
    reference->pos_x = Curve("0 1, 2 5");
    reference->rot_y = Curve("0 90");
    const AutoAnimationController actor(
        ConfigOf({{.Name = "leap", .Reference = reference}, {.Name = "stay"}}));
    EXPECT_FALSE(actor.GetAnimationOrigin("stay"));
    const auto origin = actor.GetAnimationOrigin("leap").value();
    // The older format turns the sign of x, so the 1 at the start becomes -1. The turn of 90
    // degrees about y is mirrored too and takes forward to -x.
    EXPECT_EQ(origin.Position, glm::vec3(-1, 0, 0));
    EXPECT_NEAR((origin.Rotation * glm::vec3(0, 0, 1)).x, -1, 1e-5);
    reference->newFormat = true;
    // Half of the curve's length is time 1, midway between 1 and 5, and in the new format the 3
    // keeps its sign.
    EXPECT_EQ(reference->GetNormalizedReferencePosition(0.5f), glm::vec3(3, 0, 0));
}

}
}
