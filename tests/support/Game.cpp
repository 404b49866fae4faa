#include "support/Game.h"

#include "app/account/UserService.h"
#include "core/Initializer.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "feedback/popups/PopupMessages.h"
#include "net/BatchManager.h"
#include "net/Changes.h"
#include "support/ServerData.h"

#include <mutex>

namespace test {
namespace {

engine::ManualClock serverClock;

class PatientTransport final : public net::IHttpTransport {
public:
    void Send(const engine::Ref<net::WebRequest>& request) override
    {
        _network->Send(request);
        _sent.emplace_back(request, engine::Clock::Current().Seconds());
    }

    void Update() override
    {
        constexpr double kLate = 2; // seconds
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        for (;;) {
            _network->Update();
            std::erase_if(_sent, [](const auto& sent) { return sent.first->isDone; });
            const bool isLate =
                !_sent.empty() && engine::Clock::Current().Seconds() - _sent[0].second > kLate;
            if (!isLate || std::chrono::steady_clock::now() > end)
                return;
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
    }

private:
    std::unique_ptr<net::IHttpTransport> _network = net::MakeHttpTransport();
    std::vector<std::pair<engine::Ref<net::WebRequest>, double>> _sent; // with the game's time, oldest first
};

std::mutex arrangementsMutex;
std::vector<std::function<void(model::Club&)>> arrangements;

struct Arrangement {
    size_t Number = 0;

    void Apply(model::Club& club)
    {
        const std::lock_guard lock(arrangementsMutex);
        arrangements.at(Number)(club);
    }
    static const engine::Table kTable;
};

const engine::Table Arrangement::kTable =
    model::DescribeChange<Arrangement>("testArrange", {{"number", &Arrangement::Number}});

// Returns the record with a line for each value, so that a difference is easily found.
std::string Lines(app::GetUserResponse user)
{
    user.ServerTime = {};
    user.LastChange = {};
    return engine::ReplaceAll(engine::ToJson(user), ",", ",\n");
}

}

void TurnBackServerClock()
{
    serverClock.SetUnixSeconds(engine::ManualClock().UnixMilliseconds() / 1000);
}

std::unique_ptr<net::IHttpTransport> MakePatientTransport() { return std::make_unique<PatientTransport>(); }

Game::Game(const app::Launch& launch, const engine::Prefab& scene)
{
    app::Launch::Current = launch;
    Runtime.LoadScene(scene, "Bootstrap");
    const auto bus = Get<core::IMessageBus>();
    _tokens.push_back(bus->Subscribe<core::AllInitializedMessage>([this](auto&) { IsReady = true; }));
    _tokens.push_back(bus->Subscribe<feedback::ShowPopupMessage>(
        [this](auto& message) { Popups.push_back(message.Config.Data->Content); }));
}

Game::~Game() { app::Launch::Current = {}; }

LocalGame::LocalGame(std::unique_ptr<net::IHttpTransport> (*makeTransport)(), Run run,
    server::Beginning beginning, const std::string& scene)
    : Game({.IsDevelopment = run == Run::Development,
               .StartServer =
                   [this, run, beginning] {
                       Server.emplace(server::Options{.Folder = engine::DataFolder() / "server",
                           .Data = ServerData::Current,
                           .IsDevelopment = run == Run::Development,
                           .Clock = &serverClock,
                           .Beginning = beginning});
                       return Server->Endpoint();
                   },
               .MakeTransport = makeTransport,
               .Configuration = app::Launch::Current.Configuration},
        *engine::Prefab::Load(scene))
{
    const auto seconds = [](engine::Clock& clock) { return clock.UnixMilliseconds() / 1000; };
    Clock.SetUnixSeconds(seconds(serverClock));
    core::EpochTime::UpdateNow();
    _sending = net::OnCallStep().Subscribe(
        [this, seconds](auto, auto&) { serverClock.SetUnixSeconds(seconds(Clock)); });
    RunUntil([this] { return IsReady; });
}

LocalGame::~LocalGame() { serverClock.SetUnixSeconds(Clock.UnixMilliseconds() / 1000); }

const model::Club& LocalGame::Club() const { return Get<net::IChanges>()->Club(); }

void LocalGame::Arrange(std::function<void(model::Club&)> arrange)
{
    {
        const std::lock_guard lock(arrangementsMutex);
        arrangements.push_back(std::move(arrange));
    }
    Get<net::IChanges>()->Make(Arrangement{arrangements.size() - 1});
    Save();
}

void LocalGame::Save()
{
    const auto batches = Get<net::IBatchManager>();
    RunUntil([&] {
        batches->ExecuteLazyBatchNow();
        return batches->LazyBatch().IsIdle();
    });
}

void LocalGame::ExpectSameOnServer()
{
    Save();
    engine::Ref<app::GetUserResponse> stored;
    const auto service = core::ServiceLocator::Instance()->BuildInstance(net::MakeService<app::UserService>);
    service->getUser.Call([&](const auto& user) { stored = user; }, {});
    RunUntil([&] { return static_cast<bool>(stored); });
    EXPECT_EQ(Lines(*Club().User), Lines(*stored));
}

}
