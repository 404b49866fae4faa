#include "net/RemoteServices.h"

#include "core/Logger.h"
#include "net/UtilService.h"
#include "support/Network.h"

#include <gtest/gtest.h>

namespace net {
namespace {

struct RemoteServicesTest : testing::Test {
    RemoteServicesTest() { network.TakeMessages(); }

    std::vector<std::string> Bodies() const
    {
        std::vector<std::string> bodies;
        for (const auto& request : network.Transport->Requests)
            bodies.push_back(request->bytes);
        return bodies;
    }

    test::Network network;
    BaseService service{network.Services.GetService<IRemoteServices>(), "club"};
    ZeJsonCall<int> count{service, "countGoals"};
};

TEST_F(RemoteServicesTest, FailedRequestsAreRepeatedAndKeptUntilThePlayerTriesAgain)
{
    std::vector<int> answers;
    const auto heard = count.OnComplete.Subscribe([&](int goals) { answers.push_back(goals); });
    network.Transport->Broken = true;
    count.Send("home");
    network.Frames(20);
    const std::string body =
        R"({"source":"club","method":"countGoals","params":["home"],"id":1,"resend":false})";
    EXPECT_EQ(Bodies(), std::vector<std::string>(3, body));
    EXPECT_EQ(network.TakeMessages(),
        (std::vector<std::string>{"late", "CriticalCommunicationTimeout: no connection", "late"}));
    count.Send("away");
    count.Send("cup");
    network.Frames(20);
    EXPECT_EQ(Bodies().size(), 9U);
    network.TakeMessages();

    network.Transport->Broken = false;
    network.Services.GetService<IRemoteServices>()->ResetQueueTries();
    for (size_t sent = 10; sent <= 12; ++sent) {
        network.Frames(1);
        EXPECT_EQ(Bodies().size(), sent) << "one a frame";
    }
    EXPECT_EQ(Bodies()[9], body);
    for (size_t request = 9; request < 12; ++request)
        network.Transport->Reply(request, R"({"result":)" + std::to_string(request) + "}");
    network.Frames(5);
    EXPECT_EQ(answers, (std::vector<int>{9, 10, 11}));
    EXPECT_EQ(network.TakeMessages(), std::vector<std::string>(4, "connected"))
        << "each reply, and the queue";
}

TEST_F(RemoteServicesTest, AnswersAreHandedOutOneAFrame)
{
    std::vector<int> answers;
    const auto heard = count.OnComplete.Subscribe([&](int goals) { answers.push_back(goals); });
    count.Send();
    count.Send();
    network.Transport->Reply(1, R"({"result":1})");
    network.Frames(1);
    network.Transport->Reply(0, R"({"result":0})");
    network.Frames(1);
    EXPECT_EQ(answers, std::vector<int>{1});
    network.Frames(1);
    EXPECT_EQ(answers, (std::vector<int>{1, 0}));
}

TEST(RemoteServices, PasswordsAreSentButNotLogged)
{
    test::Network network;
    std::string log;
    const auto watch = core::Logger::LoggingMessage().Subscribe(
        [&](const std::string& text, core::LogLevel) { log += text; });
    BaseService service(network.Services.GetService<IRemoteServices>(), "user");
    ZeJsonCall<int> login(service, "validateLogin", Logged::WithoutParameters);
    network.Transport->Broken = true;
    login.Send("hunter2");
    network.Frames(10);
    EXPECT_NE(network.Transport->Newest().bytes.find("hunter2"), std::string::npos);
    const std::string credentials = "Basic Y29hY2g6a2VlcGllLXVwcGll";
    EXPECT_EQ(network.Transport->Newest().RequestHeaders["Authorization"], credentials);
    EXPECT_NE(log.find("validateLogin"), std::string::npos);
    EXPECT_EQ(log.find("hunter2"), std::string::npos);
    EXPECT_EQ(log.find(credentials), std::string::npos);
}

TEST_F(RemoteServicesTest, TextsComeAsATableOfAnyForm)
{
    UtilService util(network.Services.GetService<IRemoteServices>());
    std::map<std::string, std::string> texts;
    const auto heard =
        util.getLocalizationPart.OnComplete.Subscribe([&](auto& response) { texts = response.Loca.Texts; });
    util.getLocalizationPart.Send(1000, 0, engine::JsonText());
    EXPECT_EQ(Bodies()[0],
        R"({"source":"util","method":"getLocalizationPart","params":[1000,0,null],"id":1,"resend":false})");
    network.Transport->Reply(R"({"result":{"Loca":{"goal":"Tor","empty_count":7}}})");
    network.Frames(2);
    EXPECT_EQ(texts, (std::map<std::string, std::string>{{"goal", "Tor"}, {"empty_count", "7"}}));
    util.getLocalizationPart.Send(1000, 2, engine::JsonText());
    network.Transport->Reply(R"({"result":{"loca":[]}})");
    network.Frames(2);
    EXPECT_TRUE(texts.empty());
}

}
}
