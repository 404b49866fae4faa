/*
 * Checks the ticks of the park simulator and the switching between parks in a local game with its
 * own clock. The fixture subscribes to game ticks, simulation ticks and the server's answers and
 * counts or stores them. Its tests move the clock or publish messages, run frames and then read
 * these records. Where both sides matter, the club is also compared with the server's. The last
 * test uses a game of its own and counts loading screens and arrivals.
 */
#include "park/ParkSimulator.h"

#include "core/ApplicationMessages.h"
#include "core/Initializer.h"
#include "model/app/StatisticRules.h"
#include "net/ServerMessages.h"
#include "park/InstanceManager.h"
#include "park/ParkManager.h"
#include "support/Game.h"
#include "ui/LoadingScreenMessages.h"

namespace park {
namespace {

class Ticks : public testing::Test {
protected:
    Ticks()
    {
        game.Save();
        tokens.push_back(bus->Subscribe<GameTickMessage>([this](auto&) { ++gameTicks; }));
        tokens.push_back(
            bus->Subscribe<SimTickMessage>([this](auto& tick) { states.push_back(tick.ParkState); }));
        tokens.push_back(bus->Subscribe<ParkBackendSimulationMessage>([this](auto&) { ++answers; }));
    }

    // The clock goes on or back while the game is minimised.
    ParkState ComeBackAfter(int seconds)
    {
        // Waits for a new answer and not just for the tick, so the server has dealt with this
        // return before the next one starts. The state that is returned is the last one recorded.
        const int before = answers;
        game.Clock.SetUnixSeconds(game.Clock.UnixMilliseconds() / 1000 + seconds);
        core::EpochTime::UpdateNow();
        bus->Publish(core::GameResumedMessage{this});
        game.RunUntil([&] { return answers > before; });
        return states.back();
    }

    test::LocalGame game;
    core::Service<core::IMessageBus> bus = game.Get<core::IMessageBus>();
    std::vector<engine::Subscription> tokens;
    std::vector<ParkState> states;
    int gameTicks = 0, answers = 0;
};

TEST_F(Ticks, ComeOnTimeUnlessAnOnlineMatchRunsOrTheServerIsAway)
{
    // Each blocked stretch is 300 frames of 0.25 seconds, or 75 seconds, long enough for a
    // simulation tick if time counted.
    game.Get<ParkSimulator>()->MatchRunning = true;
    game.Frames(300, 0.25);
    game.Get<ParkSimulator>()->MatchRunning = false;
    bus->Publish(net::ServerTimeOutMessage{this, false});
    game.Frames(300, 0.25);
    bus->Publish(net::ServerTimeOutMessage{this, true});
    EXPECT_EQ(gameTicks + states.size(), 0u);

    // 236 frames are 59 seconds and 4 more make 60, which brings the first simulation tick. The 20
    // game ticks come to one in 3 seconds. Time from the blocked stretches must not count, or the
    // tick would come too early.
    game.Frames(236, 0.25);
    EXPECT_EQ(states.size(), 0u);
    game.Frames(4, 0.25);
    EXPECT_EQ(gameTicks, 20);
    EXPECT_EQ(states.size(), 1u);
    game.RunUntil([&] { return answers == 1; });
}

TEST_F(Ticks, TellOfAbsenceAndBringTheNewDayToBothSides)
{
    // Starts from 3, so that the reset to zero on the new day can be seen.
    game.Arrange([](model::Club& club) { app::SetStat(club, "offline_games_daily", 3); });
    const float days = app::GetStatValue(game.Club(), "days_played");
    EXPECT_FALSE(ComeBackAfter(10).WasOffline);
    EXPECT_FALSE(ComeBackAfter(-600).WasOffline);
    // The clock is still several minutes behind where the test began, so absence has to be
    // measured from the last departure and not from the latest time ever seen.
    EXPECT_TRUE(ComeBackAfter(122).WasOffline);
    EXPECT_TRUE(ComeBackAfter(3 * 24 * 60 * 60).NewDay);

    EXPECT_GT(app::GetStatValue(game.Club(), "days_played"), days);
    EXPECT_EQ(app::GetStatValue(game.Club(), "offline_games_daily"), 0);
    game.ExpectSameOnServer();
}

TEST_F(Ticks, WhatIsCountedWhileTheNewDayIsOnItsWayBelongsToTheNewDay)
{
    const auto score = [](model::Club& club) { app::IncrementStat(club, "goals_scored_daily", 2); };
    game.Arrange(score);
    game.Clock.SetUnixSeconds(game.Clock.UnixMilliseconds() / 1000 + 24 * 60 * 60);
    core::EpochTime::UpdateNow();
    bus->Publish(core::GameResumedMessage{this});
    // Runs a single frame and does not wait for the answer, so the next score falls between the
    // tick and the end of the exchange.
    game.Frames(1);
    ASSERT_EQ(states.size(), 1u);
    game.Arrange(score);
    // The 2 goals of the old day are gone and the 2 new ones are kept; 4 would mean no reset, 0 a
    // reset that came too late.
    EXPECT_EQ(app::GetStatValue(game.Club(), "goals_scored_daily"), 2);
    game.ExpectSameOnServer();
}

TEST_F(Ticks, StoreFreshFiguresAndGoOnAfterARestartInTheMiddleOfASwitch)
{
    ParkSimulator& simulator = *game.Get<ParkSimulator>();
    int received = 0;
    simulator.GetCurrentParkState().SetData({.WasteToSpawn = 2});
    // Set after SetData, so the one call counted below comes from the simulator.
    simulator.GetCurrentParkState().onDataReceived = [&] { ++received; };
    simulator.GetCurrentParkState().LastSimTick = 5;
    // No message ends this switch. The restart has to forget it, or the tick expected below would
    // not come.
    bus->Publish(ParkSwitchStartedMessage{this});
    auto& service = dynamic_cast<core::IInitializable&>(simulator);
    service.DeInitialize();
    service.Initialize();
    bus->Publish(core::AllInitializedMessage{this});
    bus->Publish(CompleteParkHandledMessage{this});
    ASSERT_EQ(states.size(), 1U);
    // The figures set above, tick 5 and waste 2, have given way to fresh zeros.
    EXPECT_EQ(
        std::tuple(received, states[0].LastSimTick, states[0].Data().WasteToSpawn), std::tuple(1, 0, 0.f));
    game.RunUntil([&] { return answers == 1; });
}

TEST(Instances, TheLoadingScreenCoversEachSwitchOnce)
{
    test::LocalGame game;
    const auto bus = game.Get<core::IMessageBus>();
    const auto instances = game.Get<IInstanceManager>();
    int hidden = 0, arrivals = 0;
    const auto token = bus->Subscribe<ui::LoadingScreenHiddenMessage>([&](auto&) { ++hidden; });
    const auto arrive = [&] { ++arrivals; };

    bus->Publish(core::SwitchToFriendParkMessage{&game, core::MongoId(7), arrive});
    // Comes while the switch to the friend's park is under way and does not turn it round: the
    // game ends up in the friend's park. Three requests thus make two arrivals and two loading
    // screens.
    bus->Publish(core::SwitchToOwnParkMessage{&game, arrive});
    game.Frames(30);
    game.RunUntil([&] { return !instances->Switching(); });
    EXPECT_FALSE(instances->IsOwn());

    bus->Publish(core::SwitchToOwnParkMessage{&game, arrive});
    game.Frames(30);
    EXPECT_TRUE(instances->IsOwn());
    EXPECT_EQ(arrivals, 2);
    EXPECT_EQ(hidden, 2);
}

}
}
