/*
 * Checks what is kept and which exit code comes out when the game or its server ends. The tests of
 * the game queue a change with Collect, then bring the end or a loss of focus through raised
 * signals and window notices, and step frames until the outcome shows. The last test does the same
 * to a server in a process of its own.
 */
#include "engine/input/EndSignals.h"
#include "engine/input/Input.h"
#include "model/park/IncomeRules.h"
#include "net/BatchManager.h"
#include "net/Changes.h"
#include "support/FullDisk.h"
#include "support/Game.h"
#include "support/ServerProcess.h"

namespace start {
namespace {

// Leaves a change in the queue.
void Collect(test::LocalGame& game)
{
    game.Save();
    game.Get<net::IChanges>()->Make(park::CollectIncomeCommand());
}

int64_t CoinsAtNextStart()
{
    return economy::BalanceOf(test::LocalGame().Club(), economy::Currency::Default);
}

TEST(Ending, AClosedTerminalSavesAndASecondSignalDoesNotCutThatShort)
{
    // A process inherits an ignored SIGHUP from whoever started it, so the test sets the default
    // first.
    std::signal(SIGHUP, SIG_DFL);
    {
        test::LocalGame game;
        const engine::EndSignals signals(game.Runtime);
        Collect(game);
        net::ExecutionBatch& batch = game.Get<net::IBatchManager>()->LazyBatch();
        // While the batch is held the game cannot finish its saving, so neither the three signals
        // nor the window's wish may make it quit before Release.
        batch.Hold();
        for (const int signal : {SIGHUP, SIGTERM, SIGINT}) {
            raise(signal);
            game.Frames(2);
        }
        engine::WindowNotices::Current().QuitAsked();
        EXPECT_FALSE(game.Runtime.IsQuitting());
        batch.Release();
        game.RunUntil([&] { return game.Runtime.IsQuitting(); });
        EXPECT_EQ(game.Runtime.Run(), 0);
    }
    EXPECT_EQ(CoinsAtNextStart(), 1300);
}

TEST(Ending, TheQueueIsSentWhenTheWindowLosesTheFocus)
{
    test::LocalGame game;
    const auto batches = game.Get<net::IBatchManager>();
    Collect(game);
    engine::WindowNotices::Current().Focused(true);
    EXPECT_FALSE(batches->BatchIsCurrentlyExecuting());
    engine::WindowNotices::Current().Focused(false);
    EXPECT_TRUE(batches->BatchIsCurrentlyExecuting());
}

TEST(Ending, AFullDiskIsToldInTheServersWordsAndEndsWithAFailure)
{
    test::LocalGame game;
    Collect(game);
    {
        const test::FullDisk full;
        game.Get<net::IBatchManager>()->ExecuteLazyBatchNow();
        game.RunUntil([&] { return !game.Popups.empty(); });
        engine::WindowNotices::Current().QuitAsked();
        game.Frames(10, 0.5);
    }
    game.Log.TakeErrors();
    EXPECT_TRUE(game.Popups.at(0).ends_with("clubs.sqlite: disk I/O error")) << game.Popups[0];
    EXPECT_EQ(game.Popups[0].find("internet"), std::string::npos);
    ASSERT_TRUE(game.Runtime.IsQuitting());
    EXPECT_EQ(game.Runtime.Run(), 1);
}

TEST(Ending, TheServerEndsInOrderWithItsTerminalUnlessItWasToldToStay)
{
    std::signal(SIGHUP, SIG_DFL);
    test::ServerProcess server;
    server.Signal(SIGHUP);
    EXPECT_EQ(server.AwaitEnd(), 0);

    // The server inherits the ignored signal at its start. SIGKILL cannot be caught, so
    // WIFSIGNALED holds only if the earlier SIGHUP had not already brought an ordinary exit.
    std::signal(SIGHUP, SIG_IGN);
    server.Start();
    std::signal(SIGHUP, SIG_DFL);
    server.Signal(SIGHUP);
    std::this_thread::sleep_for(std::chrono::milliseconds(200)); // The longer this lasts, the stricter it is.
    server.Signal(SIGKILL);
    EXPECT_TRUE(WIFSIGNALED(server.AwaitEnd()));
}

}
}
