#include "net/HttpTransport.h"

#include <gtest/gtest.h>
#include <httplib.h>

#include <chrono>
#include <set>
#include <thread>

namespace net {
namespace {

struct HttpTransportTest : testing::Test {
    HttpTransportTest()
    {
        server.Post("/json", [](const httplib::Request& request, httplib::Response& response) {
            response.headers.emplace("Set-Cookie", "a=1; Path=/");
            response.headers.emplace("Set-Cookie", "b=2");
            response.set_content(
                request.get_header_value("Content-Type") + ": " + request.body, "text/plain");
        });
        server.Post(
            "/broken", [](const httplib::Request&, httplib::Response& response) { response.status = 500; });
        server.Post("/full", [](const httplib::Request&, httplib::Response& response) {
            response.status = 503;
            response.set_content("the disk is full", "text/plain");
        });
        port = server.bind_to_any_port("127.0.0.1");
        listening = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running())
            std::this_thread::yield();
    }
    ~HttpTransportTest() override
    {
        transport.reset(); // or the server waits for its open connections
        server.stop();
        listening.join();
    }

    engine::Ref<WebRequest> Post(const std::string& url, const std::string& body = {})
    {
        const auto request = engine::MakeRef<WebRequest>();
        request->url = url;
        request->bytes = body;
        request->RequestHeaders["Content-Type"] = "application/json";
        request->RequestHeaders["Accept-Encoding"] = acceptedEncoding;
        transport->Send(request);
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!request->isDone && std::chrono::steady_clock::now() < end) {
            transport->Update();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_TRUE(request->isDone);
        return request;
    }
    std::string Address(const std::string& path) const
    {
        return "http://127.0.0.1:" + std::to_string(port) + path;
    }

    httplib::Server server;
    int port = 0;
    std::thread listening;
    std::string acceptedEncoding = "identity";
    std::unique_ptr<IHttpTransport> transport = MakeHttpTransport();
};

TEST_F(HttpTransportTest, PostsAndReadsTheAnswer)
{
    const std::string body(200'000, 'x');
    transport->Send(engine::MakeRef<WebRequest>()); // nobody waits for this one
    const auto request = Post(Address("/json"), body);
    EXPECT_EQ(request->Error, "");
    EXPECT_EQ(request->Result, "application/json: " + body);
    std::set<std::string> cookies;
    for (const auto& [name, value] : request->ResponseHeaders) {
        if (name == "set-cookie")
            cookies.insert(value);
    }
    EXPECT_EQ(cookies, (std::set<std::string>{"a=1; Path=/", "b=2"}));
}

TEST_F(HttpTransportTest, WhatIsNoAnswerIsAnError)
{
    EXPECT_EQ(Post(Address("/broken"))->Error, "HTTP status 500");
    EXPECT_FALSE(Post(Address("/broken"))->IsExplained);
    for (const char* encoding : {"identity", "gzip"}) {
        acceptedEncoding = encoding;
        EXPECT_EQ(Post(Address("/full"))->Error, "the disk is full") << encoding;
    }
    EXPECT_NE(Post("http://127.0.0.1:1/json")->Error, "") << "nobody listens there";
    EXPECT_NE(Post("")->Error, "");
}

TEST_F(HttpTransportTest, SendsNothingInTheClearToOtherMachines)
{
    for (const char* url : {"http://club.example/json", "http://127.0.0.1.club.example/json",
             "http://10.0.0.1/json", "http://localhost@10.0.0.1/json", "file:///etc/passwd"})
        EXPECT_TRUE(Post(url)->Error.starts_with("Protocol ")) << url; // is not supported or is disabled
}

}
}
