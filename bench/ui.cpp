// The game from its start to the main window, and what its windows cost from then on. Aims: in the main
// window within 3 s of a first start; a window that was open before opens within a frame; 1,000 openings
// leave the memory as it was.
#include "app/Launch.h"
#include "engine/base/Files.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/ScrollView.h"
#include "engine/draw/Window.h"
#include "engine/scene/Prefab.h"
#include "feedback/effects/EffectsHelper.h"
#include "match/Game.h"
#include "match_flow/GameManager.h"
#include "server/Server.h"
#include "ui/Navigator.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <fstream>
#include <optional>
#include <thread>

namespace {

const std::filesystem::path kFolder =
    std::filesystem::temp_directory_path() / fmt::format("touchline-bench-{}", getpid());

// A new player's game, drawn without a display.
struct Game {
    Game()
    {
        std::filesystem::remove_all(kFolder);
        engine::SetDataFolder(kFolder);
        app::Launch::Current.StartServer = [this] {
            server.emplace(
                server::Options{.Folder = kFolder / "server", .Beginning = server::Beginning::Settled});
            return server->Endpoint();
        };
        runtime.LoadScene(*engine::Prefab::Load("scenes/start"), "Bootstrap");
        while (!Navigator().CurrentNavigate()) {
            if (runtime.Time().RealSinceStart > 60 || runtime.IsQuitting())
                throw engine::Error("the game does not reach its main window");
            runtime.Step();
        }
    }
    ~Game() { std::filesystem::remove_all(kFolder); }

    ui::INavigator& Navigator() { return *core::ServiceLocator::Instance()->GetService<ui::INavigator>(); }
    void Open(const char* window)
    {
        core::ServiceLocator::Instance()->GetService<core::IMessageBus>()->Publish(
            ui::Navigate{this, window});
    }

    std::optional<server::Server> server;
    engine::Runtime runtime;
    engine::Window window{runtime, "Bench", {1280, 720}, engine::Display::None};
};

double Megabytes()
{
    std::ifstream file("/proc/self/statm");
    long all = 0, resident = 0;
    file >> all >> resident;
    return static_cast<double>(resident) * 4096 / 1e6;
}

void Start(benchmark::State& state)
{
    for (auto _ : state)
        Game();
}
BENCHMARK(Start)->Unit(benchmark::kMillisecond)->Iterations(1);

// A frame of the main window with so many effects at once, of which every fifth is a burst of particles.
void Effects(benchmark::State& state)
{
    Game game;
    core::IMessageBus& bus = *core::ServiceLocator::Instance()->GetService<core::IMessageBus>();
    while (game.runtime.FindObject("Loading"))
        game.runtime.Step();
    game.runtime.SetFramesPerSecond(0);
    for (int i = 0; i < state.range(0); ++i) {
        const glm::vec3 place(i % 10 - 5, i / 10 - 5, 0);
        if (i % 5 == 0)
            feedback::EffectsHelper::PlayParticles(bus, "InputModeFinishedEffect", place);
        else
            feedback::EffectsHelper::PlayMove(bus, "icon_currency_default", 250, place, {7, 4.5f, 0});
    }
    for (const double end = game.runtime.Time().SinceStart + 0.25; game.runtime.Time().SinceStart < end;)
        game.runtime.Step();
    game.runtime.SetTimeScale(0.001f); // They stay in the middle of their way, however long the frames take.
    for (auto _ : state)
        game.runtime.Step();
}
BENCHMARK(Effects)->Arg(0)->Arg(100)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(60);

void OpenFirstTime(benchmark::State& state)
{
    Game game;
    for (auto _ : state) {
        state.PauseTiming();
        game.runtime.FindObject("Windows")->DestroyChildren();
        game.runtime.Step();
        state.ResumeTiming();
        game.Open("MainWindow");
    }
}
BENCHMARK(OpenFirstTime)->Unit(benchmark::kMicrosecond)->Iterations(30);

void OpenAgain(benchmark::State& state)
{
    Game game;
    game.window.GetRenderer().SetRasterising(false);
    for (int i = 0; i < 100; ++i) {
        game.Open("MainWindow");
        game.runtime.Step();
    }
    const double before = Megabytes();
    for (auto _ : state) {
        game.Open("MainWindow");
        game.runtime.Step();
    }
    state.counters["grown_MB"] = Megabytes() - before;
}
BENCHMARK(OpenAgain)->Unit(benchmark::kMicrosecond)->Iterations(1000);

// A frame of the main window: all of it, and without the pixels, which are the graphics card's work.
void Idle(benchmark::State& state)
{
    Game game;
    game.window.GetRenderer().SetRasterising(state.range(0) != 0);
    for (int i = 0; i < 60; ++i)
        game.runtime.Step();
    for (auto _ : state)
        game.runtime.Step();
}
BENCHMARK(Idle)->ArgName("drawn")->Arg(1)->Arg(0)->Unit(benchmark::kMicrosecond);

// A frame of a list of 1,000 footballers' cards that scrolls. Aim: 33 ms without a graphics card.
void ScrollCards(benchmark::State& state)
{
    Game game;
    game.Open("PiecesWindow");
    const engine::Object& window = game.Navigator().CurrentNavigate()->WindowInstance->GetObject();
    for (int i = 0; i < 60; ++i)
        game.runtime.Step();
    window.FindChild("Header/Many")->Get<engine::Button>()->Click();
    engine::ScrollView& list = *window.FindChild("Body/Many/Window")->Get<engine::ScrollView>();
    game.window.GetRenderer().SetRasterising(state.range(0) != 0);
    for (auto _ : state) {
        list.SetOffset(list.Offset() + 40);
        game.runtime.Step();
    }
}
BENCHMARK(ScrollCards)
    ->ArgName("drawn")
    ->Arg(1)
    ->Arg(0)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(150)
    ->MeasureProcessCPUTime();

// A frame of a match while the player plans, with the stats of all twelve on their pins. Aim: 33 ms without a
// graphics card.
void MatchScreen(benchmark::State& state)
{
    Game game;
    const auto games = core::ServiceLocator::Instance()->GetService<match_flow::IGameManager>();
    games->SearchMatch(games->FirstTemplate(match_flow::GameType::Offline), match_flow::Opposition::Offline);
    games->StartGame();
    while (!games->GetCurrentGame()->TurnActive())
        game.runtime.Step();
    game.runtime.FindObject("UI")->FindChild("Match/Buttons/Players")->Get<engine::Button>()->Click();
    game.window.GetRenderer().SetRasterising(state.range(0) != 0);
    game.runtime.SetFramesPerSecond(0);
    for (int i = 0; i < 20; ++i) // The pins appear, and their shaders are compiled.
        game.runtime.Step();
    game.runtime.SetTimeScale(0.01f); // The turn outlasts the measurement, however long the frames take.
    for (auto _ : state)
        game.runtime.Step();
    state.counters["draw_calls"] = game.window.GetRenderer().LastFrame().DrawCalls;
    state.counters["triangles"] = game.window.GetRenderer().LastFrame().Triangles;
}
BENCHMARK(MatchScreen)
    ->ArgName("drawn")
    ->Arg(1)
    ->Arg(0)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(150)
    ->MeasureProcessCPUTime();

}

BENCHMARK_MAIN();
