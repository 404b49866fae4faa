#include "support/PowerCut.h"
#include "server/Store.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

namespace server {
namespace {

using namespace std::chrono_literals;

TEST(PowerCut, TakesNothingThatIsOlderThanTheLastSyncAndNothingAfterTheEnd)
{
    const test::TemporaryFolder folder;
    const test::PowerCut power(folder.Path());
    const auto left = [&] {
        const test::TemporaryFolder after;
        power.CopyTo(after.Path());
        Store store(after / "clubs.sqlite");
        return store.Tables().Number("SELECT sum(count) FROM unknown_commands");
    };
    const auto count = [](Store& store) {
        Store::Transaction transaction(store);
        store.CountUnknown("x", 1);
        transaction.Commit();
    };
    {
        Store store(folder / "clubs.sqlite", 10ms);
        for (const int change : {1, 2}) {
            count(store);
            for (int i = 0; i < 200 && left() < change; ++i)
                std::this_thread::sleep_for(10ms);
            EXPECT_EQ(left(), change);
        }
    }
    {
        Store store(folder / "clubs.sqlite", 1h);
        count(store);
        EXPECT_EQ(left(), 2);
    }
    EXPECT_EQ(left(), 3);
}

}
}
