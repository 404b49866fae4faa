/*
 * Checks how the manager loads the club grounds over a transport whose replies the test writes by
 * hand. Load counts arrivals through its callback, and Reply delivers a body and runs some frames
 * so that waiting code can go on.
 */
#include "park/ParkManager.h"

#include "support/Network.h"
#include "world/EntityManager.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace park {
namespace {

constexpr const char* kGrounds = R"({"result":{"park":{"_id":"7","type":"Main","last_sim_update":60}}})";

struct ParkLoading : testing::Test {
    void Load()
    {
        manager->Load("7", [this] { ++arrivals; });
    }

    void Reply(const char* body)
    {
        network.Transport->Reply(body);
        network.Frames(4);
    }

    test::Network network;
    std::unique_ptr<world::IEntityManager> entities = world::MakeEntityManager(network.Bus);
    // Keeps a reference to the entity manager, so that one is declared earlier and destroyed
    // later.
    std::unique_ptr<IParkManager> manager =
        MakeParkManager(network.Bus, network.Services.BuildInstance(net::MakeService<ParkService>),
            network.Services.GetService<core::ICoroutineStarter>(), *entities);
    int arrivals = 0;
};

TEST_F(ParkLoading, OneRequestServesAllWhoWait)
{
    Load();
    Load();
    Reply(kGrounds);
    EXPECT_EQ(arrivals, 2);
    // The grounds are there by now, so the callback runs inside Load, without a frame or a second
    // request.
    Load();
    EXPECT_EQ(arrivals, 3);
    EXPECT_EQ(network.Transport->Requests.size(), 1U);
}

TEST_F(ParkLoading, AReplyWithoutGroundsIsAFaultAndNoEndlessWait)
{
    Load();
    Reply(R"({"result":{}})");
    EXPECT_EQ(arrivals, 0);
    EXPECT_EQ(std::ranges::count(
                  network.TakeMessages(), "CriticalCommunicationFault: The server sent no club grounds."),
        1);
}

TEST_F(ParkLoading, ALateReplyDoesNotBringBackGroundsThatWereLeft)
{
    Load();
    // Leaves while the request is still open; the reply that follows must neither call back nor
    // initialise the manager.
    manager->DeInitialize();
    Reply(kGrounds);
    EXPECT_EQ(arrivals, 0);
    EXPECT_FALSE(manager->IsInitialized());
}

}
}
