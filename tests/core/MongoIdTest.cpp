/*
 * Checks how ids are read from and written to JSON, and how new ones are made.
 */
#include "model/core/MongoId.h"

#include "engine/base/Clock.h"
#include "engine/base/Json.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

namespace core {

TEST(MongoId, IsReadInAllFormsOfTheServer)
{
    // A string or whole number is taken as it is, an object is searched for "$id" or "oid" and its
    // other members are skipped. Anything else gives an empty id and does not throw.
    const std::pair<const char*, const char*> cases[] = {
        {"\"5a0b1c2d3e4f5a6b7c8d9e0f\"", "5a0b1c2d3e4f5a6b7c8d9e0f"}, {"17", "17"},
        {"{\"$id\":\"abc\"}", "abc"}, {"{\"x\":1,\"oid\":42}", "42"}, {"{\"x\":1}", ""}, {"null", ""},
        {"1.5", ""}, {"[1]", ""}};
    for (const auto& [json, id] : cases)
        EXPECT_EQ(engine::FromJson<MongoId>(json), id) << json;
    EXPECT_EQ(engine::ToJson(MongoId("abc")), "\"abc\"");
    EXPECT_EQ(engine::ToJson(MongoId()), "null");
    // As a map key the id becomes the member name of an object.
    const std::map<MongoId, int> amounts = {{"abc", 2}};
    EXPECT_EQ(engine::ToJson(amounts), "{\"abc\":2}");
    EXPECT_EQ((engine::FromJson<std::map<MongoId, int>>("{\"abc\":2}")), amounts);
}

TEST(MongoId, NewOnesDifferAndBeginWithTheTime)
{
    engine::ManualClock clock;
    const engine::ClockScope scope(clock);
    clock.SetUnixSeconds(0x5a000000);
    std::set<MongoId> ids;
    std::set<std::string> devices;
    for (int i = 0; i < 1000; ++i) {
        const MongoId id = MongoId::CreateNew();
        EXPECT_EQ(id.Value().size(), 24u);
        // The first eight digits are the seconds with the lowest byte first, so 0x5a000000 reads
        // 0000005a.
        EXPECT_TRUE(id.Value().starts_with("0000005a")) << id.Value();
        // The next six digits stay the same for all ids made here. As the clock stands still too,
        // the last ten alone must tell 1000 ids apart.
        devices.insert(id.Value().substr(8, 6));
        ids.insert(id);
    }
    EXPECT_EQ(ids.size(), 1000u);
    EXPECT_EQ(devices.size(), 1u);
}

}
