// How long the game takes to start, headless with the server inside it: with nothing on the disk, and again
// with what the first start kept. Each is a process of its own. Aims: 1.0 s, then 0.4 s.

#include "app/Launch.h"
#include "app/account/LoginManager.h"
#include "core/Initializer.h"
#include "core/Logger.h"
#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"
#include "model/club/VOPlayer.h"
#include "server/Server.h"

#include <fmt/format.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <optional>

namespace {

// Prints how long each step took since the one before.
class Steps {
public:
    void End(const std::string& name)
    {
        const double now = engine::Clock::Current().Seconds();
        fmt::print("  {:<28}{:6.1f} ms\n", name, (now - _last) * 1000);
        _last = now;
    }
    double Total() const { return _last - _start; }

private:
    const double _start = engine::Clock::Current().Seconds();
    double _last = _start;
};

void Start(const std::filesystem::path& folder)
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
    const engine::Ref<engine::Prefab> scene = engine::Prefab::Load("scenes/start");
    steps.End("scene");
    runtime.LoadScene(*scene, "Bootstrap");
    steps.End("services and resources");

    const auto bus = core::ServiceLocator::Instance()->GetService<core::IMessageBus>();
    const engine::Subscription tokens[] = {
        bus->Subscribe<app::GameVersionValidatedMessage>([&](auto&) { steps.End("version"); }),
        bus->Subscribe<app::UserLoggedInMessage>([&](auto&) { steps.End("login"); }),
        core::Logger::LoggingMessage().Subscribe([&](const std::string& text, core::LogLevel) {
            const size_t phase = text.find("phase: ");
            if (phase != std::string::npos)
                steps.End("until " + text.substr(phase));
        }),
        bus->Subscribe<core::AllInitializedMessage>([&](auto&) {
            steps.End("until all are ready");
            fmt::print("  {:<28}{:6.1f} ms\n", "together", steps.Total() * 1000);
        }),
    };
    runtime.Run(100'000); // what is kept is written meanwhile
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
    if (count == 2) {
        Start(arguments[1]);
        return 0;
    }
    std::string folder = std::filesystem::temp_directory_path() / "touchline-start-XXXXXX";
    if (!mkdtemp(folder.data()))
        return 1;
    const std::string self = std::filesystem::read_symlink("/proc/self/exe").string();
    for (const char* name : {"First start", "Second start", "Third start"}) {
        fmt::print("{}\n", name);
        std::fflush(stdout);
        if (std::system(("'" + self + "' '" + folder + "'").c_str()) != 0)
            return 1;
    }
    std::filesystem::remove_all(folder);
    ReadLargeClub();
    return 0;
}
