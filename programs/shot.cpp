/*
 * Draws a window of the game or a single prefab into a PNG file. Draw decides between the two:
 * DrawGame starts a server and the game's own runtime, waits for the start to finish, opens the
 * window and clicks through the given buttons, whereas a prefab is drawn by itself. Errors logged
 * on the way set hasFailed, which ends the wait for the start early and makes main return 1 even
 * though the picture has been written.
 */
#include "app/Launch.h"
#include "core/Logger.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/canvas/Control.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Window.h"
#include "feedback/popups/BaseNotification.h"
#include "server/Server.h"
#include "ui/Navigator.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <sstream>
#include <thread>

namespace {

constexpr double kFrame = 1.0 / 30;
constexpr const char* kStart = "scenes/start"; // the loading screen

// Set by the two subscriptions in main, which must therefore exist before anything is drawn.
bool hasFailed = false; // An error has been logged.

// Follows a path through the objects that are shown. "Row#2" is the third of that name, as lists have them.
const engine::Object* ShownAt(const engine::Object& root, const std::string& path)
{
    const engine::Object* found = &root;
    for (const std::string_view step : engine::Split(path, '/')) {
        const size_t mark = step.find('#');
        // Without a mark nothing is skipped and the first match is taken.
        int skipped = mark == std::string_view::npos ? 0 : std::stoi(std::string(step.substr(mark + 1)));
        const auto& children = found->Children();
        const auto child = std::ranges::find_if(children, [&](const auto& one) {
            // The order of the tests matters: the count goes down only for an active child of the
            // right name. With "Row#2" it is 2 at the first such row, 1 at the second and 0 at the
            // third, which is found.
            return one->IsActiveSelf() && one->Name == step.substr(0, mark) && skipped-- == 0;
        });
        if (child == children.end())
            return nullptr;
        found = child->get();
    }
    return found;
}

// Returns the button of that path in the open popup, or else in the open window.
engine::Button& ButtonAt(const std::string& path, const ui::INavigator& navigator)
{
    // An open popup comes first, so a button of the window behind it cannot be reached until the
    // popup has gone.
    const auto* const popup = engine::Runtime::Current().FindFirst<feedback::BaseNotification>();
    const engine::Object& screen =
        popup ? popup->GetObject() : navigator.CurrentNavigate().value().WindowInstance->GetObject();
    const engine::Object* const pressed = ShownAt(screen, path);
    // An object of that path that carries no button is refused like a path that leads nowhere.
    if (!pressed || !pressed->Get<engine::Button>())
        throw engine::ArgumentError(screen.Name + " has no button " + path);
    return *pressed->Get<engine::Button>();
}

// A window of the game as a settled club sees it, after clicks on those buttons, which are parted by colons.
engine::Ref<engine::Texture> DrawGame(
    const std::string& name, const std::string& buttons, const engine::PictureOptions& options)
{
    engine::Prefab::Load(ui::WindowTemplate(name)); // A mistake in it ends the program here.
    // The process number in the name keeps pictures that are drawn at the same time out of each
    // other's folders.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / fmt::format("touchline-shot-{}", getpid());
    engine::SetDataFolder(folder);
    // Declared before the server and the runtime, so it is destroyed after them and removes the
    // folder when they no longer use it.
    const engine::Subscription tidy([&] { std::filesystem::remove_all(folder); });

    std::optional<server::Server> server;
    // Runs when the game asks for its server. It refers to local variables but is kept in
    // Launch::Current, so it must not be called after this function has returned.
    app::Launch::Current.StartServer = [&] {
        server.emplace(server::Options{.Folder = folder / "server", .Beginning = server::Beginning::Settled});
        return server->Endpoint();
    };
    // The game's time moves only through Advance, so what is drawn after so many seconds does not
    // hang on the speed of the machine.
    engine::ManualClock clock;
    const engine::ClockScope scope(clock);
    engine::Runtime runtime(clock);
    engine::Window surface(runtime, "Picture", options.Size, engine::Display::None);
    runtime.LoadScene(*engine::Prefab::Load("scenes/start"), "Bootstrap");

    const auto services = core::ServiceLocator::Instance();
    const auto navigator = services->GetService<ui::INavigator>();
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    // The loading screen is wanted as it is, so nothing is awaited for it. Otherwise the loop ends
    // with the first window or a logged error; the limit of a minute is measured on the real
    // clock, not on the game's.
    while (name != kStart && !navigator->CurrentNavigate() && !hasFailed) { // The server needs real time.
        if (std::chrono::steady_clock::now() > deadline)
            throw engine::Error("the game's start did not finish within a minute");
        clock.Advance(0.001);
        runtime.Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    // For the loading screen and MainWindow no message is sent, and the picture shows what the
    // start itself has opened.
    if (name != kStart && name != "MainWindow")
        services->GetService<core::IMessageBus>()->Publish(ui::Navigate{&surface, name,
            ui::NavigateAction::Show, ui::WindowMode::ShowOverlay | ui::WindowMode::ShowBalance});
    // Runs frame by frame until the time is covered: half a second takes about 15 frames, and 0
    // seconds take none.
    const auto pass = [&](double seconds) {
        for (double passed = 0; passed < seconds; passed += kFrame) {
            clock.Advance(kFrame);
            runtime.Step();
        }
    };
    // "A:B" clicks A and then B, and an empty text clicks nothing.
    std::istringstream paths(buttons);
    for (std::string path; std::getline(paths, path, ':');) {
        // Gives the window, or what the last click has opened, time to appear. The button is
        // looked up only afterwards, because each click may change the screen.
        pass(0.5);
        ButtonAt(path, *navigator).Click();
    }
    pass(options.Seconds);
    return surface.GetRenderer().Picture();
}

// Splits the name at its first colon: "Shop:Buy:Ok" is the window "Shop" with the buttons
// "Buy:Ok". A name that is no window is taken whole as the path of a prefab.
engine::Ref<engine::Texture> Draw(const std::string& name, const engine::PictureOptions& options)
{
    const std::string window = name.substr(0, name.find(':'));
    if (window == kStart || engine::Prefab::Exists(ui::WindowTemplate(window)))
        return DrawGame(window, window == name ? "" : name.substr(window.size() + 1), options);
    const engine::Ref<engine::Prefab> prefab = engine::Prefab::Load(name);
    if (!prefab)
        throw engine::ArgumentError("there is neither a window " + name + " nor content/" + name + ".prefab");
    return engine::DrawPicture(*prefab, options);
}

}

int main(int count, char** arguments)
{
    // The count includes the program's own name, so two to four arguments are allowed.
    if (count < 3 || count > 5) {
        std::fputs(
            "usage: touchline-shot WINDOW[:BUTTON...]|PREFAB FILE.png [SECONDS [WIDTHxHEIGHT]]\n", stderr);
        return 2;
    }
    const engine::Subscription watch = engine::OnLog().Subscribe([](const engine::LogEntry& entry) {
        hasFailed |= entry.Kind == engine::LogKind::Error || entry.Kind == engine::LogKind::Exception;
    });
    // The game's own logger is a second source of errors. They are printed here, since the picture
    // alone would not tell why it looks wrong.
    const engine::Subscription errors =
        core::Logger::LoggingMessage().Subscribe([](const std::string& text, core::LogLevel level) {
            if (level == core::LogLevel::Error) {
                fmt::print(stderr, "{}\n", text);
                hasFailed = true;
            }
        });
    // Failure is the starting value, so it stands when the guard stops an exception or the file
    // cannot be written.
    int status = 1;
    const auto draw = [&] {
        engine::PictureOptions options;
        if (count > 3)
            options.Seconds = static_cast<float>(std::atof(arguments[3]));
        // Both numbers must be read: "1280x" yields only one and is refused.
        if (count > 4 && std::sscanf(arguments[4], "%dx%d", &options.Size.x, &options.Size.y) != 2)
            throw engine::ArgumentError(std::string(arguments[4]) + " is no size like 1280x720");
        if (engine::WriteFile(arguments[2], Draw(arguments[1], options)->ToPng()))
            status = hasFailed ? 1 : 0;
    };
    engine::Guard([&] {
        try {
            draw();
        } catch (const engine::ArgumentError& error) {
            fmt::print(stderr, "touchline-shot: {}\n", error.what());
            status = 2;
        }
    });
    return status;
}
