#include "engine/base/Clock.h"

#include <gtest/gtest.h>

#include <thread>

namespace engine {

TEST(Clock, AScopeGivesItsClockToThisThreadAlone)
{
    Clock& system = Clock::Current();
    ManualClock outer, inner;
    {
        const ClockScope first(outer);
        {
            const ClockScope second(inner);
            EXPECT_EQ(&Clock::Current(), &inner);
            std::thread([&] { EXPECT_EQ(&Clock::Current(), &system); }).join();
        }
        EXPECT_EQ(&Clock::Current(), &outer);
    }
    EXPECT_EQ(&Clock::Current(), &system);
}

TEST(Clock, TurnedByHandItLosesNoMillisecond)
{
    ManualClock clock;
    clock.Advance(0.57); // 569.99... milliseconds
    clock.SetUnixSeconds(1000);
    EXPECT_EQ(clock.UnixMilliseconds(), 1'000'000);
    clock.Sleep(0.43);
    EXPECT_EQ(clock.UnixMilliseconds(), 1'000'430);
}

}
