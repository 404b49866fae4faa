#include "net/ZeJsonCall.h"

#include "engine/text/TextBlock.h"
#include "net/ServerAddress.h"
#include "support/Network.h"

#include <gtest/gtest.h>

namespace net {
namespace {

using Heard = std::vector<std::string>;

struct ZeJsonCallTest : testing::Test {
    test::Network network;
    BaseService service{network.Services.GetService<IRemoteServices>(), "club"};
};

TEST_F(ZeJsonCallTest, EachReplyHasOneOutcome)
{
    const std::string empty = "the response is empty, not deserializeable and/or wrong formatted:null";
    const struct {
        const char* name;
        const char* reply;
        Heard messages;
        Heard handlers;
    } cases[] = {
        {"result", R"({"result":{"goals":5},"error":null})", {}, {"done 5"}},
        {"error", R"({"error":{"code":7,"message":"own exception","data":[1]}})",
            {"CriticalCommunicationFault: own exception"}, {"error 7 own exception"}},
        {"nothing", "null", {"CriticalCommunicationFault: " + empty}, {"error 0 " + empty}},
        {"exception", R"({"result":{"goals":5,"exception":{"message":"<b>foul</b>"}}})",
            {"popup: error_main_global_error_text:\n{\n  \"message\": \""
                + engine::WithoutMarkup("<b>foul</b>") + "\"\n}"},
            {"done 5"}},
        {"forced restart", R"({"result":{"exception":{"message":"update","forceRestart":true}}})",
            {"CriticalCommunicationFault: update"}, {}},
        {"only the word", R"({"result":{"goals":5,"tip":"every rule has an exception"}})", {}, {"done 5"}},
        {"no exception at all", R"({"result":{"goals":5,"exception":null}})", {}, {"done 5"}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Heard handlers;
        ZeJsonCall<std::map<std::string, engine::JsonText>> call(service, "getScore");
        const auto done = call.OnComplete.Subscribe(
            [&](const auto& score) { handlers.push_back("done " + score.at("goals").Text); });
        const auto failed = call.OnError.Subscribe([&](const WebError& error) {
            handlers.push_back("error " + std::to_string(error.code) + " " + error.message);
        });
        network.TakeMessages();
        call.Send();
        network.Transport->Reply(c.reply);
        network.Frames(2);
        Heard messages = network.TakeMessages();
        std::erase(messages, "connected");
        EXPECT_EQ(messages, c.messages);
        EXPECT_EQ(handlers, c.handlers);
    }
}

TEST_F(ZeJsonCallTest, UnreadableRepliesAndFailingHandlersAreFaults)
{
    ZeJsonCall<int> call(service, "getScore");
    Heard errors;
    const auto failed =
        call.OnError.Subscribe([&](const WebError& error) { errors.push_back(error.message); });
    const auto done = call.OnComplete.Subscribe([](int) { throw engine::Error("torn net"); });
    for (const char* reply : {"<html>", "[1]", R"({"result":"many"})", R"({"result":1})"}) {
        call.Send();
        network.Transport->Reply(reply);
        network.Frames(2);
    }
    ASSERT_EQ(errors.size(), 4U);
    EXPECT_TRUE(errors[3].starts_with("torn net")) << errors[3];
}

// What another's server sends may come from another version of the game. A handler that fails is a fault of
// this one.
TEST_F(ZeJsonCallTest, OnlyAnothersServerCanHaveAnotherVersion)
{
    ZeJsonCall<int> call(service, "getScore");
    const auto done = call.OnComplete.Subscribe([](int) { throw engine::JsonError("torn net"); });
    const auto endsFor = [&](const char* reply) {
        call.Send();
        network.Transport->Reply(reply);
        network.Frames(2);
        Heard messages = network.TakeMessages();
        std::erase(messages, "connected");
        return messages.at(0).substr(0, messages.at(0).find(':'));
    };
    EXPECT_EQ(endsFor(R"({"result":"many"})"), "CriticalCommunicationFault");
    ServerAddress::Chosen = ServerAddress::Read("https://192.168.1.20:7460/");
    EXPECT_EQ(endsFor(R"({"result":"many"})"), "OtherVersion");
    EXPECT_EQ(endsFor(R"({"result":1})"), "CriticalCommunicationFault");
    ServerAddress::Chosen.reset();
}

TEST_F(ZeJsonCallTest, CallersGetTheirOwnAnswers)
{
    ZeJsonCall<std::vector<int>> call(service, "getScores");
    Heard heard;
    for (const char* caller : {"a", "b", "c"}) {
        call.Call(
            [&heard, caller](
                const std::vector<int>& scores) { heard.push_back(caller + std::to_string(scores.at(0))); },
            [&heard, caller](const WebError& error) { heard.push_back(caller + error.message); });
    }
    network.Transport->Reply(2, R"({"result":[2]})");
    network.Frames(2);
    network.Transport->Reply(0, R"({"result":[0]})");
    network.Transport->Reply(1, R"({"error":{"message":"offside"}})");
    network.Frames(4);
    EXPECT_EQ(heard, (Heard{"c2", "a0", "boffside"}));
}

}
}
