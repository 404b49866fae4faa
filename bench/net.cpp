// The road to the server and back, by a game's own transport: small calls beside the same ones to a bare HTTP
// handler, a batch of commands up to durable storage, and large templates up to their records.
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "model/app/ClientLoginData.h"
#include "model/boosters/VOBooster.h"
#include "model/net/RequestLimits.h"
#include "model/net/WebMessagePostData.h"
#include "net/HttpTransport.h"
#include "server/Server.h"
#include "server/Store.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <httplib.h>

#include <ctime>
#include <optional>
#include <thread>

namespace {

constexpr int kCalls = 1000;
constexpr size_t kLargestRecord = 512 << 10; // bytes that a club may have
// Served logs in with it and MakeLargest looks up the club by it, so both reach the same record.
const std::string kSecret(64, '1'); // of the player's installation

// The parameters are pasted in as finished JSON, separated by commas; an empty string gives an
// empty list. Doubled braces stand for single ones in the format. The numbers go on through all
// benchmarks, so no two requests of a run share one.
std::string Body(std::string_view service, std::string_view method, std::string_view parameters)
{
    static int id = 0;
    return fmt::format(R"({{"source":"{}","method":"{}","params":[{}],"id":{},"resend":false}})", service,
        method, parameters, ++id);
}

// A game that sends requests together and waits for all answers.
class Game {
public:
    explicit Game(std::string endpoint)
        : _endpoint(std::move(endpoint))
    {
    }

    // All requests leave before the first answer is awaited, each with the cookie known at that
    // moment. A login therefore needs a call of its own before the requests that depend on it. The
    // list must not be empty, because the last answer is returned.
    std::string Post(const std::vector<std::string>& bodies)
    {
        std::vector<engine::Ref<net::WebRequest>> requests;
        for (const std::string& body : bodies) {
            const auto request = engine::MakeRef<net::WebRequest>();
            request->url = _endpoint;
            request->bytes = body;
            request->RequestHeaders = {{"Content-Type", "application/json"}, {"Cookie", _cookie}};
            _transport->Send(request);
            requests.push_back(request);
        }
        for (const auto& request : requests) {
            // The transport only advances when it is updated, so this thread spins while it waits.
            // ServerSeconds() leaves that time out.
            while (!request->isDone)
                _transport->Update();
            // Success is told by the start of the answer: `{"error":null` passes, while an error
            // object throws and ends the run, so that failed calls are not timed as fast ones.
            if (!request->Error.empty() || request->Result.starts_with(R"({"error":{)"))
                throw engine::Error("a call failed: " + request->Error + request->Result);
            for (const auto& [name, value] : request->ResponseHeaders) {
                // Only the part before the first semicolon is sent back: "a=5; Path=/" becomes
                // "a=5". Without a semicolon the whole value is kept.
                if (name == "set-cookie")
                    _cookie = value.substr(0, value.find(';'));
            }
        }
        return requests.back()->Result;
    }

private:
    std::string _endpoint;
    std::string _cookie = "none=0";
    std::unique_ptr<net::IHttpTransport> _transport = net::MakeHttpTransport();
};

// Templates of 10 MB beside the shipped ones.
const std::filesystem::path& Data()
{
    // The folder is made on the first call and reused after that. The process number in its name
    // keeps runs at the same time apart, and working on a copy leaves the shipped data unchanged.
    static const std::filesystem::path folder = [] {
        const auto copy =
            std::filesystem::temp_directory_path() / fmt::format("touchline-bench-{}", getpid());
        std::filesystem::create_directories(copy);
        std::filesystem::copy(engine::content::Folder().parent_path() / "data", copy / "data",
            std::filesystem::copy_options::recursive);
        std::string users = "[";
        // The loop is bounded by bytes, not by a number of users. The last field is padded to 100
        // digits, which makes each entry long.
        for (int i = 0; users.size() < 10'000'000; ++i)
            users += fmt::format(
                R"({}{{"_id":"user_{}","user_id":"{}","Username":"Manager {}","UUid":"{:0100}"}})",
                i ? "," : "", i, i, i, i);
        // The name consists of the service and method that TemplatesOfTenMegabytes asks for.
        engine::WriteFile(copy / "data/templates/bench.getUsers.json", users + "]");
        return copy;
    }();
    return folder;
}

struct Served {
    // The server is declared first, because the player needs its endpoint, and is destroyed last.
    // All instances use the same clubs folder, so a club outlives the server that made it.
    server::Server Server{{.Folder = Data() / "clubs", .Data = Data() / "data"}};
    Game Player{Server.Endpoint()};

    Served()
    {
        // Logging in here gives the player its cookie before a benchmark sends anything, and keeps
        // the login out of the timing.
        Player.Post({Body("user", "loginAction",
            fmt::format(R"("{}",{{"language":"EN","login_type":"standard"}})", kSecret))});
    }
};

void Calls(benchmark::State& state, Game& game, std::string_view service, std::string_view method,
    std::string_view parameters)
{
    // Building the bodies is timed too, but it costs the same for the bare handler as for the
    // server. An iteration is 1,000 calls, which the items processed take into account.
    for (auto _ : state) {
        std::vector<std::string> bodies;
        for (int i = 0; i < kCalls; ++i)
            bodies.push_back(Body(service, method, parameters));
        game.Post(bodies);
    }
    state.SetItemsProcessed(state.iterations() * kCalls);
}

void BareHandler(benchmark::State& state)
{
    httplib::Server bare;
    // Without this, small answers can be held back to be joined with later ones, and the waiting
    // would hide the cost of the handler.
    bare.set_tcp_nodelay(true);
    // A limit would make the server close connections in the middle of the run, and reconnecting
    // would be timed.
    bare.set_keep_alive_max_count(std::numeric_limits<size_t>::max());
    bare.set_keep_alive_timeout(1);
    bare.Post("/", [](const httplib::Request&, httplib::Response& response) {
        response.set_content(R"({"error":null,"result":1})", "application/json");
    });
    // The port is bound before the thread starts, so that it is known when the game is made.
    const int port = bare.bind_to_any_port("127.0.0.1");
    std::thread thread([&] { bare.listen_after_bind(); });
    {
        // The inner scope ends the game and its transport before the server is stopped, so that
        // joining the thread need not wait on its open connections.
        Game game(fmt::format("http://127.0.0.1:{}/", port));
        Calls(state, game, "util", "getLastRecacheDate", "");
    }
    bare.stop();
    thread.join();
}
// Much of the work happens on other threads, so the processor time of this one would not show it.
BENCHMARK(BareHandler)->Unit(benchmark::kMillisecond)->UseRealTime();

void SmallReads(benchmark::State& state)
{
    Served served;
    Calls(state, served.Player, "util", "getLastRecacheDate", "");
}
BENCHMARK(SmallReads)->Unit(benchmark::kMillisecond)->UseRealTime();

void SmallWrites(benchmark::State& state)
{
    Served served;
    Calls(state, served.Player, "commands", "executeBatch",
        R"([{"command_name":"saveSettings","settings":{"sound_enabled":true}}],"batch_lazy")");
}
BENCHMARK(SmallWrites)->Unit(benchmark::kMillisecond)->UseRealTime();

// Returns the request for a batch of so many of each command.
std::string Batch(std::initializer_list<std::pair<size_t, std::string_view>> commands)
{
    std::string entries;
    // The commands keep the order in which they are given. WorstBatch relies on this to have the
    // refused one last.
    for (const auto& [count, entry] : commands) {
        for (size_t i = 0; i < count; ++i)
            entries.append(entries.empty() ? "" : ",").append(entry);
    }
    return Body("commands", "executeBatch", "[" + entries + R"(],"batch_lazy")");
}

void LongestBatch(benchmark::State& state)
{
    Served served;
    for (auto _ : state)
        served.Player.Post({Batch(
            {{net::kLongestBatch, R"({"command_name":"saveSettings","settings":{"avatar_id":"1"}})"}})});
}
BENCHMARK(LongestBatch)->Unit(benchmark::kMillisecond)->UseRealTime();

// Gives the player of `served` as many packs as a record may hold.
void MakeLargest(std::optional<Served>& served)
{
    // The server is shut down before its database is opened here, so that it neither writes to the
    // record meanwhile nor keeps an old copy of it.
    served.reset();
    {
        server::Store store(Data() / "clubs/clubs.sqlite");
        server::Club club = *store.Load(store.FindClub(kSecret));
        // The first pack serves as the pattern for the others. A club without packs throws here.
        boosters::VOBooster pack = *club.User->Boosters.at(0);
        // The size is added up, with one byte for each comma, since writing the whole club as JSON
        // after each pack would grow ever slower. The loop stops once the limit is reached.
        for (size_t size = engine::ToJson(club).size(); size < kLargestRecord;) {
            // Padding the number to 64 digits makes the new ids distinct and equally long.
            pack.Id = fmt::format("{:064}", club.User->Boosters.size());
            size += engine::ToJson(pack).size() + 1;
            club.User->Boosters.push_back(engine::MakeRef<boosters::VOBooster>(pack));
        }
        store.Save(std::move(club));
    }
    // The new server reads the enlarged club, as the login uses the same installation.
    served.emplace();
}

// Returns the processor time of all threads but this one, which only waits for answers.
double ServerSeconds()
{
    const auto secondsOf = [](clockid_t clock) {
        timespec time{};
        clock_gettime(clock, &time);
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
    };
    // If the process has used 3.0 s and this thread 1.2 s, the result is 1.8 s.
    return secondsOf(CLOCK_PROCESS_CPUTIME_ID) - secondsOf(CLOCK_THREAD_CPUTIME_ID);
}

// The costliest batch that is allowed: 49 unpaid purchases, 150 commands that work and a refused one, which
// makes the server repeat the others. With the largest club it may take 0.2 s of processor time.
void WorstBatch(benchmark::State& state)
{
    constexpr std::string_view kUnpaid = R"({"command_name":"increasePlayerLimit"})";
    constexpr std::string_view kWorks = R"({"command_name":"saveSettings","settings":{"avatar_id":"1"}})";
    constexpr std::string_view kRefused = R"({"command_name":"endLeague"})";
    // It is optional so that MakeLargest can end the server and start another in its place.
    std::optional<Served> served(std::in_place);
    if (state.range(0))
        MakeLargest(served);
    served->Player.Post({Batch({{10, kUnpaid}})}); // Now the gems are gone.
    for (auto _ : state) {
        const double start = ServerSeconds();
        // That makes 200 commands. With the refused one last, all the others have been carried out
        // by the time it fails.
        served->Player.Post({Batch({{49, kUnpaid}, {150, kWorks}, {1, kRefused}})});
        state.SetIterationTime(ServerSeconds() - start);
    }
}
BENCHMARK(WorstBatch)->ArgName("largest")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseManualTime();

void TemplatesOfTenMegabytes(benchmark::State& state)
{
    Served served;
    for (auto _ : state) {
        const std::string reply = served.Player.Post(
            {Body("templates", "getTemplates", R"([{"service":"bench","method":"getUsers"}])")});
        // The answer is read in two stages: the envelope keeps the result as text, which is then
        // read into one list of users for each template asked for.
        const auto sets = engine::FromJson<net::JsonRpcResponse>(reply);
        std::vector<std::vector<app::VOUserData>> users;
        engine::ReadJson(sets.result.Text, users);
        benchmark::DoNotOptimize(users.at(0).size());
    }
}
BENCHMARK(TemplatesOfTenMegabytes)->Unit(benchmark::kMillisecond)->UseRealTime();

}

int main(int count, char** arguments)
{
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
    // This must come after the last benchmark, as they all share the folder.
    std::filesystem::remove_all(Data());
}
