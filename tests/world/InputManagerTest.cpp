/*
 * Checks how the input manager hands the pointer from one mode to the next. NotingMode writes each
 * call into a shared log, so the tests can compare the exact order of starting, committing or
 * cancelling, and cleaning up. Its callback runs in the middle of ending, which lets a test start
 * another mode, stop again or throw at that point. Whatever happens there, the manager must end up
 * with the mode that was asked for, or with the default one.
 */
#include "world/InputManager.h"

#include "support/Entities.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace world {
namespace {

// Notes what happens to it, and may start another mode while it ends.
class NotingMode final : public InputMode {
public:
    NotingMode(std::string name, std::string& log, std::function<void()> whenEnding = {})
        : _name(std::move(name))
        , _log(log)
        , _whenEnding(std::move(whenEnding))
    {
    }
    void Start() override { Note("start"); }
    void SetDown(bool down, Cell, engine::Handle<GameEntity> entity) override
    {
        Note(std::string(down ? "down" : "up") + (entity ? " on it" : " on none"));
    }
    bool ShouldScrollAtBorder() const override { return true; }

private:
    void CommitInternal() override { End("commit"); }
    void CancelInternal() override { End("cancel"); }
    void CleanUp() override { Note("clean"); }
    void OnCurrentCellSet(Cell cell, bool changed) override
    {
        // An empty cell is left out, so modes started before a cell is injected log nothing here.
        // The mark "!" stands for a changed cell.
        if (cell)
            Note(cell.ToString() + (changed ? "!" : ""));
    }
    void End(const char* how)
    {
        Note(how);
        // At this point the mode has been told to end but has not cleaned up yet.
        if (_whenEnding)
            _whenEnding();
    }
    void Note(const std::string& what) { _log += _name + " " + what + ", "; }

    std::string _name;
    std::string& _log;
    std::function<void()> _whenEnding;
};

}

TEST(InputManager, LendsThePointerAndTakesItBack)
{
    const auto input = MakeInputManager();
    std::string log;
    const auto changes = input->OnInputModeChanged.Subscribe([&] { log += "changed, "; });
    const auto entity = engine::MakeRef<GameEntity>();
    EXPECT_TRUE(input->IsDefaultInputMode());
    EXPECT_TRUE(input->Handles(Cell::Empty));
    // The cell is set before any mode starts; the mode started next is told of it, as changed,
    // even before its Start.
    input->InjectCurrentCell(Cell::GetCell(1, 2, 0));

    input->StartInputMode(engine::MakeRef<NotingMode>("A", log));
    EXPECT_FALSE(input->IsDefaultInputMode());
    EXPECT_TRUE(input->SchouldScrollAtBorder());
    input->InjectCurrentCell(Cell::GetCell(1, 2, 0));
    input->InjectDown(Cell::Empty, entity.Get());
    // No entity is passed on release: the manager remembers the one pressed. The first release
    // uses it up, so the second reports none.
    input->InjectUp(Cell::Empty);
    input->InjectUp(Cell::Empty);
    input->StopInputMode(InputModeStop::Commit);

    EXPECT_EQ(log,
        "A [1:2:0]!, A start, changed, A [1:2:0], A down on it, A up on it, A up on none, "
        "A commit, A clean, changed, ");
    EXPECT_TRUE(input->IsDefaultInputMode());
}

TEST(InputManager, OutlivesItsDefaultMode)
{
    const auto input = MakeInputManager();
    std::string log;
    const auto next = engine::MakeRef<NotingMode>("next", log);
    {
        const auto lost = engine::MakeRef<NotingMode>("lost", log);
        input->DefaultInputMode = lost.Get();
        // No mode is running, yet stopping is what makes the newly assigned default start.
        input->StopInputMode(InputModeStop::Cancel);
    }
    // The manager does not keep its default mode alive, so after the block nobody handles the cell
    // and the click below goes nowhere.
    EXPECT_FALSE(input->Handles(Cell::Empty));
    input->InjectClicked(Cell::Empty);
    input->DefaultInputMode = next.Get();
    input->StopInputMode(InputModeStop::Cancel);
    EXPECT_TRUE(input->IsDefaultInputMode());
    EXPECT_EQ(log, "lost start, next start, ");
}

TEST(InputManager, AnEndingModeMayStartItsSuccessor)
{
    const auto input = MakeInputManager();
    std::string log;
    const auto successor = engine::MakeRef<NotingMode>("C", log);
    input->StartInputMode(engine::MakeRef<NotingMode>("A", log, [&] {
        input->StopInputMode(InputModeStop::Cancel); // nothing is left to stop
        input->StartInputMode(successor);
    }));
    // The successor starts between A's commit and its clean-up. When the outer stop then finishes,
    // it must not put the default mode in the successor's place.
    input->StopInputMode(InputModeStop::Commit);
    EXPECT_EQ(input->GetCurrentInputMode().Get(), successor.Get());
    EXPECT_EQ(log, "A start, A commit, C start, A clean, ");
}

TEST(InputManager, WhoeverIsStartedWinsOverModesThatRefuseToEnd)
{
    const auto input = MakeInputManager();
    std::string log;
    // Each such mode starts another like itself when it ends, which could go on for ever.
    std::function<void()> restart = [&] {
        input->StartInputMode(engine::MakeRef<NotingMode>("again", log, restart));
    };
    restart();
    const auto wanted = engine::MakeRef<NotingMode>("wanted", log);
    log.clear();
    input->StartInputMode(wanted);
    EXPECT_EQ(input->GetCurrentInputMode().Get(), wanted.Get());
    // The first cancelled mode still gets its replacement started. When that one is cancelled in
    // turn, its own attempt is dropped, so the wanted mode can start.
    EXPECT_EQ(log,
        "again cancel, again start, again clean, "
        "again cancel, again clean, wanted start, ");
    input->StopInputMode(InputModeStop::Cancel);
    EXPECT_TRUE(input->IsDefaultInputMode());
}

TEST(InputManager, AModeThatFailsToEndLeavesThePointerToTheNext)
{
    test::LogWatch watch;
    const auto input = MakeInputManager();
    std::string log;
    const auto stumble = [] { throw engine::Error("stumbled"); };
    input->StartInputMode(engine::MakeRef<NotingMode>("A", log, stumble));
    const auto successor = engine::MakeRef<NotingMode>("B", log, stumble);
    input->StartInputMode(successor);
    EXPECT_EQ(input->GetCurrentInputMode().Get(), successor.Get());
    input->StopInputMode(InputModeStop::Commit);
    EXPECT_TRUE(input->IsDefaultInputMode());
    // One error is logged for A, ended by the start of B, and one for B itself. Neither exception
    // reaches the caller.
    EXPECT_EQ(watch.TakeErrors().size(), 2U);
}

}
