#include "net/ExecutionBatch.h"

#include "engine/base/Json.h"
#include "model/net/CollectDecorationRewardResponse.h"
#include "support/Entities.h"

#include <gtest/gtest.h>

namespace net {
namespace {

TEST(ExecutionBatch, GathersWhatOneActionDoesToSeveralEntities)
{
    core::MessageBus bus;
    const auto entity = world::MakeEntity(bus, "", world::Cell::GetCell(4, 7, 0));
    ExecutionBatch batch("batch");
    std::string sent, heard;
    const engine::Subscription sending =
        batch.ExecutionDelegate.Subscribe([&](auto&, auto& entries) { sent = engine::ToJson(entries); });
    const auto data = [](const char* json) { return engine::FromJson<TransferData>(json); };

    batch.AddEntityToMultiBatchAction(
        *entity, "mow", "a", data(R"({"height":2})"), [&](auto&) { heard += "first"; });
    batch.AddBatchActionForEntity(1, 2, data(R"({"command_name":"water"})"));
    batch.AddEntityToMultiBatchAction(*entity, "mow", "b", {}, [&](auto&) { heard += "second"; });
    batch.Execute();
    EXPECT_EQ(sent,
        R"([{"action":"mow","instances":[{"height":2,"id":"a"},{"id":"b"}]},{"command_name":"water"}])");

    batch.AddEntityToMultiBatchAction(*entity, "mow", "c");
    batch.Execute();
    batch.ProcessResult({.batch_id = "batch", .batch = {{.success = true}, {.success = true}}});
    EXPECT_EQ(heard, "first");
    EXPECT_EQ(sent, R"([{"action":"mow","instances":[{"id":"c"}]}])");
    EXPECT_THROW(batch.ProcessResult({.batch_id = "batch", .batch = {{.success = false}}}), engine::Error);
}

TEST(ExecutionBatch, JoinsWhatWasAssembledJustBeforeItIsSent)
{
    ExecutionBatch batch("batch");
    std::string sent;
    const engine::Subscription sending =
        batch.ExecutionDelegate.Subscribe([&](auto&, auto& entries) { sent = engine::ToJson(entries); });
    ExecutionBatchEntry entry{
        engine::FromJson<TransferData>(R"({"command_name":"collectReward","amount":1})"), [&](auto& result) {
            const auto reward = engine::FromJson<CollectDecorationRewardResponse>(result.data.Text);
            EXPECT_EQ(reward.NextChargeTime, core::EpochTime(1'800'000'000));
        }};
    entry.AssemblingData = {{"amount", 3}, {"rows", 2}};
    batch.AddBatchAction(entry);
    batch.Execute();
    EXPECT_EQ(sent, R"([{"command_name":"collectReward","amount":3,"rows":2}])");
    batch.ProcessResult(
        {.batch_id = "batch", .batch = {{.success = true, .data = {R"({"nextchargetime":1800000000})"}}}});
    EXPECT_TRUE(batch.IsIdle());
}

}
}
