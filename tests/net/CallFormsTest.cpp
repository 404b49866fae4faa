#include "net/Fetch.h"
#include "net/ZeJsonCall.h"
#include "net/rpc/AsyncCallStub.h"
#include "net/rpc/JsonRpcAsyncCall.h"
#include "net/rpc/MultiAsyncCall.h"
#include "net/rpc/NetworkHelper.h"
#include "net/rpc/WWWHeaders.h"
#include "net/rpc/WebServer.h"
#include "support/Network.h"

#include <gtest/gtest.h>
#include <httplib.h>

#include <mutex>
#include <thread>

namespace net {
namespace {

using Texts = std::vector<std::string>;

// A real server that gives the replies in their order, and fails where there is an empty one.
struct CallForms : testing::Test {
    CallForms() { Server.Run(); }

    std::string Answer(const HttpListenerRequest& request)
    {
        const std::lock_guard lock(Mutex);
        Bodies.push_back(request.Body);
        const std::string reply = Replies.at(Bodies.size() - 1);
        if (reply.empty())
            throw engine::Error("not now");
        return reply;
    }

    void AwaitHeard(size_t count)
    {
        for (int i = 0; i < 30'000 && Heard.size() < count; ++i) {
            Net.Frames(1, 0.0001);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    void Send(MultiAsyncCall& combined)
    {
        const auto message = Service.RemoteServices->CreateMessage();
        combined.PrepareMessage(*message);
        Service.RemoteServices->QueueMessage(combined, message);
    }

    template <class Call>
    void Hear(Call& call)
    {
        if constexpr (requires { call.OnComplete; })
            Tokens.push_back(
                call.OnComplete.Subscribe([this](int result) { Heard.push_back(std::to_string(result)); }));
        Tokens.push_back(call.OnError.Subscribe(
            [this](auto& error) { Heard.push_back("error " + std::to_string(error.code)); }));
    }

    std::mutex Mutex;
    Texts Replies, Bodies, Heard;
    WebServer Server{{"http://localhost:0/"}, [this](auto& request) { return Answer(request); }};
    test::Network Net{"http://127.0.0.1:" + std::to_string(Server.Port()) + "/", MakeHttpTransport};
    BaseService Service{Net.Services.GetService<IRemoteServices>(), "club"};
    std::vector<engine::Subscription> Tokens;
};

TEST_F(CallForms, APlainCallTellsItsResultOrItsErrorAndNeverEndsTheGame)
{
    Replies = {R"({"result": 7})", R"({"error": {"code": -5}})", "null", "<html>", R"({"result": {}})"};
    JsonRpcAsyncCall<int> call(Service, "rpc", "m");
    Hear(call);
    for (size_t i = 1; i <= Replies.size(); ++i) {
        call.Send("a", 2);
        AwaitHeard(i);
    }
    EXPECT_EQ(Bodies.at(0), R"({"jsonrpc":"2.0","method":"m","params":["a",2],"id":1})");
    EXPECT_EQ(Heard, (Texts{"7", "error -5", "error 0", "error 0", "error 0"}));
    EXPECT_EQ(Net.TakeMessages(), Texts(5, "connected"));
}

TEST_F(CallForms, ADownloadTellsItsProgressAndItsStatus)
{
    Replies = {std::string(100'000, 'x')};
    const auto transport = Net.Services.GetService<IHttpTransport>();
    const engine::Ref<WebRequest> request = MakeDownload(Net.Config["remote/endpoint"]);
    transport->Send(request);
    while (!request->isDone)
        transport->Update();
    EXPECT_EQ(request->Progress, 1);
    EXPECT_EQ(request->Status, 200);
}

TEST_F(CallForms, OnlyTheIdOfACombinedCallIsMarkedWhenItIsRepeated)
{
    Replies = {"", "", R"(["{\"result\": 1}"])", "", R"({"result": 2})"};
    ZeJsonCall<int> rename(Service, "rename");
    Hear(rename);
    MultiAsyncCall combined("all");
    combined.AddCall(rename, rename.Prepare("msg_1"));
    const uint32_t id = MultiAsyncCall::GetNextCallId() + 1;
    Send(combined);
    AwaitHeard(1);
    rename.Send("msg_1");
    AwaitHeard(2);

    ASSERT_EQ(Heard, (Texts{"1", "2"}));
    const auto parametersOf = [&](size_t i) {
        return engine::JsonDocument(engine::FromJson<Texts>(Bodies[i]).at(0)).Root()["params"].ToText();
    };
    EXPECT_EQ(parametersOf(0), "[\"msg_" + std::to_string(id) + "\",\"msg_1\"]");
    EXPECT_EQ(parametersOf(1), "[\"r_msg_" + std::to_string(id) + "\",\"msg_1\"]");
    EXPECT_EQ(Bodies[2], Bodies[1]);
    EXPECT_EQ(Bodies[4], Bodies[3]);
}

TEST_F(CallForms, ACombinedCallHandsEachReplyToItsCallUnlessTheListIsWrong)
{
    Replies = {R"(["{\"result\": 1}", "{\"result\": 2}"])", R"(["{}", "{}", "{}"])", "null"};
    ZeJsonCall<int> first(Service, "first");
    JsonRpcAsyncCall<int> second(Service, "", "second");
    MultiAsyncCall combined("all");
    Hear(first);
    Hear(second);
    Hear(combined);
    const auto one = first.Prepare(), two = second.PrepareMessage({});
    combined.AddCall(first, one);
    combined.AddCall(second, two);
    for (size_t heard = 2; heard <= 4; ++heard) {
        Send(combined);
        AwaitHeard(heard);
    }
    EXPECT_EQ(engine::FromJson<Texts>(Bodies.at(0)), (Texts{one->postData, two->postData}));
    EXPECT_EQ(Heard, (Texts{"1", "2", "error 0", "error 0"}));
}

TEST(WebServer, AnswersBelowItsPrefixesOnThisMachineAndEscapesWhatItEchoes)
{
    for (const Texts& refused :
        {Texts(), Texts{"http://*:80/"}, Texts{"http://0.0.0.0:0/"}, Texts{"http://localhost:99999/"}})
        EXPECT_THROW(WebServer(refused, SendResponse), engine::ArgumentError);
    WebServer server(SendResponse, {"http://127.0.0.1:0/pages/"});
    server.Run();
    const std::string address = "http://127.0.0.1:" + std::to_string(server.Port());
    EXPECT_THROW(WebServer({address + "/"}, SendResponse), engine::Error);
    EXPECT_EQ(httplib::Client(address).Get("/pages/?z=%3Cb%3E&a=1")->body,
        "<HTML><BODY>My web page.<br>/pages/?z=%3Cb%3E&amp;a=1z: &lt;b&gt;a: 1</BODY></HTML>");

    EXPECT_TRUE(NetworkHelper::IsUrlReachable(address + "/pages/"));
    for (const std::string& url : Texts{"", "no address", address + "/other/"})
        EXPECT_FALSE(NetworkHelper::IsUrlReachable(url)) << url;
    server.Stop();
    EXPECT_FALSE(NetworkHelper::IsUrlReachable(address + "/pages/"));
}

TEST(WWWHeaders, AddEachFieldOnceAndNoLineBreak)
{
    WWWHeaders::Headers headers;
    WWWHeaders::AddCookieHeader(WWWHeaders::AddAuthorizationHeader(headers, "Aladdin", "open sesame"), "a=1");
    EXPECT_THROW(WWWHeaders::AddCookieHeader(headers, "b=2"), engine::ArgumentError);
    EXPECT_THROW(WWWHeaders::AddHeaderField(headers, "Note", "x\r\nHost: other"), engine::ArgumentError);
    EXPECT_EQ(headers,
        (WWWHeaders::Headers{{"Authorization", "Basic QWxhZGRpbjpvcGVuIHNlc2FtZQ=="}, {"Cookie", "a=1"}}));
}

TEST(AsyncCallStub, TakesHandlersFromSeveralThreads)
{
    AsyncCallStub<int> stub;
    int sum = 0;
    const auto errors = stub.OnError([&](const WebError& error) { sum += error.code; });
    const auto results = stub.OnComplete([&](int result) { sum += result; });
    const auto work = [&] {
        for (int i = 0; i < 1000; ++i) {
            const auto passing = stub.OnComplete([](int) {});
            stub.FireResult(1);
        }
    };
    std::thread other(work);
    work();
    other.join();
    stub.FireError({.code = 5});
    EXPECT_EQ(sum, 2005);
}

}
}
