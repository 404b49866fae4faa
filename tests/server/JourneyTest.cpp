#include "core/Initializer.h"
#include "engine/base/Files.h"
#include "model/app/ClientLoginData.h"
#include "model/app/GetUserResponse.h"
#include "model/app/Settings.h"
#include "net/BatchManager.h"
#include "net/TemplateManager.h"
#include "support/Network.h"
#include "support/ServerProcess.h"
#include "support/Services.h"
#include "support/Weather.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <unistd.h>

// The game's road to a real server that is killed under way.
namespace server {
namespace {

using test::MakeWeather;
using test::Weather;

std::vector<std::string> heard;

// Queues a command whose answer, good or bad, is noted in `heard`.
void Queue(net::ExecutionBatch& batch, const std::string& name, const std::string& note)
{
    net::TransferData entry;
    entry.Add("command_name", name);
    entry.Add("settings", app::Settings{.AvatarId = note});
    const net::Answer answer = [note](auto&) { heard.push_back(note); };
    batch.AddBatchAction({entry, answer, answer});
}

class Levels final : public core::IService, public net::ITemplateRequester {
public:
    std::unique_ptr<net::ITemplateRequest> GetRequest() override
    {
        return std::make_unique<net::TemplateRequest<std::vector<engine::JsonText>>>(
            [](const auto& levels, net::LoadedFrom) {
                heard.push_back(fmt::format("{} levels", levels.size()));
            },
            "user", "getLevels");
    }
};

struct UserService : net::BaseService {
    explicit UserService(core::Service<net::IRemoteServices> remoting)
        : BaseService(remoting, "user")
    {
    }
    net::ZeJsonCall<app::ValidateLoginResponse> loginAction{*this, "loginAction"};
    net::ZeJsonCall<app::GetUserResponse> getUser{*this, "getUser"};
};

// A game that has logged in.
struct Client {
    explicit Client(const std::string& endpoint)
        : network(endpoint, MakeWeather)
    {
        network.Services.RegisterSingleton(net::MakeService<net::BatchService>);
        network.Services.RegisterSingleton(net::MakeBatchManager);
        test::Start(*network.Services.GetService<net::IBatchManager>());
        Await(service.loginAction, engine::InstallSecret(), app::ClientLoginData{.Language = "EN"});
    }

    // Frames in which hardly any time passes, until it is so; the network needs real time.
    template <class F>
    void Until(F&& isSo)
    {
        for (int i = 0; i < 20'000; ++i) {
            if (isSo())
                return;
            network.Frames(1, 0);
            usleep(500);
        }
        FAIL() << "waited in vain";
    }

    // Whether the player was told since last time that the server does not answer.
    bool HasGivenUp()
    {
        return std::ranges::any_of(network.TakeMessages(),
            [](const std::string& message) { return message.starts_with("CriticalCommunicationTimeout"); });
    }

    template <class T, class... Parameters>
    T Await(net::ZeJsonCall<T>& call, const Parameters&... parameters)
    {
        std::optional<T> reply;
        call.Call([&](const T& result) { reply = result; }, {}, parameters...);
        Until([&] { return reply.has_value(); });
        return reply.value_or(T());
    }

    test::Network network;
    UserService service{network.Services.GetService<net::IRemoteServices>()};
};

struct JourneyTest : testing::Test {
    JourneyTest()
    {
        heard.clear();
        Weather::Now = Weather::Kind::Fair;
    }
    test::ServerProcess server;
};

TEST_F(JourneyTest, NothingIsLostOrDoneTwiceWhateverDies)
{
    using Kind = Weather::Kind;
    constexpr int kRounds = 12;
    std::vector<std::string> expected;
    {
        Client client(server.Endpoint);
        for (int round = 0; round < kRounds; ++round) {
            const std::array weathers{Kind::Fair, Kind::LosesRequests, Kind::LosesReplies, Kind::Fair};
            Weather::Now = weathers[round % 4];
            net::ExecutionBatch& batch =
                client.network.Services.GetService<net::IBatchManager>()->LazyBatch();
            Queue(batch, "wave", "wave"); // The server does not know this one, and therefore counts it.
            Queue(batch, "wave", "wave");
            Queue(batch, "saveSettings", std::to_string(round));
            batch.Execute();
            expected.insert(expected.end(), {"wave", "wave", std::to_string(round)});
            if (round % 4 == 3) { // it dies while the request is under way, somewhere
                client.network.Frames(round / 4 + 1, 0);
                usleep(round * 300);
                server.Kill();
            }
            if (round % 4 != 0) {
                client.Until([&] { return heard.size() == expected.size() || client.HasGivenUp(); });
                server.Kill();
                server.Start();
                Weather::Now = Kind::Fair;
                client.network.Services.GetService<net::IRemoteServices>()->ResetQueueTries(); // "Try Again"
            }
            client.Until([&] { return heard.size() == expected.size(); });
            ASSERT_EQ(heard, expected);
        }
    }
    server.Kill();
    server.Start();
    Client later(server.Endpoint);
    EXPECT_EQ(later.Await(later.service.getUser).Settings->AvatarId, std::to_string(kRounds - 1));
    const std::string log = engine::ReadFile(server.Folder / "server.log").value_or("");
    EXPECT_NE(log.find(fmt::format("so far: wave {}\n", 2 * kRounds)), std::string::npos) << log;
}

TEST_F(JourneyTest, TemplatesArrive)
{
    Client client(server.Endpoint);
    client.network.Services.RegisterSingleton(net::MakeService<net::TemplateService>);
    client.network.Services.RegisterSingleton(net::MakeTemplateManager);
    Levels levels;
    const auto registering = net::RegisterTemplateProviders(client.network.Services);
    client.network.Services.Activated(levels);
    test::Start(*client.network.Services.GetService<net::ITemplateManager>());
    client.Until([&] { return !heard.empty(); });
    EXPECT_EQ(heard, std::vector<std::string>{"99 levels"});
}

}
}
