/*
 * Runs a timeline over a small scene and compares the order in which its actions and events are
 * told things. Each action adds its object's name and a sign to one shared string, which the
 * fixture clears before every test. Playing, pausing, stopping, jumping and running backwards are
 * checked this way, with Hero's position as a second witness.
 */
#include "engine/movement/Timeline.h"

#include "support/Program.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

std::string heard;

struct NotedAction final : TimelineAction {
    void Note(const char* what) { heard += GetObject().Name + what + " "; }
    void Start() override { Note("+"); }
    void End() override { Note("-"); }
    void Stop() override { Note("."); }
    void ReverseEnd() override { Note("<-"); }
    void ReverseStart() override { Note("<+"); }
    static const Table kTable;
};
const Table NotedAction::kTable = Describe<NotedAction, TimelineAction>("NotedAction");

struct PausingEvent final : TimelineEvent {
    void Trigger() override
    {
        heard += "pause ";
        GetTimeline().Pause();
    }
    static const Table kTable;
};
const Table PausingEvent::kTable = Describe<PausingEvent, TimelineEvent>("PausingEvent");

struct Timelines : testing::Test, test::Program {
    Timelines() { heard.clear(); }
    float X() const { return scene.FindChild("Hero")->Transform().Position().x; }

    // The children are not in order of FireTime, so the order heard comes from the times. Wait and
    // C share time 1, where Wait stands first.
    Object& scene = Add(R"(
Scene + Timeline
    Hero
    B + NotedAction FireTime=0.3 Duration=1.7
    A + NotedAction FireTime=0.1 Duration=0.2
    Wait + PausingEvent FireTime=1
    C + NotedAction FireTime=1
    Track + ActorTrackGroup Actor=../Hero
        Walk at="10 0 0" + MoveActor Duration=2
)");
    Timeline& timeline = *scene.Get<Timeline>();
    Subscription finished = timeline.Finished.Subscribe([] { heard += "finished"; });
};

TEST_F(Timelines, OneLongFrameLeavesOutNothingAndEndsAtAPause)
{
    timeline.Play();
    Frames(8, 0.3);
    EXPECT_EQ(heard, "A+ A- B+ pause ");
    EXPECT_FLOAT_EQ(timeline.Time(), 1);
    EXPECT_FLOAT_EQ(X(), 5);
    heard.clear();
    timeline.Play();
    Frames(8, 0.3);
    // At the end whatever was started is stopped, the last started first.
    EXPECT_EQ(heard, "C+ C- B- C. B. A. finished");
    EXPECT_FLOAT_EQ(X(), 10);
}

TEST_F(Timelines, StoppingPutsBackOnlyWhatWasReached)
{
    timeline.Play();
    Frames(2, 0.1);
    timeline.Stop();
    Frames(5, 0.1);
    EXPECT_EQ(heard, "A+ A. ");
}

TEST_F(Timelines, AJumpLeavesOutEventsAndTheWayBackDoesToo)
{
    timeline.SetTime(1.5f);
    EXPECT_FLOAT_EQ(X(), 7.5f);
    timeline.PlayBackwards();
    Frames(20, 0.1);
    // 1.5 lies inside B's span of 0.3 to 2, so B gives no "<-", only "<+".
    EXPECT_EQ(heard, "C<- C<+ B<+ A<- A<+ ");
    EXPECT_FLOAT_EQ(X(), 0);
    EXPECT_FALSE(timeline.IsPlaying());
}

}
}
