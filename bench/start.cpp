// How long the game takes to start, and its memory, with the server inside it: with nothing on the disk,
// again with what the first start kept, and once more with a window that draws without a display. Each start
// is a process of its own. Aims without a window: 1.0 s, then 0.4 s.
//     bench-start          shows the steps of each start, and the medians of seven rounds
//     bench-start OTHER    takes turns with another build of this program, and gives the ratios to it

#include "app/Launch.h"
#include "app/account/LoginManager.h"
#include "core/Initializer.h"
#include "core/Logger.h"
#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/draw/Window.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"
#include "engine/sound/SoundDevice.h"
#include "model/club/VOPlayer.h"
#include "server/Server.h"
#include "start/FirstPicture.h"
#include "ui/LoadingScreenMessages.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <optional>

namespace {

constexpr int kRounds = 7;
constexpr int kNameWidth = 28;

void Print(const std::string& name, double value, const char* unit)
{
    fmt::print("  {:<{}}{:7.1f} {}\n", name, kNameWidth, value, unit);
}

// Returns a line of the kernel's account of this process, in MB.
double Memory(const std::string& key)
{
    std::ifstream status("/proc/self/status");
    std::string line;
    while (std::getline(status, line) && !line.starts_with(key)) { }
    return std::stod(line.substr(key.size())) / 1024;
}

// Prints how long each step took since the one before.
class Steps {
public:
    void End(const std::string& name)
    {
        const double now = engine::Clock::Current().Seconds();
        Print(name, (now - _last) * 1000, "ms");
        _last = now;
    }
    double Total() const { return _last - _start; }

private:
    const double _start = engine::Clock::Current().Seconds();
    double _last = _start;
};

void Start(const std::filesystem::path& folder, bool draws)
{
    Steps steps;
    engine::SetDataFolder(folder);
    std::optional<server::Server> server;
    app::Launch::Current.FramesPerSecond = 0;
    app::Launch::Current.StartServer = [&] {
        steps.End("configuration");
        server.emplace(server::Options{.Folder = folder / "server", .Beginning = server::Beginning::Settled});
        steps.End("server");
        return server->Endpoint();
    };
    engine::Runtime runtime;
    std::optional<engine::Window> window;
    std::optional<engine::SoundDevice> sound;
    engine::Subscription firstFrame;
    if (draws) {
        window.emplace(runtime, "Touchline", glm::ivec2(1280, 720), engine::Display::None);
        firstFrame = runtime.OnPhase(engine::Phase::Draw, [&] {
            if (runtime.Time().Frame > 1)
                return;
            steps.End("window and first picture");
            Print("until the first frame", steps.Total() * 1000, "ms");
        });
        start::ShowFirstPicture(runtime);
        setenv("ALSOFT_DRIVERS", "null", 1);
        sound.emplace();
    }
    const engine::Ref<engine::Prefab> scene = engine::Prefab::Load("scenes/start");
    steps.End("scene");
    runtime.LoadScene(*scene, "Bootstrap");
    steps.End("services and resources");

    const auto bus = core::ServiceLocator::Instance()->GetService<core::IMessageBus>();
    bool isOpen = false;
    const engine::Subscription tokens[] = {
        bus->Subscribe<ui::LoadingScreenHiddenMessage>([&](auto&) { isOpen = true; }),
        bus->Subscribe<app::GameVersionValidatedMessage>([&](auto&) { steps.End("version"); }),
        bus->Subscribe<app::UserLoggedInMessage>([&](auto&) { steps.End("login"); }),
        core::Logger::LoggingMessage().Subscribe([&](const std::string& text, core::LogLevel) {
            const size_t phase = text.find("phase: ");
            if (phase != std::string::npos)
                steps.End("until " + text.substr(phase));
        }),
        bus->Subscribe<core::AllInitializedMessage>([&](auto&) {
            steps.End("until all are ready");
            Print("together", steps.Total() * 1000, "ms");
        }),
    };
    const double end = engine::Clock::Current().Seconds() + 60;
    while (!isOpen && engine::Clock::Current().Seconds() < end)
        runtime.Step();
    if (!isOpen)
        throw engine::Error("the game does not start");
    // The main window opens and its music begins, and what is kept is written meanwhile.
    for (const double settled = runtime.Time().RealSinceStart + 2.5;
         runtime.Time().RealSinceStart < settled;) {
        runtime.Step();
        engine::Clock::Current().Sleep(0.005);
    }
    Print("resident on the main window", Memory("VmRSS:"), "MB");
    Print("peak memory", Memory("VmHWM:"), "MB");
}

using Figures = std::map<std::string, std::vector<double>>; // by start and line: "first: together"

// Lets the program start three times in a new folder, and adds all that it prints to the figures.
void RunRound(const std::string& program, Figures& figures, bool shows)
{
    std::string folder = std::filesystem::temp_directory_path() / "touchline-start-XXXXXX";
    if (!mkdtemp(folder.data()))
        throw engine::Error("there is no room for a temporary folder");
    for (const std::string start : {"first", "second", "drawing"}) {
        if (shows)
            fmt::print("The {} start\n", start);
        FILE* const output = popen(fmt::format("'{}' '{}' {}", program, folder, start).c_str(), "r");
        for (char line[200]; std::fgets(line, sizeof line, output);) {
            const std::string text = line;
            if (shows)
                fmt::print("{}", text);
            if (text.starts_with("  ") && text.size() > 2 + kNameWidth)
                figures[fmt::format("{}: {}", start, engine::Trim(text.substr(2, kNameWidth)))].push_back(
                    std::atof(line + 2 + kNameWidth));
        }
        if (pclose(output) != 0)
            throw engine::Error(program + " has failed");
    }
    std::filesystem::remove_all(folder);
}

double Median(std::vector<double> values)
{
    std::ranges::sort(values);
    return values.at(values.size() / 2);
}

void ReadLargeClub()
{
    app::GetUserResponse user;
    for (int i = 0; i < 300; ++i) {
        const auto player = engine::MakeRef<club::VOPlayer>();
        player->Id = core::MongoId::CreateNew();
        player->Name = "Footballer " + std::to_string(i);
        for (const club::PlayerStat stat : engine::AllOf<club::PlayerStat>())
            player->Stats[stat] = player->StatLimits[stat] = i;
        player->Avatar = engine::MakeRef<club::VOAvatar>();
        user.Players.push_back(player);
    }
    const std::string text = engine::ToJson(user);
    double best = 1;
    for (int i = 0; i < 20; ++i) {
        const double start = engine::Clock::Current().Seconds();
        engine::FromJson<app::GetUserResponse>(text);
        best = std::min(best, engine::Clock::Current().Seconds() - start);
    }
    fmt::print("Record with 300 footballers ({} kB): {:.2f} ms, aim 5 ms\n", text.size() / 1000, best * 1000);
}

}

int main(int count, char** arguments)
{
    if (count == 3) {
        Start(arguments[1], std::string_view(arguments[2]) == "drawing");
        return 0;
    }
    Figures own, other;
    for (int round = 0; round < kRounds; ++round) {
        RunRound(std::filesystem::read_symlink("/proc/self/exe"), own, round == 0);
        if (count == 2)
            RunRound(arguments[1], other, false);
    }
    fmt::print("Medians of {} rounds, in ms and MB\n", kRounds);
    for (const char* name : {"first: together", "second: together", "first: peak memory",
             "drawing: until the first frame", "drawing: together", "drawing: resident on the main window"}) {
        const double median = Median(own[name]);
        fmt::print("  {:<38}{:7.1f}", name, median);
        if (count == 2)
            fmt::print("  against {:7.1f}  ratio {:.2f}", Median(other[name]), median / Median(other[name]));
        fmt::print("\n");
    }
    ReadLargeClub();
    return 0;
}
