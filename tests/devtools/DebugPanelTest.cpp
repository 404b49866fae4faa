/*
 * Checks the record kept for one request and the panel that lists such records. The first tests
 * fill a DebugPanelDataset by hand and read the texts it makes of its times, request and response.
 * The last runs a development game, whose start gives the panel real requests, and then feeds it
 * ids of its own: RequestCreated makes a request pending and ParsingEnded moves it to the done
 * ones.
 */
#include "devtools/view/DebugPanel.h"

#include "engine/base/Text.h"
#include "engine/text/TextBlock.h"
#include "model/core/EncodingUtils.h"
#include "support/Developer.h"
#include "support/Visitor.h"

#include <gtest/gtest.h>

namespace devtools {
namespace {

TEST(DebugPanel, TimesAreColouredByTheirLength)
{
    // The bounds belong to the faster colour: 250 is still green and 1000 still yellow.
    for (const auto& [took, colour] :
        {std::pair{250, "green"}, {251, "yellow"}, {1000, "yellow"}, {1001, "red"}}) {
        // Parsing ends exactly `took` after the sending at 10. The row shows 10 - 3 = 7 before the
        // sending, 30 - 10 = 20 for the answer and 2 for the parsing.
        const DebugPanelDataset record{.initTime = 3,
            .Senttime = 10,
            .ResposeTime = 30,
            .ParseStartTime = took + 8,
            .ParseEndTime = took + 10};
        EXPECT_EQ(record.RowTimes(), std::string("<color=") + colour + ">7/20/2 ms</color>");
    }
}

TEST(DebugPanel, ABatchIsKnownByItsFirstCommand)
{
    const std::string batch =
        R"({"source":"commands","method":"executeBatch","params":[[{"command_name":"levelUp","level":2},{"command_name":"grantXp"}],"batch_lazy"]})";
    EXPECT_TRUE(DebugPanelDataset({.Id = 7, .Request = batch}).RowText().starts_with("7: levelUp {"));
    EXPECT_EQ(DebugPanelDataset({.Id = 8, .Request = "{}"}).RowText(), "8: {}");
}

TEST(DebugPanel, DetailsAreCutIntoBlocksAndShowMarkupLetterForLetter)
{
    // 16,000 and 25,000 letters both give five blocks, the last being just the mark of the cut, so
    // a longer request adds no more.
    for (const auto& [length, count] : {std::pair{12'000U, 3U}, {16'000U, 5U}, {25'000U, 5U}}) {
        const std::vector<std::string> blocks =
            DebugPanelDataset{.Request = std::string(length, 'x')}.DetailBlocks();
        EXPECT_EQ(blocks.size(), count);
        EXPECT_EQ(blocks.back() == "<color=black>[...]</color>", count == 5);
    }
    const std::string block = DebugPanelDataset{.Response = R"({"a":["<b>"]})"}.DetailBlocks().front();
    EXPECT_NE(block.find(engine::WithoutMarkup("<b>")), std::string::npos);
    EXPECT_EQ(block.find("<b>"), std::string::npos);
    EXPECT_NE(block.find("{\n"), std::string::npos);
}

TEST(DebugPanel, ListsTheRequestsOfTheStartWithoutTheirSecrets)
{
    test::Visitor visitor(test::LocalGame::Run::Development);
    DebugPanel& panel = *DebugPanel::Instance;
    const auto at = [&](const char* path) -> engine::Object& { return *panel.GetObject().FindChild(path); };
    const auto textAt = [&](const char* path) { return at(path).Get<engine::Label>()->Text(); };
    // An assertion, because back() below needs a list that is not empty.
    ASSERT_GT(panel.DoneRequests().size(), 4U);
    const std::string secret = core::EncodingUtils::GetUniqueDeviceIdentifier();
    for (const DebugPanelDataset& record : panel.DoneRequests()) {
        EXPECT_EQ((record.Request + record.Response).find(secret), std::string::npos);
        EXPECT_TRUE(record.initTime <= record.Senttime && record.Senttime <= record.ResposeTime) << record.Id;
    }
    EXPECT_GT(panel.DoneRequests().back().Senttime, 0);

    EXPECT_FALSE(at("Requests").IsActive());
    test::Developer(visitor.Game, visitor.Hand).OpenPage("Info");
    visitor.Hand.Click(at("Requests"));
    visitor.Wait(0.2);
    // The click goes to a child of the entry, yet the entry has to open its details.
    visitor.Hand.Click(*at("Sheet/Entries/Slots").GetBelow<DebugPanelEntry>()->GetObject().FindChild("Time"));
    visitor.Wait(2);
    visitor.Look("debug_requests");
    EXPECT_TRUE(
        at("Sheet/Details").GetBelow<engine::Label>()->Text().starts_with("<color=black>RequestId: "));

    // 1,002 requests are created and 1,000 of them end, so 11,000 and 11,001 stay pending. That
    // the first done one is then 10,000 shows that the requests of the start were pushed out.
    for (int id = 10'000; id <= 11'001; ++id) {
        panel.RequestCreated(id, "{}");
        if (id < 11'000)
            panel.ParsingEnded(id);
    }
    EXPECT_EQ(panel.DoneRequests().front().Id, 10'000);
    // Clearing drops the done requests, the average and the open details, but keeps the pending
    // ones and the last request.
    visitor.Hand.Click(at("Sheet/Clear"));
    EXPECT_EQ(textAt("Sheet/Figures/Average"), "<color=green>Average Request Time: 0.000 ms</color>");
    EXPECT_EQ(textAt("Sheet/Figures/Pending"), "<color=yellow>Pending Requests: 2</color>");
    EXPECT_EQ(panel.GetLastRequest().Id, 11'001);
    EXPECT_FALSE(at("Sheet/Details").GetBelow<engine::Label>());
}

}
}
