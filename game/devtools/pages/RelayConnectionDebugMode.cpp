#include "devtools/matches/MatchmakingTest.h"
#include "devtools/pages/RunningGame.h"
#include "devtools/view/AbstractDebugMode.h"
#include "engine/base/Text.h"
#include "model/app/ClientLoginData.h"
#include "online/RelayClient.h"
#include "online/RelayConnectionManager.h"

#include <fmt/format.h>

namespace devtools {
namespace {

// The rooms of this lobby make no match.
const online::RelayLobby kLobby{"Debug Mode", online::LobbyType::Default};

// Shows the state of the connection to the relay, and drives the client by hand.
class RelayConnectionDebugMode final : public AbstractDebugMode {
public:
    RelayConnectionDebugMode()
        : AbstractDebugMode("Relay Connection", "Debug Relay connection handling", 10)
    {
    }

private:
    bool HasClient() const { return RunningClub() && _client.Ensured(); }

    void PrintStaticContent() override
    {
        if (WideButton("Show/Hide Networking Stats"))
            _showNetworkStatistics = !_showNetworkStatistics;
        const bool isReady = HasClient() && _client->IsConnectedAndReady();
        const overlay::Pale pale(!HasClient());
        if (WideButton("Reset Best Region"))
            _connectionManager->ResetBestRegion();
        if (WideButton("Connect To Relay Server"))
            _client->Connect(std::string(app::kGameVersion));
        if (WideButton("Join Random Room (TestLobby)", isReady))
            _client->JoinRandomRoom(kLobby);
        if (WideButton("Create Room (TestLobby)", isReady))
            _client->CreateRoom({}, kLobby);
        if (WideButton("Leave Room", isReady))
            _client->LeaveRoom(online::LeaveMode::AsInactive);
        if (WideButton("Disconnect From Relay"))
            _client->Disconnect();
        if (WideButton("Endless Matchmaking Test", !RunningMatch())) {
            if (_test)
                _test->Stop();
            _test.emplace();
        }
        if (WideButton("Stop Matchmaking Test", _test.has_value()))
            _test->Stop();
    }

    void PrintScrollViewContent() override
    {
        const auto line = [](const std::string& text) { overlay::Label(text, LABEL_STYLE); };
        if (!HasClient())
            return line("Nobody is logged in.");
        if (_test)
            line(_test->Status());
        line("Host Type: " + engine::NameOf(_client->Hosting()));
        line("Relay Connection State: " + engine::NameOf(_client->State()));
        line("Cloud Region: " + _client->Region());
        line("Best Region: " + _connectionManager->CurrentServerRegion());
        line("Active Connection State: ConnectionState" + engine::NameOf(_connectionManager->ActiveState()));
        if (_showNetworkStatistics) {
            line("Networking Stats:" + _client->TrafficStatistics());
            line("Rejected Packages (CRC): " + std::to_string(_client->RejectedPackets()));
        }
        if (const std::optional<online::RelayRoom>& room = _client->CurrentRoom())
            line(Describe(*room));
    }

    static std::string Describe(const online::RelayRoom& room)
    {
        std::vector<std::string> expected;
        for (const core::MongoId& user : room.ExpectedUsers())
            expected.push_back(user.Value());
        return fmt::format("{}\nPlayerTTL: {}\nExpectedUsers: {}\nConnected Players: {}", room.ToString(),
            online::kPlayerTtl, expected.empty() ? "None" : engine::Join(expected, ","),
            room.PlayersToString());
    }

    bool _showNetworkStatistics = false;
    core::EnsuredService<online::IRelayClient> _client;
    core::EnsuredService<online::IRelayConnectionManager> _connectionManager;
    std::optional<MatchmakingTest> _test; // It goes on while the page is hidden.
};

const RegisteredPage<RelayConnectionDebugMode> kPage(PagePlace::RelayConnection);

}
}
