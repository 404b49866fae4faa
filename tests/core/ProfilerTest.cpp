/*
 * Checks the measuring tools: a profiler that nests timed tags, a monitor for the load of named
 * resources, free timers that may overlap, and a watcher that reports changed values. The profiler
 * is reached through static members, so its state would leak from one test into the next; the
 * first fixture switches it on and puts everything back. Measuring adds a clock moved by hand, so
 * that durations are known in advance. Most tests compare the whole outcome as lines of text.
 */
#include "core/measuring/DefaultLoadMonitor.h"
#include "core/measuring/DefaultProfiler.h"
#include "core/measuring/Timekeeper.h"
#include "core/measuring/Watcher.h"
#include "support/Visitor.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cmath>

namespace core {
namespace {

using Lines = std::vector<std::string>;

// The profiler is on and has no records, and the next test finds it off.
struct ProfilerInUse : testing::Test {
    void SetUp() override { Profiler::Enabled = true; }
    void TearDown() override
    {
        Profiler::Enabled = false;
        Profiler::Filter.reset();
        // These handlers may refer to local variables of the test that has just ended.
        Profiler::OnPush = nullptr;
        Profiler::OnPop = nullptr;
        Profiler::SetProfiler(engine::MakeRef<DefaultProfiler>());
        Profiler::SetLoadMonitor(engine::MakeRef<DefaultLoadMonitor>());
    }
};

struct Measuring : ProfilerInUse {
    void Spend(const char* tag, double microseconds)
    {
        // The scope closes at the end of the function, after the clock has moved, so the tag takes
        // exactly this long.
        const ProfilerScope measured(tag);
        clock.Advance(microseconds / 1e6);
    }

    static Lines Tree()
    {
        Lines lines;
        for (const ProfileRecord& record : Profiler::TimeRecords())
            lines.push_back(fmt::format(
                "{} {} {:.0f}{}", record.Depth, record.Tag, record.Last, record.Fresh ? "" : " stale"));
        return lines;
    }

    engine::ManualClock clock;
    engine::ClockScope scope{clock};
};

}

TEST_F(Measuring, TagsFormATreeThatRemembersWhatWasLeftOut)
{
    Profiler::Push("a");
    Spend("c", 7);
    Profiler::Push("b");
    Spend("c", 5);
    EXPECT_NEAR(Profiler::Pop(), 5, 1e-6);
    Profiler::Pop();
    // Nothing is open any more, and -1 says so.
    EXPECT_EQ(Profiler::Pop(), -1);
    // A record belongs to its full path, so the two "c" are kept apart. "a" takes 7 + 5.
    EXPECT_EQ(Tree(), (Lines{"0 ROOT/a 12", "1 ROOT/a/c 7", "1 ROOT/a/b 5", "2 ROOT/a/b/c 5"}));

    Spend("z", 1);
    // Only the tree of the latest root tag is listed; that of "a" is kept and comes back with its
    // next push.
    EXPECT_EQ(Tree(), Lines{"0 ROOT/z 1"});
    Profiler::Push("a");
    Spend("c", 2);
    // "a" is still open and shows its old 12 until it is popped. "b" and its "c" have not run this
    // time and are marked stale.
    EXPECT_EQ(Tree(), (Lines{"0 ROOT/a 12", "1 ROOT/a/c 2", "1 ROOT/a/b 5 stale", "2 ROOT/a/b/c 5 stale"}));

    // The reset comes while "a" is open. It forgets the samples, so one new sample of "c" is its
    // own average, but not the start of "a": the pop still returns 2 + 4.
    Profiler::ResetAll();
    Spend("c", 4);
    EXPECT_EQ(Profiler::TimeRecords()[1].Average, Profiler::TimeRecords()[1].Last);
    EXPECT_NEAR(Profiler::Pop(), 6, 1e-6);
    Profiler::Push("a");
    // The next push of "a" begins with an empty tree; neither the 6 nor the "c" from before
    // remains.
    EXPECT_EQ(Tree(), Lines{"0 ROOT/a 0"});
    EXPECT_EQ(Profiler::TimeRecords()[0].Average, 0);
}

TEST_F(Measuring, APeakStandsUntilItsThresholdHasSunk)
{
    // The threshold is 20 x 0.95 to the power of the samples, and passes 15 with the sixth.
    for (const double microseconds : {10, 5, 5, 15, 15, 15})
        Spend("a", microseconds);
    EXPECT_NEAR(Profiler::TimeRecords()[0].Peak, 10, 1e-6);
    // The six samples add up to 65.
    EXPECT_NEAR(Profiler::TimeRecords()[0].Average, 65.0 / 6, 1e-6);
    // 20 x 0.95^5 is 15.48, still above 15, and 20 x 0.95^6 is 14.70, so this seventh sample is
    // the first that can replace the peak of 10.
    Spend("a", 15);
    EXPECT_NEAR(Profiler::TimeRecords()[0].Peak, 15, 1e-6);

    for (int i = 0; i < 2000; ++i)
        Spend("a", 100);
    EXPECT_NEAR(Profiler::TimeRecords()[0].Average, 101, 1e-3);
    // Milliseconds and microseconds, each filled up to three digits; longer numbers are not cut.
    EXPECT_EQ(DefaultProfiler::MicrosecsToString(5), "000 005");
    EXPECT_EQ(DefaultProfiler::MicrosecsToString(1234567), "1234 567");
}

TEST_F(Measuring, AScopePopsOnlyWhatItPushed)
{
    std::string heard;
    Profiler::OnPush = [&](std::string_view tag) { heard += tag; };
    Profiler::OnPop = [&] { heard += ")"; };
    {
        const ProfilerScope recorded("a");
        Profiler::Enabled = false;
        EXPECT_EQ(Profiler::Pop(), -1);
        {
            const ProfilerScope skipped("b");
            // "b" was not pushed, so its scope must not pop when it closes, although the profiler
            // is on again. A pop here would close "a".
            Profiler::Enabled = true;
        }
        Profiler::Filter = std::this_thread::get_id();
        // The filter admits only the test's own thread, so "c" leaves no trace.
        std::thread([] { const ProfilerScope elsewhere("c"); }).join();
        Spend("d", 3);
        // "a" was pushed and must be popped even though the profiler is off by then. That is the
        // last bracket in "ad))".
        Profiler::Enabled = false;
    }
    EXPECT_EQ(heard, "ad))");
    EXPECT_EQ(Tree(), (Lines{"0 ROOT/a 3", "1 ROOT/a/d 3"}));
}

TEST_F(Measuring, ALoadIsTheShareOfItsWindowThatWasInUse)
{
    Profiler::StopUse("never watched");
    Profiler::Watch("disk");
    Profiler::StopUse("disk"); // The count does not go below 0.
    // The two uses overlap from 0.25 to 1 second, and only the last StopUse ends the load: 0.75 of
    // a window of 1 second.
    for (const auto step : {Profiler::StartUse, Profiler::StartUse, Profiler::StopUse, Profiler::StopUse}) {
        clock.Advance(0.25);
        step("disk");
    }
    // Watching again closes the running window and opens the next.
    Profiler::Watch("disk");
    EXPECT_EQ(Profiler::LoadRecords()[1].Last, 0.75);
    Profiler::StartUse("disk");
    clock.Advance(1);
    Profiler::Unwatch("disk"); // The last stretch counts as unused.

    Profiler::ResetAll();
    const std::vector<LoadRecord> records = Profiler::LoadRecords();
    ASSERT_EQ(records.size(), 2u);
    EXPECT_EQ(records[0].Average, 0);
    EXPECT_EQ(records[1].Last, 0);
    EXPECT_EQ(records[1].Peak, 0.75);
    // The mean of both windows, 0.75 and 0. ResetAll has left the load records standing.
    EXPECT_EQ(records[1].Average, 0.375);
}

TEST_F(Measuring, TimersMayOverlap)
{
    Timekeeper timers;
    for (int round = 0; round < 2; ++round) {
        timers.Begin("b");
        timers.Begin("a");
        clock.Advance(1);
        timers.End("b");
        // Beginning "a" again drops its first second, so its peak is 500'000 microseconds.
        timers.Begin("a");
        clock.Advance(0.5);
        timers.End("a");
    }
    EXPECT_THROW(timers.End("a"), engine::ArgumentError);
    // Each sample counts for a hundredth, starting from 0: "b" with 1'000'000 gives 10'000, then
    // 9'900 + 10'000.
    EXPECT_NEAR(timers.Records()[0].Average, 19'900, 0.01);
    timers.Reset("b");
    ASSERT_EQ(timers.Records().size(), 1u);
    EXPECT_EQ(timers.Records()[0].Peak, 500'000);
}

TEST_F(ProfilerInUse, TheGameMeasuresItsAgentsInsideEachFrame)
{
    test::Visitor visitor;
    visitor.Wait(0.2);
    const std::vector<ProfileRecord> records = Profiler::TimeRecords();
    EXPECT_EQ(std::ranges::count(records, 0, &ProfileRecord::Depth), 1);
    // Many frames have run, but the same path is kept as one record.
    EXPECT_EQ(std::ranges::count(records, "ROOT/Frame/Agents", &ProfileRecord::Tag), 1);
}

TEST(Watcher, HandlersMayAddAndRemoveTargets)
{
    Watcher watcher;
    float value = 1;
    std::string heard;
    const auto read = [&] { return value; };
    const auto hear = [&](char name) {
        return [&heard, name](float old, float now) { heard += fmt::format("{}{}{} ", name, old, now); };
    };
    Watcher::Target first, added;
    // Changes the list and the value in the middle of Update. "s" comes later in the same pass and
    // reads 3, so it hears 1 to 3. "added" was created while the value was 2 and hears 2 to 3 in
    // the next pass.
    first = watcher.Watch(read, [&](float, float) {
        added = watcher.Watch(read, hear('a'));
        watcher.Remove(first, true);
        value = 3;
    });
    const Watcher::Target second = watcher.Watch(read, hear('s'));
    watcher.Update();
    value = 2;
    watcher.Update();
    EXPECT_EQ(heard, "s13 ");
    watcher.Update();
    value = NAN;
    // With true, "s" still hears of the last change, to NAN.
    watcher.Remove(second, true);
    watcher.Update();
    // NAN differs even from itself, but must not be reported again in each pass.
    watcher.Update();
    value = 4;
    // With false, the target is gone at once and does not hear of the 4.
    watcher.Remove(added, false);
    watcher.Update();
    EXPECT_EQ(heard, "s13 a23 s3nan a3nan ");
}

}
