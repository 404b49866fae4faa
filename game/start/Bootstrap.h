#pragma once

#include "app/Launch.h"
#include "app/ServiceConfig.h"
#include "core/CoroutineStarter.h"
#include "core/ErrorLogger.h"
#include "core/TerminateGameMessage.h"
#include "core/Updater.h"
#include "engine/base/Log.h"
#include "engine/scene/Component.h"
#include "feedback/popups/PopupManager.h"
#include "match_flow/GameManager.h"
#include "model/app/ClientLoginData.h"
#include "net/BatchManager.h"
#include "net/UtilService.h"
#include "resources/ResourceManager.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace start {

// Owns the life of the game: builds all services before anything else of the scene is created, logs in,
// starts them, gives them their time, and ends the game in order, whether the player or a fault asks for it.
class Bootstrap final : public engine::Component, public core::ICoroutineStarter {
public:
    static constexpr std::string_view GameVersion = app::kGameVersion;

    const app::ServiceConfig& Config() const { return *_config; }
    std::string ServerIp() const
    {
        return _config->Config().Cdn.BaseURL.value_or("");
    } // of the content network
    engine::RoutineHandle StartCoroutine(engine::Routine routine) override;
    // Leaves the opponent and saves first, for four seconds at the most, however often it is asked meanwhile.
    void Quit();

    static const engine::Table kTable;

private:
    void Created() override;
    void Started() override;
    void Update(float seconds) override;
    void FixedUpdate(float seconds) override;

    void ReadConfiguration();
    void LoadResources();
    void Subscribe();
    bool PicksLogin() const;

    void SlowDown();
    void OnVersionValidated(bool isValid);
    void OnAllInitialized();
    void OnTerminate(const core::TerminateGameMessage& message);
    void OnLogged(const engine::LogEntry& entry);
    void OnQuitAsked();
    void OnFocused(bool focused);
    void OnMinimised(bool minimised);
    void PauseGame(bool pause);
    void WelcomeBack();

    void ShowTimeOut(const net::WebError& error);
    void ShowError(const std::string& popup, const std::string& title, const std::string& text,
        feedback::NotificationButtons buttons);
    feedback::NotificationButton QuitButton(const char* label = "alert_button_quit");
    engine::Routine SaveAndQuit();
    bool LeaveOpponent();
    engine::Routine WaitAndTerminate();
    void End();

    engine::Handle<engine::Object> _loadingScreenOverlay; // shown while the server is out of reach
    std::optional<app::ServiceConfig> _config;
    std::unique_ptr<core::ServiceManager> _services;
    std::vector<std::unique_ptr<resources::IResourceLoader>> _resourceLoaders;
    std::vector<std::unique_ptr<resources::IResourceTypeHandler>> _typeHandlers;
    core::Service<core::IMessageBus> _bus;
    core::Service<core::IUpdater> _updater;
    core::Service<core::IErrorLogger> _errorLogger; // once all services are built
    core::Service<net::UtilService> _utilService;
    core::EnsuredService<match_flow::IGameManager> _gameManager;
    core::EnsuredService<feedback::PopupManager> _popups;
    std::vector<engine::Subscription> _tokens;

    bool _allInitialized = false;
    bool _error = false; // the services must stop at the end of this frame's work
    bool _attemptingRestart = false; // a fatal error ends the game already
    std::string _lastReport; // why the game ends, until the server has it
    bool _isClubDeleted = false;
    bool _paused = false;
    double _absentSince = 0;
    bool _welcomesBack = false;
    engine::RoutineHandle _quitting;
};

}
