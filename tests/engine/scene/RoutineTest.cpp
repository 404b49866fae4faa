/*
 * Checks how coroutines belonging to a component start, wait, nest, fail and stop. The walkers'
 * routines leave marks in a counter or string owned by the test, which then advances frames and
 * compares. A routine runs up to its first wait inside StartRoutine, so one mark is there before
 * any frame has passed. The pointers handed in must stay valid for as long as the routine can be
 * resumed.
 */
#include "engine/base/Table.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

class Walker : public Component {
public:
    Routine Count(int* steps)
    {
        for (;;) {
            ++*steps;
            co_await NextFrame();
        }
    }

    // Waits first, so that the error is thrown on a resumed frame and not inside StartRoutine.
    Routine Fail()
    {
        co_await NextFrame();
        throw Error("fell over");
    }

    Routine Nested(std::string* log)
    {
        *log += "a";
        // Waiting for another routine resumes this one in the same frame in which the inner one
        // returns, so b and c appear together.
        co_await Inner(log);
        *log += "c";
        // A failure of the awaited routine is thrown again at this wait and can be caught like one
        // from a plain call.
        try {
            co_await Fail();
        } catch (const Error& error) {
            *log += error.what();
        }
        co_await Seconds(0.1);
        *log += ".";
    }

    Routine Inner(std::string* log)
    {
        co_await NextFrame();
        *log += "b";
    }

    Routine StopsItself(int* steps)
    {
        for (;;) {
            ++*steps;
            // Stopping does not cut off the running code: it goes on to the next wait and is not
            // resumed from there. The name must match the one given to StartRoutine.
            if (*steps == 2)
                StopRoutines("self");
            co_await NextFrame();
        }
    }

    Routine Phases(std::string* log)
    {
        co_await NextFixedStep();
        *log += "fixed ";
        co_await EndOfFrame();
        *log += "end ";
        co_await RealSeconds(0.5);
        *log += "real ";
        // The condition is asked again as frames pass, so it may depend on things changed from
        // outside.
        co_await Until([this] { return GetObject().Tag == "go"; });
        *log += "go";
    }

    static const Table kTable;
};

const Table Walker::kTable = Describe<Walker, Component>("Walker");

class EarlyWalker : public Walker {
public:
    // Runs while a hidden copy is not yet active, so the start has to be kept for later.
    void Created() override { StartRoutine(Count(&Steps)); }
    int Steps = 0;

    static const Table kTable;
};

const Table EarlyWalker::kTable = Describe<EarlyWalker, Walker>("EarlyWalker");

class LateWalker : public Walker {
public:
    // Starts a routine at the last possible moment. Steps must be set before the component is
    // destroyed.
    void Destroyed() override { StartRoutine(Count(Steps)); }
    int* Steps = nullptr;

    static const Table kTable;
};

const Table LateWalker::kTable = Describe<LateWalker, Walker>("LateWalker");

}

TEST(Routines, FirstStepRunsAtOnceAndTheObjectEndsThem)
{
    test::Program program;
    Object& object = program.Runtime.Root().AddChild("A");
    Walker& walker = object.AddComponent<Walker>();
    int steps = 0;
    const RoutineHandle handle = walker.StartRoutine(walker.Count(&steps));
    EXPECT_EQ(steps, 1);
    program.Frames(3);
    EXPECT_EQ(steps, 4);
    // Disabling the component leaves its routines running; deactivating the object ends them for
    // good, and activating it again does not resume them.
    walker.SetEnabled(false);
    program.Frames(1);
    EXPECT_EQ(steps, 5);
    object.SetActive(false);
    EXPECT_FALSE(handle.IsRunning());
    object.SetActive(true);
    program.Frames(2);
    EXPECT_EQ(steps, 5);

    object.SetActive(false);
    // Starting on an inactive object gives a handle that is not running and logs one error.
    EXPECT_FALSE(walker.StartRoutine(walker.Count(&steps)).IsRunning());
    EXPECT_EQ(program.Log.TakeErrors().size(), 1u);
}

TEST(Routines, OneStartedOnAHiddenCopyBeginsWhenThatIsShown)
{
    test::Program program;
    Object& copy = Instantiate(*Prefab::Parse("A\n    + EarlyWalker"), program.Runtime.Root(), Start::Hidden);
    const EarlyWalker& walker = *copy.Get<EarlyWalker>();
    program.Frames(2);
    EXPECT_EQ(walker.Steps, 0);
    // The first step runs within this call, before any frame.
    copy.SetActive(true);
    EXPECT_EQ(walker.Steps, 1);
    copy.SetActive(false);
    program.Frames(2);
    EXPECT_EQ(walker.Steps, 1);
}

TEST(Routines, NoneOutlivesItsComponent)
{
    test::Program program;
    int steps = 0;
    LateWalker& walker = program.Runtime.Root().AddChild("A").AddComponent<LateWalker>();
    walker.Steps = &steps;
    walker.Destroy();
    program.Frames(3);
    // The step up to the first wait still ran, but nothing resumed it afterwards.
    EXPECT_EQ(steps, 1);
}

TEST(Routines, NestedOnesReturnAndTheirFailuresArrive)
{
    test::Program program;
    Walker& walker = program.Runtime.Root().AddChild("A").AddComponent<Walker>();
    std::string log;
    RoutineHandle handle = walker.StartRoutine(walker.Nested(&log));
    // The first frame adds b and c, the second brings the failure.
    program.Frames(2);
    EXPECT_EQ(log, "abcfell over");
    // Four frames of 0.02 make 0.08 seconds, short of the 0.1 waited for; one more frame completes
    // it.
    program.Frames(4, 0.02);
    EXPECT_EQ(log, "abcfell over");
    program.Frames(1);
    EXPECT_EQ(log, "abcfell over.");
    EXPECT_FALSE(handle.IsRunning());

    walker.StartRoutine(walker.Fail());
    program.Frames(2);
    // With nobody awaiting the routine, its error goes to the log with the type in front.
    EXPECT_EQ(program.Log.TakeErrors(), std::vector<std::string>{"engine::Error: fell over"});
}

TEST(Routines, StopFromWithinEndsAtTheNextWait)
{
    test::Program program;
    Walker& walker = program.Runtime.Root().AddChild("A").AddComponent<Walker>();
    int steps = 0;
    walker.StartRoutine(walker.StopsItself(&steps), "self");
    program.Frames(4);
    EXPECT_EQ(steps, 2);
}

TEST(Routines, WaitForThePlacesOfTheFrame)
{
    test::Program program;
    Walker& walker = program.Runtime.Root().AddChild("A").AddComponent<Walker>();
    std::string log;
    RoutineHandle handle = walker.StartRoutine(walker.Phases(&log));
    // At time scale 0 there are no fixed steps, so the first wait holds.
    program.Runtime.SetTimeScale(0);
    program.Frames(5);
    EXPECT_EQ(log, "");
    program.Runtime.SetTimeScale(1);
    program.Frames(1);
    EXPECT_EQ(log, "fixed end ");
    // Real seconds go on counting while the scaled time stands still.
    program.Runtime.SetTimeScale(0);
    program.Frames(25);
    EXPECT_EQ(log, "fixed end real ");
    program.Frames(3);
    EXPECT_EQ(log, "fixed end real ");
    walker.GetObject().Tag = "go";
    program.Frames(1);
    EXPECT_EQ(log, "fixed end real go");

    log.clear();
    handle = walker.StartRoutine(walker.Phases(&log));
    // Finishes all the waits in one call, without frames and with time still stopped. The tag is
    // still go, so the last condition holds.
    handle.RunToEnd();
    EXPECT_EQ(log, "fixed end real go");
}

}
