#include "engine/base/Files.h"
#include "net/HttpTransport.h"
#include "net/ServerAddress.h"
#include "server/Database.h"
#include "server/Server.h"
#include "server/Signals.h"
#include "support/Game.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <openssl/ssl.h>

#include <atomic>
#include <chrono>
#include <set>
#include <thread>

namespace server {
namespace {

using net::ServerAddress;

const std::string kKey(64, 'a');

TEST(ServerAddress, IsAnInvitationOrASafeUrl)
{
    const std::pair<std::string, std::string> cases[] = {
        {" 192.168.1.20:7460/" + kKey + "\n", "https://192.168.1.20:7460/" + kKey},
        {"[2001:db8::1]:443/" + std::string(64, 'A'), "https://[2001:db8::1]:443/" + kKey},
        {"Club.example:7460/" + kKey, "https://club.example:7460/" + kKey},
        {"https://club.example/game", "https://club.example/game/"},
        {"http://127.0.0.1:4000/", "http://127.0.0.1:4000/"},
    };
    std::set<std::string> folders;
    for (const auto& [line, expected] : cases) {
        const ServerAddress address = ServerAddress::Read(line).value_or(ServerAddress());
        EXPECT_EQ(address.Endpoint + address.Key, expected);
        EXPECT_EQ(address.FolderName().find_first_of("/."), std::string::npos);
        folders.insert(address.FolderName());
    }
    EXPECT_EQ(folders.size(), 3U) << "a server with a key keeps its folder wherever it moves";

    for (const std::string& line : std::vector<std::string>{"", "192.168.1.20:7460", "192.168.1.20/" + kKey,
             "192.168.1.20:7460/" + kKey.substr(1), "192.168.1.20:99999/" + kKey, ":7460/" + kKey,
             "a:1/" + kKey + "/..", "http://192.168.1.20:7460/", "http://127.0.0.1@club.example/",
             "file:///etc"})
        EXPECT_FALSE(ServerAddress::Read(line)) << line;
}

// A server for others. Its guests of these tests come from this machine.
struct Invitation : testing::Test {
    ~Invitation() override { ServerAddress::Chosen.reset(); }

    Options ForOthers() const
    {
        return {.Folder = folder.Path(), .Host = "::ffff:127.0.0.1", .Beginning = Beginning::Settled};
    }
    std::string Line(const std::string& key) const
    {
        return "127.0.0.1:" + std::to_string(server->Port()) + "/" + key;
    }

    static void RunUntil(test::Game& game, const std::function<bool()>& condition)
    {
        for (int i = 0; i < 60'000 && !condition(); ++i) {
            game.Frames(1, 0.0001);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    static engine::Ref<net::WebRequest> Fetch(const std::string& url)
    {
        const auto request =
            engine::MakeRef<net::WebRequest>(net::WebRequest{.url = url, .isDownload = true});
        const auto transport = net::MakeHttpTransport();
        for (transport->Send(request); !request->isDone; std::this_thread::yield())
            transport->Update();
        return request;
    }

    test::TemporaryFolder folder;
    std::optional<Server> server{std::in_place, ForOthers()};
};

TEST_F(Invitation, AGameStartsOnTheServerThatInvitedIt)
{
    ServerAddress::Chosen = ServerAddress::Read(Line(server->Key()));
    test::Game game(
        {.Configuration = "<config><remote><endpoint>https://other.example/</endpoint></remote></config>"});
    RunUntil(game, [&] { return game.IsReady; });
    EXPECT_TRUE(game.IsReady);
}

TEST_F(Invitation, AServerWithAnotherKeyGetsNoRequest)
{
    ServerAddress::Chosen = ServerAddress::Read(Line(kKey));
    test::Game game({});
    RunUntil(game, [&] { return !game.Popups.empty(); });
    EXPECT_EQ(game.Popups,
        std::vector<std::string>{"This is not the server that invited you. Ask your friend for a new line."});
    EXPECT_EQ(Fetch(ServerAddress::Chosen->Endpoint + "assets/a.png")->Error, game.Popups.at(0));
}

TEST_F(Invitation, AFullServerSaysThatItTakesNoNewClubs)
{
    server.reset();
    Database(folder / "clubs.sqlite")
        .Run("WITH RECURSIVE n(i) AS (SELECT 1 UNION SELECT i + 1 FROM n WHERE i < 2000) "
             "INSERT INTO clubs SELECT i, i, '' FROM n");
    server.emplace(ForOthers());
    ServerAddress::Chosen = ServerAddress::Read(Line(server->Key()));
    test::Game game({});
    RunUntil(game, [&] { return !game.Popups.empty(); });
    EXPECT_EQ(game.Popups, std::vector<std::string>{"This server takes no new clubs at the moment."});
}

TEST_F(Invitation, TheServerSpeaksOnlyTlsAndNobodyTrustsItWithoutItsKey)
{
    const std::string place = "://127.0.0.1:" + std::to_string(server->Port()) + "/nothing";
    EXPECT_TRUE(Fetch("http" + place)->ResponseHeaders.empty());
    EXPECT_TRUE(Fetch("https" + place)->ResponseHeaders.empty());
    ServerAddress::Chosen = ServerAddress::Read(Line(server->Key()));
    EXPECT_EQ(Fetch("https" + place)->Error, "HTTP status 404");
}

TEST_F(Invitation, RecordsWithoutDataDoNotKeepTheServerFromEnding)
{
    using namespace std::chrono_literals;
    const auto now = [] { return std::chrono::steady_clock::now(); };
    const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> context(
        SSL_CTX_new(TLS_client_method()), &SSL_CTX_free);
    const std::string place = "127.0.0.1:" + std::to_string(server->Port());
    const std::unique_ptr<BIO, decltype(&BIO_free_all)> caller(
        BIO_new_ssl_connect(context.get()), &BIO_free_all);
    BIO_set_conn_hostname(caller.get(), place.c_str());
    ASSERT_EQ(BIO_do_handshake(caller.get()), 1);
    BIO_puts(caller.get(), "POST / HTTP/1.1\r\n");

    std::atomic<int> sent = 0;
    const auto end = now() + 6s;
    const std::jthread flood([&] {
        BlockBrokenPipes();
        SSL* tls = nullptr;
        BIO_get_ssl(caller.get(), &tls);
        while (now() < end && SSL_key_update(tls, SSL_KEY_UPDATE_NOT_REQUESTED) && SSL_do_handshake(tls) == 1)
            ++sent;
    });
    while (sent < 1000 && now() < end)
        std::this_thread::sleep_for(1ms);
    server.reset();
    EXPECT_LT(now(), end - 1s);
    EXPECT_GE(sent, 1000);
}

TEST_F(Invitation, TheKeyIsMadeOnceAndIsTheOwnersAlone)
{
    using std::filesystem::perms;
    const std::string key = server->Key();
    EXPECT_TRUE(server->Invitations().at(0).ends_with("/" + key));
    EXPECT_EQ(
        std::filesystem::status(folder / "key.pem").permissions(), perms::owner_read | perms::owner_write);
    test::TemporaryFolder other;
    EXPECT_THROW(Server({.Folder = other.Path(), .Port = server->Port()}), engine::Error)
        << "the port is in use";
    server.reset();
    EXPECT_EQ(Server(ForOthers()).Key(), key);

    Options forDevelopers = ForOthers();
    forDevelopers.IsDevelopment = true;
    EXPECT_THROW(Server{forDevelopers}, engine::Error);
    engine::WriteFile(folder / "key.pem", "lost");
    EXPECT_THROW(Server{ForOthers()}, engine::Error);
}

}
}
