#include "resources/GenericCache.h"

#include "core/DateUtils.h"
#include "engine/base/Files.h"
#include "engine/base/Ref.h"
#include "engine/base/Settings.h"
#include "model/club/VOPlayer.h"
#include "model/core/EpochTime.h"
#include "net/LocalizationResponses.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace resources {
namespace {

using Squad = std::vector<engine::Ref<club::VOPlayer>>;

struct GenericCacheTest : testing::Test {
    GenericCache Run(int stamp, const char* version = "1.0")
    {
        GenericCache cache(folder / "DataCache", version);
        cache.CacheVersionKey = stamp;
        return cache;
    }

    test::TemporaryFolder folder;
};

TEST_F(GenericCacheTest, IsValidForTheSameDataAndProgram)
{
    const struct {
        const char* name;
        int stamp;
        const char* version;
        bool valid;
    } cases[] = {
        {"the data are as old as the tolerance", 1119, "1.0", true},
        {"newer data", 1120, "1.0", false},
        {"older data", 880, "1.0", false},
        {"another program", 1000, "1.1", false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        GenericCache first = Run(1000);
        first.Insert("getTips", std::string("Pass the ball"));
        first.WriteCacheNow();

        GenericCache second = Run(c.stamp, c.version);
        EXPECT_EQ(second.CheckVersion(), c.valid);
        EXPECT_EQ(second.Fetch<std::string>("getTips")->size(), c.valid ? 1U : 0U);
    }
}

TEST_F(GenericCacheTest, GivesBackWhatWasPutInAndNothingElse)
{
    core::DateUtils::ClientServerTimeDiff = std::chrono::hours(1);
    const auto keeper = engine::MakeRef<club::VOPlayer>();
    keeper->Id = "keeper";
    keeper->Stats[club::PlayerStat::Diving] = 7;
    const core::EpochTime kickOff(1'800'000'000);
    GenericCache cache = Run(1);
    cache.Insert("getLevels", Squad{keeper});
    cache.Insert("Times", kickOff);
    cache.Insert("Parts", std::string("a"), "1000_0");
    cache.Insert("Parts", std::string("b"), "1000_1000");
    keeper->Stats.clear(); // it is kept as it was
    cache.WriteCacheNow();

    const auto squads = cache.Fetch<Squad>("getLevels");
    ASSERT_EQ(squads->size(), 1U);
    EXPECT_EQ(squads->front().at(0)->Id, "keeper");
    EXPECT_EQ(squads->front().at(0)->Stats[club::PlayerStat::Diving], 7);
    EXPECT_EQ(cache.Fetch<core::EpochTime>("Times")->at(0), kickOff);
    EXPECT_TRUE(cache.Fetch<std::vector<int>>("getLevels")->empty()) << "another type under the same name";
    EXPECT_EQ(cache.Fetch<std::string>("Parts")->size(), 2U);
    EXPECT_EQ(cache.Fetch<std::string>("Parts", "1000_1000")->at(0), "b");
    core::DateUtils::ClientServerTimeDiff = {};
}

TEST_F(GenericCacheTest, HalfACacheDoesNotCount)
{
    GenericCache cache = Run(1);
    cache.Insert("getTips", 1);
    cache.WriteCacheNow();
    cache.Insert("getTips", 2);
    cache.Insert("getLevels", 3);
    EXPECT_TRUE(cache.WriteNext()); // and the machine goes off
    EXPECT_FALSE(Run(1).CheckVersion());

    cache.WriteCacheNow();
    EXPECT_TRUE(Run(1).CheckVersion());
    EXPECT_EQ(cache.Fetch<int>("getLevels")->size(), 1u);
    std::filesystem::create_directory(folder / "DataCache/getLevels/0"); // It cannot be read as a file.
    EXPECT_FALSE(cache.Fetch<int>("getLevels"));
    engine::WriteFile(folder / "DataCache/getTips/D41D8CD98F00B204E9800998ECF8427E", R"({"type":"1","val)");
    EXPECT_FALSE(cache.Fetch<int>("getTips"));

    std::filesystem::remove_all(folder / "DataCache");
    engine::WriteFile(folder / "DataCache", "no folder can be here");
    cache.Insert("getTips", 4);
    cache.WriteCacheNow();
    EXPECT_FALSE(Run(1).CheckVersion()) << "an entry could not be written";
}

}
}
