// The relay under the load that it is made for: 200 rooms over TLS, in which each peer sends an event of 1 KB
// every 2 seconds. It gives the time from sending an event to its arrival, storing included, beside a bare
// echo on the same server in the same run, and then the time of a verdict. `bench-relay ROOMS SECONDS` runs
// less.
#include "devtools/matches/SampleMatch.h"
#include "engine/base/Bytes.h"
#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "match/EmptyStadium.h"
#include "match/Game.h"
#include "model/net/WebMessagePostData.h"
#include "model/online/RelayProtocol.h"
#include "model/online/RulesVersion.h"
#include "server/relay/Referee.h"

#include <fmt/format.h>
#include <httplib.h>

#include <algorithm>
#include <csignal>
#include <deque>
#include <mutex>
#include <sys/resource.h>
#include <sys/wait.h>
#include <thread>

namespace {

using namespace online;
using Seconds = std::chrono::duration<double>;

constexpr double kPeriod = 2; // seconds between two events of a peer
const std::string kKilobyte(1000, 'x');
const RelayLobby kLobby{"duell_0", LobbyType::Filtered};

double Now() { return engine::Clock::Current().Seconds(); }

class Times {
public:
    void Add(double seconds)
    {
        const std::lock_guard lock(_mutex);
        _all.insert(std::ranges::upper_bound(_all, seconds), seconds);
    }
    double Milliseconds(double share) const
    {
        return 1000 * _all.at(static_cast<size_t>(share * (_all.size() - 1)));
    }
    size_t Count() const { return _all.size(); }

private:
    std::mutex _mutex;
    std::vector<double> _all;
};

Times forwarded, echoed;
std::atomic<int> lost = 0, sent = 0;
std::atomic<bool> isOver = false;

// `touchline-server` as a program of its own, so that its memory can be told from that of the peers.
class ServerProgram {
public:
    ServerProgram()
    {
        const std::string program = server::RefereeProgram().replace_filename("touchline-server");
        // It speaks TLS on this address, which yet only this machine can reach.
        const std::string command = fmt::format(
            "echo $$; exec '{}' --host ::ffff:127.0.0.1 --settled --folder '{}'", program, _folder.string());
        _output = popen(command.c_str(), "r");
        char line[200];
        while (Port == 0 && fgets(line, sizeof line, _output)) {
            if (_process == 0)
                _process = std::stoi(line);
            else if (const char* const port = std::strstr(line, "]:"))
                Port = std::stoi(port + 2);
        }
        if (Port == 0)
            throw engine::Error("build touchline-server and touchline-match first");
    }
    ~ServerProgram()
    {
        kill(_process, SIGTERM);
        pclose(_output);
        std::filesystem::remove_all(_folder);
    }

    double PeakMegabytes() const
    {
        std::ifstream status(fmt::format("/proc/{}/status", _process));
        double kilobytes = 0;
        for (std::string word; status >> word && word != "VmHWM:";) { }
        status >> kilobytes;
        return kilobytes / 1024;
    }

    int Port = 0;

private:
    std::filesystem::path _folder =
        std::filesystem::temp_directory_path() / fmt::format("touchline-bench-{}", getpid());
    FILE* _output = nullptr;
    int _process = 0;
};

// A club with its two connections.
class Peer {
public:
    explicit Peer(int port)
        : _sending("127.0.0.1", port)
        , _listening("127.0.0.1", port)
    {
        for (httplib::SSLClient* const client : {&_sending, &_listening}) {
            client->enable_server_certificate_verification(false);
            client->set_keep_alive(true);
            client->set_tcp_nodelay(true);
            client->set_default_headers({{"Cookie", "PHPSESSID=" + _secret}});
        }
        Call("user", "loginAction", fmt::format(R"("{}",{{"language":"EN"}})", _secret));
    }

    std::string Call(const char* service, const char* method, const std::string& parameters)
    {
        return Post(_sending, "/",
            fmt::format(
                R"({{"source":"{}","method":"{}","params":[{}],"id":1}})", service, method, parameters));
    }

    void Send(const RelayRequest& request) { Post(_sending, "/relay", engine::ToJson(request)); }
    void Raise(const RelayEventStruct& event)
    {
        Send({.Operation = RelayOperation::RaiseEvent, .Event = event});
    }

    // Connects, and listens on a thread of its own from then on.
    void Connect()
    {
        Send({.Operation = RelayOperation::Connect, .Rules = std::string(kRulesVersion)});
        _listener = std::jthread([this] {
            while (!isOver)
                Listen();
        });
    }

    // Events and echoes take turns, so that both meet the same load.
    void Talk(double start, double end)
    {
        // The server has closed the connection if it was idle for long. This client, unlike the game's,
        // notices that only by a request that fails.
        std::this_thread::sleep_for(Seconds(start - kPeriod - Now()));
        for (int i = 0; i < 2; ++i)
            _sending.Post("/relay");
        for (int id = 2; start < end; start += kPeriod, ++id) {
            std::this_thread::sleep_for(Seconds(start - Now()));
            while (_acknowledged < id - 1 && Now() < end) // The relay takes one event at a time.
                std::this_thread::sleep_for(Seconds(0.001));
            ++sent;
            Raise({EventCode::Emote, id, net::JsonOf(fmt::format("{:.6f} {}", Now(), kKilobyte))});
            std::this_thread::sleep_for(Seconds(start + kPeriod / 2 - Now()));
            const double before = Now();
            Call("util", "getLocalization", '"' + kKilobyte + '"'); // It returns what is no key as it is.
            echoed.Add(Now() - before);
        }
    }

private:
    std::string Post(httplib::SSLClient& client, const char* path, const std::string& body)
    {
        const auto reply = client.Post(path, body, "application/json");
        const bool isAnswered =
            reply && reply->status == 200 && !reply->body.starts_with(R"({"status":"Unknown)");
        lost += !isAnswered;
        return isAnswered ? reply->body : "{}";
    }

    void Listen()
    {
        const std::string reply = Post(_listening, "/relay", R"({"operation":"Listen"})");
        const double arrival = Now();
        for (const RelayNews& news : engine::FromJson<RelayReply>(reply).News) {
            if (!news.Event || news.Event->EventCode == EventCode::Notice)
                continue;
            if (news.Event->EventCode == EventCode::EventAck) {
                _acknowledged = news.Event->Id;
                continue;
            }
            if (news.Event->EventCode == EventCode::Emote)
                forwarded.Add(arrival - std::stod(*news.Event->Text()));
            Raise({EventCode::EventAck, news.Event->Id});
        }
    }

    const std::string _secret = engine::ToHex(engine::RandomBytes(32));
    httplib::SSLClient _sending, _listening;
    std::atomic<int> _acknowledged = 0;
    std::jthread _listener;
};

void HoldRooms(int rooms, double seconds)
{
    const ServerProgram server;
    std::deque<Peer> peers;
    for (int room = 0; room < rooms; ++room) {
        Peer& home = peers.emplace_back(server.Port);
        Peer& away = peers.emplace_back(server.Port);
        home.Connect();
        away.Connect();
        home.Send({.Operation = RelayOperation::CreateRoom,
            .Lobby = kLobby,
            .Properties = RoomProperties{kLobby.Name, 0}});
        away.Send({.Operation = RelayOperation::JoinRandomRoom,
            .Lobby = kLobby,
            .Filter = RoomFilter{kLobby.Name}});
        home.Raise({EventCode::GameStart, 1});
        away.Raise({EventCode::GameStart, 1});
    }
    {
        const double start = Now() + kPeriod;
        std::vector<std::jthread> talkers;
        for (Peer& peer : peers) {
            const double own =
                start + kPeriod * talkers.size() / (peers.size() + 1); // No echo falls on an event.
            talkers.emplace_back([&peer, own, end = start + seconds] { peer.Talk(own, end); });
        }
    }
    isOver = true;
    peers.clear();
    fmt::print(
        "{} rooms, {} of {} events arrived, {} requests lost (aim: none), server's peak memory {:.0f} MB\n",
        rooms, forwarded.Count(), sent.load(), lost.load(), server.PeakMegabytes());
    for (const auto& [name, times] : {std::pair{"event", &forwarded}, {"echo", &echoed}})
        fmt::print("{:6} median {:.2f} ms, 99th percentile {:.2f} ms\n", name, times->Milliseconds(0.5),
            times->Milliseconds(0.99));
    fmt::print("ratio of the medians {:.2f} (aim: at most 2)\n",
        forwarded.Milliseconds(0.5) / echoed.Milliseconds(0.5));
}

void JudgeMatches()
{
    match::EmptyStadium stadium;
    Times verdicts;
    for (int seed = 0; seed < 11; ++seed) {
        const engine::Ref<match::Game> game = stadium.NewGame(devtools::SampleRecord({.Seed = seed}), "home");
        game->SetPlanner(match::Side::User, devtools::MakeScriptedSide(seed));
        game->SetPlanner(match::Side::Opponent, devtools::MakeScriptedSide(seed));
        match::PlayToEnd(*game);
        RefereeCase played{game->Record(), game->GameTemplate()};
        for (const match::TurnRecord& turn : game->History())
            played.Turns.push_back({turn.HomeActions, turn.AwayActions});
        const auto start = std::chrono::steady_clock::now(); // The stadium has a clock of its own.
        if (server::AskReferee(server::RefereeProgram(), engine::ToJson(played), false).Finding
            != Finding::Whistle)
            throw engine::Error("the referee did not reach the whistle");
        verdicts.Add(Seconds(std::chrono::steady_clock::now() - start).count());
    }
    fmt::print("verdict median {:.0f} ms, with the start of the referee\n", verdicts.Milliseconds(0.5));
}

}

int main(int count, char** arguments)
{
    std::signal(SIGPIPE, SIG_IGN);
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    HoldRooms(count > 1 ? std::stoi(arguments[1]) : 200, count > 2 ? std::stod(arguments[2]) : 30);
    JudgeMatches();
}
