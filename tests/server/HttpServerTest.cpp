#include "server/Server.h"

#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "server/Addresses.h"
#include "support/ServerData.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <arpa/inet.h>
#include <chrono>
#include <list>
#include <optional>
#include <sys/socket.h>
#include <unistd.h>

namespace server {
namespace {

const std::string kQuestion = R"({"source":"util","method":"getLastRecacheDate","params":[],"id":1})";

std::string Post(const std::string& body, const std::string& headers = "", const std::string& path = "/")
{
    return fmt::format(
        "POST {} HTTP/1.1\r\nContent-Length: {}\r\n{}\r\n{}", path, body.size(), headers, body);
}

// A connection to a server on this machine that says whatever the test likes.
class Caller {
public:
    explicit Caller(int port, uint32_t from = INADDR_LOOPBACK)
    {
        const sockaddr_in own{AF_INET, 0, {htonl(from)}};
        EXPECT_EQ(bind(_socket, reinterpret_cast<const sockaddr*>(&own), sizeof own), 0);
        const timeval patience{.tv_sec = 15};
        setsockopt(_socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        const sockaddr_in address{AF_INET, htons(static_cast<uint16_t>(port)), {htonl(INADDR_LOOPBACK)}};
        EXPECT_EQ(connect(_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    }
    ~Caller() { close(_socket); }

    bool Say(const std::string& text)
    {
        return send(_socket, text.data(), text.size(), MSG_NOSIGNAL) == static_cast<ssize_t>(text.size());
    }

    void AwaitAnswer()
    {
        char byte;
        EXPECT_EQ(recv(_socket, &byte, 1, 0), 1);
    }

    // Returns all that the server says until it hangs up.
    std::string Hear()
    {
        std::string all;
        char bytes[4096];
        for (ssize_t count; (count = recv(_socket, bytes, sizeof bytes, 0)) > 0;)
            all.append(bytes, static_cast<size_t>(count));
        return all;
    }

private:
    const int _socket = socket(AF_INET, SOCK_STREAM, 0);
};

struct HttpServerTest : testing::Test {
    test::TemporaryFolder folder;
    std::optional<Server> server{std::in_place, Options{.Folder = folder.Path()}};
};

TEST_F(HttpServerTest, WebPagesAndPackedBodiesAreRefusedUnread)
{
    const std::string origin = "Origin: https://elsewhere.example\r\n";
    const std::string body = Post(kQuestion); // It looks like another request, and one without an origin.
    const std::pair<std::string, const char*> cases[] = {
        {Post(body, origin), "HTTP/1.1 403"},
        {Post(body, origin, "/" + std::string(9000, 'a')), "HTTP/1.1 414"},
        {Post(body, origin + "Range: bytes=5-1\r\n"), "HTTP/1.1 416"},
        {Post(body, "Content-Encoding: gzip\r\n"), "HTTP/1.1 415"},
        {fmt::format("POST / HTTP/1.1\r\nContent-Length: {}\r\n\r\n{}", (256 << 10) + 1, body),
            "HTTP/1.1 413"},
    };
    for (const auto& [request, status] : cases) {
        Caller caller(server->Port());
        caller.Say(request);
        const std::string heard = caller.Hear();
        EXPECT_TRUE(heard.starts_with(status)) << heard;
        EXPECT_EQ(heard.find("result"), std::string::npos) << heard;
    }
}

TEST_F(HttpServerTest, HeadersNeitherMultiplyTheReplyNorFillTheMemory)
{
    Caller greedy(server->Port());
    greedy.Say(Post(kQuestion, "Range: bytes=0-,0-,0-\r\nAccept-Encoding: br\r\nConnection: close\r\n"));
    const std::string heard = greedy.Hear();
    EXPECT_TRUE(heard.starts_with("HTTP/1.1 200")) << heard;
    EXPECT_NE(heard.find("result"), std::string::npos) << heard;

    std::string headers = "Connection: close\r\n";
    while (headers.size() < 100'000)
        headers += "a: b\r\n";
    Caller talkative(server->Port());
    talkative.Say(Post(kQuestion, headers));
    EXPECT_EQ(talkative.Hear().find("result"), std::string::npos);
}

TEST_F(HttpServerTest, BodyInChunksEndsAtTheLimit)
{
    Caller caller(server->Port());
    caller.Say("POST / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n");
    const std::string megabyte = "100000\r\n" + std::string(1 << 20, ' ') + "\r\n";
    int sent = 0;
    while (sent < 64 && caller.Say(megabyte))
        ++sent;
    EXPECT_LT(sent, 32);
}

TEST_F(HttpServerTest, SlowCallersNeitherLockOthersOutNorKeepTheServer)
{
    std::list<Caller> slow;
    for (int i = 0; i < 1060; ++i) // more than there are threads
        slow.emplace_back(server->Port()).Say("POST / HT");
    std::list<Caller> players;
    for (int i = 0; i < 100; ++i)
        players.emplace_back(server->Port()).Say(Post(kQuestion, "Connection: close\r\n"));
    for (Caller& player : players)
        ASSERT_NE(player.Hear().find("result"), std::string::npos);

    slow.emplace_back(server->Port()).Say("POST / HT");
    const auto before = std::chrono::steady_clock::now();
    server.reset();
    EXPECT_LT(std::chrono::steady_clock::now() - before, std::chrono::seconds(8));
}

TEST_F(HttpServerTest, OneAddressHasSixtyFourConnections)
{
    const std::string question = Post(kQuestion, "Connection: close\r\n");
    const auto isAnswered = [&](Caller&& caller) {
        caller.Say(question);
        return caller.Hear().find("result") != std::string::npos;
    };
    std::list<Caller> slow;
    for (int i = 0; i < 64; ++i)
        slow.emplace_back(server->Port(), INADDR_LOOPBACK + 1).Say(question.substr(0, 9));
    EXPECT_FALSE(isAnswered(Caller(server->Port(), INADDR_LOOPBACK + 1)));
    EXPECT_TRUE(isAnswered(Caller(server->Port(), INADDR_LOOPBACK + 2)));
    slow.back().Say(question.substr(9));
    EXPECT_NE(slow.back().Hear().find("result"), std::string::npos);
    EXPECT_TRUE(isAnswered(Caller(server->Port(), INADDR_LOOPBACK + 1))) << "one place is free again";
}

TEST_F(HttpServerTest, WhatAnAddressHasNotReadYetIsLimited)
{
    server.reset();
    const test::ServerData data;
    data.Write("assets/large.png", std::string(15 << 20, 'x'));
    server.emplace(Options{.Folder = folder.Path(), .Data = test::ServerData::Current});
    const auto isAnswered = [&](uint32_t from) {
        Caller caller(server->Port(), from);
        caller.Say("GET /assets/large.png HTTP/1.1\r\n\r\n");
        return caller.Hear().size() > 15 << 20;
    };
    std::list<Caller> silent;
    for (const uint32_t from : {INADDR_LOOPBACK, INADDR_LOOPBACK + 1}) {
        for (int i = 0; i < 2; ++i) {
            silent.emplace_back(server->Port(), from).Say("GET /assets/large.png HTTP/1.1\r\n\r\n");
            silent.back().AwaitAnswer();
        }
    }
    EXPECT_FALSE(isAnswered(INADDR_LOOPBACK + 1));
    EXPECT_TRUE(isAnswered(INADDR_LOOPBACK + 2));
    EXPECT_TRUE(isAnswered(INADDR_LOOPBACK));
}

TEST(Addresses, ANetworkOfIPv6IsOneCaller)
{
    const std::pair<const char*, const char*> cases[] = {{"2001:db8:1:2:3:4:5:6", "2001:db8:1::/48"},
        {"::ffff:127.0.0.1", "127.0.0.1"}, {"::ffff:10.0.0.7", "10.0.0.7"}};
    for (const auto& [text, caller] : cases) {
        sockaddr_in6 address{.sin6_family = AF_INET6};
        inet_pton(AF_INET6, text, &address.sin6_addr);
        EXPECT_EQ(CallerOf(reinterpret_cast<const sockaddr&>(address)), caller);
    }
}

TEST_F(HttpServerTest, DoesNotStartOnNoPortAndSaysWhatToDoAboutADamagedStore)
{
    server.reset();
    EXPECT_THROW(Server({.Folder = folder.Path(), .Port = 99999}), engine::Error);
    const std::string file = folder / "clubs.sqlite", sound = *engine::ReadFile(file);
    for (const std::string& content : {std::string(), std::string(30'000, 'x'), sound.substr(0, 20'000)}) {
        engine::WriteFile(file, content);
        try {
            Server({.Folder = folder.Path()});
            ADD_FAILURE() << content.size();
        } catch (const engine::Error& error) {
            EXPECT_TRUE(std::string_view(error.what()).starts_with(file)) << error.what();
            EXPECT_NE(std::string_view(error.what()).find("remove it to"), std::string::npos);
        }
    }
}

}
}
