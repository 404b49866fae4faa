/*
 * Runs threads against one Turns to check the order in which addresses are served: while a Turn
 * exists the others wait, and its end lets the next one in.
 */
#include "server/Turns.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>
#include <vector>

namespace server {
namespace {

using namespace std::chrono_literals;

TEST(Turns, ACrowdFromOneAddressDelaysAnotherByOneRequest)
{
    Turns turns;
    std::string order;
    std::vector<std::jthread> requests;
    std::atomic<size_t> coming = 0;
    {
        const Turn first(turns);
        for (const char address : std::string("AAAABBBBAA")) {
            requests.emplace_back([&, address] {
                ++coming;
                const Turn turn(turns, std::string_view(&address, 1));
                order += address;
            });
            while (coming < requests.size())
                std::this_thread::yield();
            std::this_thread::sleep_for(20ms); // so that it waits in its line
        }
    }
    // Clearing joins the threads, so the string is complete: six A and four B alternate until no B
    // is left.
    requests.clear();
    EXPECT_EQ(order, "ABABABABAA");
}

TEST(Turns, ARequestThatWaitsForNewsLetsAnotherOfItsAddressGoFirst)
{
    Turns turns;
    std::condition_variable_any woken;
    bool isNews = false;
    Turn held(turns, "A");
    const std::jthread other([&] {
        const Turn turn(turns, "A");
        isNews = true;
        woken.notify_one();
    });
    // The wait must give up the held turn, or the other thread never sets the flag.
    woken.wait(held, [&] { return isNews; });
}

}
}
