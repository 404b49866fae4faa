#include "net/HttpMessageQueue.h"

#include "core/Initializer.h"
#include "engine/base/Bytes.h"
#include "support/Network.h"

#include <gtest/gtest.h>

namespace net {
namespace {

struct HttpMessageQueueTest : testing::Test {
    HttpMessageQueueTest()
        : queue(network.Services.GetService<IWebMessageQueue>())
    {
    }

    engine::Ref<WebMessage> Send()
    {
        const auto message = engine::MakeRef<WebMessage>();
        message->url = "https://club.example/json";
        message->postData = "{}";
        queue->Send(message);
        return message;
    }

    std::string Cookie() const { return network.Transport->Requests.back()->RequestHeaders["Cookie"]; }

    test::Network network;
    core::Service<IWebMessageQueue> queue;
};

TEST_F(HttpMessageQueueTest, SilentServerIsReportedAndThenEndsTheGame)
{
    Send();
    std::vector<std::pair<double, std::string>> heard;
    for (double now = 0.5; now <= 120; now += 0.5) {
        network.Frames(1, 0.5);
        for (const std::string& message : network.TakeMessages())
            heard.emplace_back(now, message);
    }
    const std::vector<std::pair<double, std::string>> expected{{30.5, "late"}, {40.5, "late"}, {50.5, "late"},
        {60.5, "late"}, {70.5, "late"}, {80.5, "late"}, {90.5, "late"}, {90.5, "ForceRestart"}};
    EXPECT_EQ(heard, expected);
    EXPECT_FALSE(queue->HasNewMessages());
    EXPECT_EQ(network.Transport->Requests[0].Shared().use_count(), 1) << "the exchange is broken off";
}

TEST_F(HttpMessageQueueTest, SendsCookiesBackAsTheyCame)
{
    Send();
    EXPECT_EQ(Cookie(), "");
    network.Transport->Newest().ResponseHeaders = {{"set-cookie", "PHPSESSID=a=b; Path=/; HttpOnly"},
        {"content-type", "x=y"}, {"set-cookie", "nonsense"}, {"set-cookie", "club=7"}};
    network.Transport->Reply("{}");
    network.Frames(1);
    Send();
    EXPECT_EQ(Cookie(), "PHPSESSID=a=b; club=7; ");
    EXPECT_EQ(network.Transport->Newest().url, "https://club.example/json");

    queue->SessionInAddress = true;
    queue->DebugSession = true;
    queue->SessionId = "pitch";
    Send();
    EXPECT_EQ(Cookie(), "PHPSESSID=a=b; club=7; XDEBUG_SESSION=pitch; ");
    EXPECT_EQ(network.Transport->Newest().url, "https://club.example/json?PHPSESSID=a=b");
}

TEST_F(HttpMessageQueueTest, ReadsPackedAndPlainReplies)
{
    for (const std::string& body : {std::string("{\"goals\":3}"), engine::Gzip("{\"goals\":3}")}) {
        const auto message = Send();
        network.Transport->Reply(body);
        network.Frames(1);
        EXPECT_EQ(queue->Receive(), message);
        EXPECT_EQ(message->result, "{\"goals\":3}");
    }
}

TEST_F(HttpMessageQueueTest, ForgetsItsMessagesWhenTheGameStops)
{
    Send();
    Send();
    network.Transport->Reply(0, "{}");
    network.Frames(1);
    EXPECT_TRUE(queue->HasNewMessages());
    network.Bus->Publish(core::DeInitializeApplicationMessage{this});
    network.Transport->Reply(1, "{}");
    network.Frames(1);
    EXPECT_FALSE(queue->HasNewMessages());
}

}
}
