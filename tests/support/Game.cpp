#include "support/Game.h"

#include "core/Initializer.h"
#include "engine/base/Files.h"
#include "feedback/PopupMessages.h"

namespace test {

Game::Game(const app::Launch& launch, const engine::Prefab& scene)
{
    app::Bootstrap::Launch = launch;
    Runtime.LoadScene(scene, "Bootstrap");
    const auto bus = Get<core::IMessageBus>();
    _tokens.push_back(bus->Subscribe<core::AllInitializedMessage>([this](auto&) { IsReady = true; }));
    _tokens.push_back(bus->Subscribe<feedback::ShowPopupMessage>(
        [this](auto& message) { Popups.push_back(message.Config.Data->Content); }));
}

Game::~Game() { app::Bootstrap::Launch = {}; }

LocalGame::LocalGame()
    : Game({.StartServer = [this] {
        Server.emplace(server::Options{.Folder = engine::DataFolder() / "server"});
        return Server->Endpoint();
    }})
{
    RunUntil([this] { return IsReady; });
}

}
