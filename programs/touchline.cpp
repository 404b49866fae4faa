#include "Invitation.h"
#include "Options.h"
#include "Remind.h"

#include "app/Launch.h"
#include "core/Localization.h"
#include "core/Logger.h"
#include "engine/base/Files.h"
#include "engine/desktop/Desktop.h"
#include "engine/draw/Window.h"
#include "engine/input/EndSignals.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"
#include "engine/sound/SoundDevice.h"
#include "model/friends/FriendsSwitch.h"
#include "server/Addresses.h"
#include "server/Server.h"
#include "start/FirstPicture.h"

#include <fmt/format.h>
#include <malloc.h>

#include <optional>

namespace {

server::Options OwnServerFor(const Options& options)
{
    return {.Folder = engine::DataFolder() / "server",
        .Host = std::string(options.Invites ? server::kEveryAddress : server::kOwnAddress),
        .Port = options.Port.value_or(options.Invites ? kPortForFriends : 0),
        .IsDevelopment = options.Development,
        .Beginning = options.Scene == Options().Scene ? server::Beginning::New : server::Beginning::Settled};
}

// After a signal to end, the display is left alone.
void TellLoss(bool hasWindow)
{
    const std::string text = core::Loca::GetAlways("error_changes_lost");
    fmt::print(stderr, "Touchline: {}\n", text);
    if (hasWindow && !engine::EndSignals::HasOneCome())
        engine::ShowBox("Touchline", text);
}

}

int main(int count, char** arguments)
{
    // Without a graphics card a surface to draw on is a block of 15 MB, and each window that covers the world
    // or goes again changes surfaces. In the heap such blocks would leave holes, and it would grow and grow.
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    mallopt(M_TRIM_THRESHOLD, 32 << 20); // The next picture needs at once what the last one has freed.
    const Options options = Options::Read(count, arguments);
    if (!options.Remind.empty())
        return Remind(options.Remind);
    try {
        if (!options.Data.empty())
            engine::SetDataFolder(options.Data);
        // Each server gets another install secret, so that none can log into the player's club on another.
        if (options.Join)
            engine::SetDataFolder(engine::DataFolder() / "joined" / options.Join->FolderName());
        const engine::Subscription log = options.Headless || options.Development
            ? core::WriteLogToConsole()
            : core::WriteFaultsToConsole();
        engine::ClaimDataFolder();

        friends::IsSwitchedOn = options.Friends;
        std::optional<server::Server> server; // outlives the frames of the game that talks to it
        app::Launch::Current.IsDevelopment = options.Development;
        app::Launch::Current.FramesPerSecond = options.Headless ? 0 : 30;
        if (!options.Headless && options.Data.empty())
            app::Launch::Current.Desktop = engine::ConnectDesktop("Touchline", engine::DataFolder());
        app::Launch::Current.StartServer = [&] { return server.emplace(OwnServerFor(options)).Endpoint(); };
        net::ServerAddress::Chosen = options.Join;
        if (options.Invites || options.Port) {
            server.emplace(OwnServerFor(options));
            net::ServerAddress::Chosen = {
                .Endpoint = server->Endpoint(), .Key = server->Key(), .IsOwn = true};
        }
        if (options.Invites)
            PrintInvitations(*server);

        engine::Runtime runtime;
        const engine::EndSignals signals(runtime);
        std::optional<engine::Window> window;
        std::optional<engine::SoundDevice> sound;
        if (!options.Headless) {
            window.emplace(runtime, "Touchline");
            start::ShowFirstPicture(runtime);
            sound.emplace(options.Development ? engine::SoundDevice::Libraries::Talkative
                                              : engine::SoundDevice::Libraries::Silent);
        }
        const engine::Ref<engine::Prefab> scene = engine::Prefab::Load(options.Scene);
        if (!scene)
            throw engine::Error("there is no scene " + options.Scene);
        if (scene->Template().Tag == "Development" && !options.Development)
            throw engine::Error(options.Scene + " is for developers and needs --dev");
        const bool isGame = scene->Template().FindChild("Bootstrap");
        runtime.SetFramesPerSecond(app::Launch::Current.FramesPerSecond);
        runtime.LoadScene(*scene, isGame ? "Bootstrap" : "");
        const int status = runtime.Run(options.Frames);
        server.reset(); // before the window: in a logout the display may have gone, which ends the program
        if (status != 0)
            TellLoss(window.has_value());
        return status;
    } catch (const std::exception& error) {
        const std::string text = fmt::format("Touchline cannot start: {}", error.what());
        fmt::print(stderr, "{}\n", text);
        if (!options.Headless)
            engine::ShowBox("Touchline", text);
        return 1;
    }
}
