#include "app/Sequencer.h"

#include "park_view/camera/CameraMessages.h"
#include "park_view/camera/SequencerStateChangeCamera.h"
#include "support/Program.h"
#include "ui/over_world/ScreenFader.h"

#include <gtest/gtest.h>

#include <memory>

namespace app {
namespace {

using engine::MakeRef;

TEST(Sequencer, InstantStatesEndInsideRunAndWaitsCountSteps)
{
    std::string heard;
    auto machine = std::make_unique<SequenceMachine>(
        SequenceMachine::States{MakeRef<AbstractSequencerState>(), MakeRef<SequencerStateWait>(0.0f),
            MakeRef<SequencerStateWait>(0.5f), MakeRef<SequencerStateBlendOut>()},
        "Test");
    machine->OnProgress = [&](int index) { heard += std::to_string(index); };
    machine->OnComplete = [&] { machine = nullptr; };

    machine->Run();
    machine->Run();
    EXPECT_EQ(heard, "012");
    int steps = 0;
    for (; machine && steps < 1000; ++steps)
        machine->Step();
    EXPECT_EQ(heard, "0123");
    EXPECT_EQ(steps, 25 + 40);
}

TEST(Sequencer, MayBeDestroyedWhenItAnnouncesAStateWhichThenNeverStarts)
{
    struct Never final : AbstractSequencerState {
        void Process() override { ADD_FAILURE(); }
    };
    auto machine = std::make_unique<SequenceMachine>(
        SequenceMachine::States{MakeRef<AbstractSequencerState>(), MakeRef<Never>()}, "Test");
    machine->OnProgress = [&](int index) {
        if (index == 1)
            machine = nullptr;
    };
    machine->Run();
    EXPECT_FALSE(machine);
}

TEST(Sequencer, ATimerCountsStepsAndIsNotStartedTwice)
{
    struct Patient final : TimedSequencerState {
        void Process() override
        {
            StartTimer(5);
            StopTimer();
            StartTimer(0.1f);
            StartTimer(3);
        }
        void OnTimerExpire() override { Done(); }
    };
    SequenceMachine machine({MakeRef<SequencerStateTimeControl>(true, "match"), MakeRef<Patient>()}, "Test");
    machine.Run();
    machine.Step();
    machine.Reset();
    machine.Run();
    int steps = 0;
    for (; machine.IsRunning() && steps < 1000; ++steps)
        machine.Step();
    EXPECT_EQ(steps, 5);
}

TEST(Sequencer, AFadeSpeedHoldsOnlyWhileItsStateRunsAndChangesNoStep)
{
    test::Program program;
    const ui::ScreenFader& fader =
        *program.Add("Fader + Image + ScreenFader FadeImg=. fadeSpeed=4").Get<ui::ScreenFader>();
    for (const auto& [speed, meanwhile] : {std::pair{9.f, 9.f}, {0.f, 4.f}}) {
        SequenceMachine machine({MakeRef<SequencerStateBlendIn>(speed)}, "Test");
        machine.Run();
        for (int step = 0; step < 39; ++step)
            machine.Step();
        EXPECT_EQ(fader.FadeSpeed, meanwhile);
        machine.Step();
        EXPECT_FALSE(machine.IsRunning());
        EXPECT_EQ(fader.FadeSpeed, 4);
    }
}

TEST(Sequencer, AnAbortedSequenceCanRunAgain)
{
    const auto wait = MakeRef<SequencerStateWait>(0.04f);
    std::string heard;
    SequenceMachine machine({wait}, "Test");
    machine.OnAbort = [&] { heard += "aborted "; };
    machine.OnComplete = [&] { heard += "complete"; };

    machine.Run();
    machine.Step();
    wait->Abort();
    machine.Step();
    machine.Run();
    machine.Step();
    EXPECT_EQ(heard, "aborted ");
    machine.Step();
    EXPECT_EQ(heard, "aborted complete");
}

TEST(Sequencer, TheAwaySideWatchesFromAcrossThePitch)
{
    core::MessageBus bus;
    glm::vec3 position{0};
    world::Cell focus;
    const auto moved =
        bus.Subscribe<park_view::MoveCameraMessage>([&](auto& move) { position = move.Position; });
    const auto focused = bus.Subscribe<park_view::FocusMessage>([&](auto& message) { focus = message.Cell; });

    SequenceMachine({MakeRef<park_view::SequencerStateChangeCamera>(
                        park_view::MatchView::Away, bus, glm::vec2(27.25, 18.5), glm::vec2(28, 42))},
        "Test")
        .Run();

    EXPECT_EQ(position, glm::vec3(-10.36f, 44.35f, 39.5f));
    EXPECT_EQ(focus, world::Cell::GetCell(42, 39, 0));
}

}
}
