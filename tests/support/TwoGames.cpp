#include "support/TwoGames.h"

#include "devtools/matches/SampleMatch.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "feedback/popups/BaseNotification.h"
#include "match_flow/GameManager.h"
#include "model/app/AccountChanges.h"
#include "model/app/Settings.h"
#include "net/Changes.h"
#include "net/ServerAddress.h"
#include "support/Weather.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <csignal>
#include <cstdio>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace test {
namespace {

constexpr int kHost = 0, kGuest = 1;
constexpr int64_t kLead = 150; // milliseconds
constexpr double kUsualDelay = 0.1; // seconds

void Yield() { std::this_thread::sleep_for(std::chrono::microseconds(300)); }

// The waits of a local game take tiny frames, of which a delay would need thousands.
void WithoutDelay(const std::function<void()>& work)
{
    const double delay = std::exchange(Weather::Delay, 0);
    work();
    Weather::Delay = delay;
}

}

// It is also the server's clock, which shows the later of the two games' times.
struct TwoGames::Shared final : engine::Clock {
    double Seconds() override { return static_cast<double>(UnixMilliseconds() - Start) / 1000; }
    int64_t UnixMilliseconds() override { return std::max<int64_t>(Times[kHost], Times[kGuest]); }
    void Sleep(double) override { }

    const int64_t Start = engine::ManualClock().UnixMilliseconds();
    std::atomic<int64_t> Times[2]{Start, Start};
    std::atomic<int> Meetings[2]{};
    std::atomic<bool> HasStarted[2]{};
    std::atomic<bool> HasEnded[2]{};
    std::atomic<bool> HasGuestPassed = false;
    std::atomic<int> Port = 0;
};

TwoGames::TwoGames(int turns, LocalGame::Run run)
    : _run(run)
    , _dataFolderBefore(engine::DataFolder())
    , _shared(*new (mmap(nullptr, sizeof(Shared), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0))
                  Shared)
{
    std::filesystem::copy(engine::content::Folder().parent_path() / "data", _folder / "data",
        std::filesystem::copy_options::recursive);
    const std::filesystem::path games = _folder / "data/templates/game.getGameTemplates.json";
    engine::WriteFile(games,
        engine::ReplaceAll(
            *engine::ReadFile(games), R"("game_time": 26)", fmt::format(R"("game_time": {})", turns)));
}

TwoGames::~TwoGames()
{
    _server.reset();
    munmap(&_shared, sizeof(Shared));
    engine::SetDataFolder(_dataFolderBefore);
    net::ServerAddress::Chosen.reset();
    Weather::Clear();
}

void TwoGames::StartServer()
{
    _server.emplace(server::Options{.Folder = _folder / "server",
        .Data = _folder / "data",
        .Port = _shared.Port,
        .IsDevelopment = _run == LocalGame::Run::Development,
        .Clock = &_shared,
        .Beginning = server::Beginning::Settled});
    _shared.Port = _server->Port();
}

void TwoGames::Play(const Script& script)
{
    std::fflush(nullptr);
    _guest = fork(); // before the server has threads
    if (_guest == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        while (_shared.Port == 0)
            Yield();
        Run(kGuest, script);
        EndGuest();
    }
    StartServer();
    Run(kHost, script);
    waitpid(_guest, nullptr, 0);
    EXPECT_TRUE(_shared.HasGuestPassed) << "The guest's game has failed.";
}

void TwoGames::RestartGuest(const Script& script) { Run(kGuest, script); }

void TwoGames::Run(int side, const Script& script)
{
    engine::SetDataFolder(_folder / (side == kHost ? "host" : "guest"));
    net::ServerAddress::Chosen =
        net::ServerAddress::Read(fmt::format("http://127.0.0.1:{}/", _shared.Port.load()));
    Weather::Clear();
    Weather::IsPunctual = true;
    try {
        Rival rival(*this, side);
        script(rival);
    } catch (const std::exception& error) {
        ADD_FAILURE() << (side == kHost ? "host: " : "guest: ") << error.what();
    }
    _shared.HasEnded[side] = true;
}

void TwoGames::EndGuest()
{
    _shared.HasGuestPassed = !testing::Test::HasFailure();
    std::fflush(nullptr);
    std::_Exit(0);
}

bool TwoGames::HasOtherEnded(int side)
{
    if (side == kHost && waitpid(_guest, nullptr, WNOHANG) != 0)
        _shared.HasEnded[kGuest] = true;
    return _shared.HasEnded[1 - side];
}

void TwoGames::KeepPace(int side)
{
    // A game that is starting compares its clock with the server's, which must not jump meanwhile.
    _shared.HasStarted[side] = true;
    while (!_shared.HasStarted[1 - side] && !HasOtherEnded(side))
        Yield();

    const int64_t now = engine::Clock::Current().UnixMilliseconds();
    _shared.Times[side] = now;
    while (now > _shared.Times[1 - side] + kLead && !HasOtherEnded(side))
        Yield();
}

Rival::Rival(TwoGames& games, int side)
    : Visitor(games._run)
    , IsHost(side == kHost)
    , Frame(IsHost ? 0.1 : 0.07)
    , _games(games)
    , _side(side)
    , _pacing(Game.Runtime.OnPhase(engine::Phase::Input, [this] { _games.KeepPace(_side); }))
{
    if (!Game.Club().User->Settings->UsernameValidated)
        Game.Get<net::IChanges>()->Make(
            app::SetLoginPasswordCommand{.Login = IsHost ? "Rovers" : "Wanderers"});
    Game.Save();
    DismissPopups();
    Weather::Delay = kUsualDelay;
}

void Rival::Await(const std::function<bool()>& condition, double seconds)
{
    for (const double end = Game.Clock.Seconds() + seconds; !condition(); Game.Frames(1, Frame)) {
        if (Game.Clock.Seconds() > end)
            throw engine::Error("the player waits in vain before " + Window() + " " + PopupType()
                + ", and was told: " + engine::Join(Game.Popups, " | "));
    }
}

void Rival::Pass(double seconds) { Game.Frames(static_cast<int>(seconds / Frame), Frame); }

void Rival::Meet()
{
    const int meeting = ++_games._shared.Meetings[_side];
    const auto hasCome = [&] { return _games._shared.Meetings[1 - _side] >= meeting; };
    Await([&] { return hasCome() || _games.HasOtherEnded(_side); });
    if (!hasCome())
        throw engine::Error("the other game has ended");
}

std::string Rival::Swap(const std::string& text)
{
    const int meeting = _games._shared.Meetings[_side];
    const auto letterOf = [&](int side) {
        return _games._folder / fmt::format("letter-{}-{}", meeting, side);
    };
    engine::WriteFile(letterOf(_side), text);
    Meet();
    return engine::ReadFile(letterOf(1 - _side)).value();
}

// The server knows a function only from the host's process, so the host goes first.
void Rival::Arrange(const std::function<void(model::Club&)>& arrange)
{
    for (const int side : {kHost, kGuest}) {
        if (side == _side)
            WithoutDelay([&] { Game.Arrange(arrange); });
        Meet();
    }
}

void Rival::ExpectSameOnServer()
{
    Weather::LosesOneIn = 0;
    WithoutDelay([this] { Game.ExpectSameOnServer(); });
}

void Rival::Press(const std::string& name)
{
    Await([&] { return Find(name); });
    Pass(0.5);
    Hand.Click(*engine::Handle(Find(name)));
}

// A gift has to be chosen, which is left to the script.
void Rival::DismissPopups()
{
    for (Pass(0.6); Popup() && Popup()->PopupType() != "ChooseFriendGiftNotification"; Pass(0.6))
        Hand.Press(engine::Key::Back);
}

engine::Ref<match::Game> Rival::AwaitOpponent()
{
    const auto games = Game.Get<match_flow::IGameManager>();
    Await([&] { return static_cast<bool>(games->GetCurrentGame()); });
    const engine::Ref<match::Game> game = games->GetCurrentGame();
    if (game->IsOffline())
        throw engine::Error("the computer has stepped in");
    game->SetPlanner(match::Side::User, devtools::MakeScriptedSide(1 + _side));
    return game;
}

void Rival::PlayOn(match::Game& game, const std::function<void()>& meanwhile)
{
    const auto step = [&] {
        if (meanwhile)
            meanwhile();
        game.EndOwnTurn();
        return game.IsEnded();
    };
    Await(step, 900);
}

void Rival::AwaitResult()
{
    Await([this] { return Window() == "GameRewardWindow"; });
    Await([this] {
        if (Popup() && !Find("Continue"))
            DismissPopups();
        if (engine::Object* const hurry = Find("Hurry"))
            Hand.Click(*hurry);
        return Find("Continue");
    });
}

void Rival::Die() { _games.EndGuest(); }

}
