#include "start/Bootstrap.h"

#include "animation/AnimationRepository.h"
#include "app/LanguageHelper.h"
#include "app/account/LoginManager.h"
#include "club/PlayerManager.h"
#include "comeback/LoginRewardManager.h"
#include "core/Activation.h"
#include "core/ApplicationMessages.h"
#include "core/GameConstants.h"
#include "core/Initializer.h"
#include "core/Localization.h"
#include "core/measuring/Profiler.h"
#include "devtools/view/DebugView.h"
#include "devtools/view/Debugging.h"
#include "devtools/view/LoginView.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/draw/Renderer.h"
#include "engine/input/EndSignals.h"
#include "engine/input/Input.h"
#include "engine/scene/Runtime.h"
#include "engine/text/Font.h"
#include "engine/text/TextBlock.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/sound/SoundManager.h"
#include "feedback/sound/SoundRepository.h"
#include "match/Game.h"
#include "model/core/EpochTime.h"
#include "net/RemoteServices.h"
#include "net/ServerAddress.h"
#include "net/ServerMessages.h"
#include "net/TemplateManager.h"
#include "online/RelayClient.h"
#include "online/RelayConnectionManager.h"
#include "online/RelayDebugLogHelper.h"
#include "resources/DBCache.h"
#include "resources/ManifestLoader.h"
#include "resources/PrefabRepository.h"
#include "resources/ResourcesResourceLoader.h"
#include "resources/TextureRepository.h"
#include "resources/downloads/WWWResourceLoader.h"
#include "start/CompositionRoot.h"
#include "ui/LoadingScreenMessages.h"
#include "world/InputManager.h"

namespace start {
namespace {

using core::TerminateError;
using core::TerminateGameMessage;

constexpr double kMaxWaitAtEnd = 1; // seconds, once all changes are saved

std::string ReadContent(const std::string& file)
{
    const std::optional<std::string> text = engine::content::Read(file);
    if (!text)
        throw engine::Error("content/" + file + " is missing");
    return *text;
}

// The keys of the words that tell the player why the game ends.
struct Reason {
    const char* Title;
    const char* Text;
};

Reason ReasonOf(const TerminateGameMessage& message)
{
    Reason reason{"general_error", "error_main_global_error_text"};
    if (message.ErrorType == TerminateError::ForceRestart)
        reason = {"popup_app_restart_requested_title", "popup_app_restart_requested_content"};
    else if (message.ErrorType == TerminateError::ClubDeleted)
        reason = {"popup_club_deleted_title", "popup_club_deleted_content"};
    else if (message.ErrorType == TerminateError::OtherVersion)
        reason = {"popup_other_rules_title", "popup_other_version_text"};
    const int code = message.Error ? message.Error->code : 0;
    if (code == -1)
        reason.Text = "error_duplicate_login";
    else if (code == -2)
        reason.Text = "error_no_longer_logged_in";
    return reason;
}

// Many steps of the start take a frame each. To draw them all would take most of the time.
void SetPause(double secondsBetweenPictures)
{
    if (engine::Renderer* const renderer = engine::Renderer::Find())
        renderer->SetPause(secondsBetweenPictures);
}

// Whether it tells where the program failed, which is for the log alone.
bool HasStack(const std::string& error) { return error.find("\n  at ") != std::string::npos; }

// What the relay's client says when a connection ends is no fault of the game.
bool IsHarmless(const std::string& text)
{
    return text.find("Cannot send to") != std::string::npos
        || text.find("OperationResponse 226: ReturnCode: 32764") != std::string::npos;
}

}

const engine::Table Bootstrap::kTable = engine::Describe<Bootstrap, engine::Component>("Bootstrap",
    {
        {"LoadingScreenOverlay", &Bootstrap::_loadingScreenOverlay},
    });

void Bootstrap::Created()
{
    _tokens.push_back(engine::OnLog().Subscribe([this](const engine::LogEntry& entry) { OnLogged(entry); }));
    engine::Font::SetLanguage(engine::ToLower(app::LanguageHelper::GetSystemLanguageCode()));
    _tokens.push_back(core::ProfileFrames(engine::Runtime::Current()));
    ReadConfiguration();
    if (app::Launch::Current.IsDevelopment) {
        GetObject().AddComponent<devtools::Debugging>().Init(*_config);
        GetObject().AddComponent<devtools::DebugView>();
    }

    _services = std::make_unique<core::ServiceManager>();
    core::ServiceLocator::SetInstance(*_services);
    _tokens.push_back(core::ActivateRoles(*_services, *_config));
    _tokens.push_back(net::RegisterTemplateProviders(*_services));
    ConfigureServiceLocator(*_services, GetObject());
    RegisterManifestLoaders(*_services);
    _services->LoadServices();
    _updater = _services->GetService<core::IUpdater>();
    _errorLogger = _services->GetService<core::IErrorLogger>();
    LoadResources();
}

void Bootstrap::ReadConfiguration()
{
    const bool isLocal = app::Launch::Current.IsDevelopment && engine::content::Exists("config.local.xml");
    const std::string& given = app::Launch::Current.Configuration;
    _config.emplace(given.empty() ? ReadContent(isLocal ? "config.local.xml" : "config.xml") : given);
    if (const std::optional<net::ServerAddress>& chosen = net::ServerAddress::Chosen)
        _config->SetEndpoint(chosen->Endpoint, chosen->IsOwn);
    else if (!_config->HasValue("remote/endpoint") && app::Launch::Current.StartServer)
        _config->SetEndpoint(app::Launch::Current.StartServer());
}

void Bootstrap::LoadResources()
{
    using namespace resources;
    const auto manager = _services->GetService<IResourceManager>();
    const auto manifests = _services->GetService<IManifestLoader>();
    _resourceLoaders.push_back(std::make_unique<ResourcesResourceLoader>());
    manager->AddResourceLoader("resources", *_resourceLoaders.back());
    _resourceLoaders.push_back(std::make_unique<AllResourcesResourceLoader>());
    manager->AddResourceLoader("allresources", *_resourceLoaders.back());
    auto& downloads = GetObject().AddComponent<WWWResourceLoader>();
    downloads.Configure(*_config);
    manifests->AddLoader("assetBundles", downloads);
    manager->AddResourceLoader("cdn", downloads);
    manager->AddResourceTypeHandler("manifest", *manifests);
    _typeHandlers.push_back(std::make_unique<PrefabTypeHandler>(_services->GetService<PrefabRepository>()));
    manager->AddResourceTypeHandler("prefab", *_typeHandlers.back());
    manager->AddResourceTypeHandler("animations", *_services->GetService<animation::AnimationRepository>());
    _typeHandlers.push_back(std::make_unique<TextureTypeHandler>(_services->GetService<TextureRepository>()));
    manager->AddResourceTypeHandler("texture", *_typeHandlers.back());
    _typeHandlers.push_back(std::make_unique<feedback::SoundResourceTypeHandler>(
        _services->GetService<feedback::SoundRepository>()));
    manager->AddResourceTypeHandler("sound", *_typeHandlers.back());
    manifests->LoadManifest(ReadContent("manifest_all.xml"));
}

void Bootstrap::Started()
{
    engine::Runtime::Current().SetFramesPerSecond(0);
    SetPause(1.0 / 30);
    Subscribe();
    const auto cache = _services->GetService<resources::DBCache>();
    const auto validate = [this] {
        _services->GetService<app::ILoginManager>()->ValidateVersion(std::string(GameVersion));
    };
    _utilService = _services->GetService<net::UtilService>();
    _tokens.push_back(_utilService->getLastRecacheDate.OnComplete.Subscribe([cache, validate](int stamp) {
        cache->CacheHandler().CacheVersionKey = stamp;
        validate();
    }));
    if (cache->CachingEnabled())
        _utilService->getLastRecacheDate.Send();
    else
        validate();
    _bus->Publish(ui::ShowLoadingScreenMessage{this});
    if (PicksLogin())
        GetObject().AddComponent<devtools::LoginView>().Init(_config->Config());
}

void Bootstrap::Subscribe()
{
    _bus = _services->GetService<core::IMessageBus>();
    _tokens.push_back(_bus->Subscribe<app::UserLoggedInMessage>([this](auto&) {
        if (auto* const picker = GetObject().Get<devtools::LoginView>())
            picker->Destroy();
        _services->GetService<core::IInitializer>()->InitializeAll();
    }));
    _tokens.push_back(_bus->Subscribe<TerminateGameMessage>([this](auto& message) { OnTerminate(message); }));
    _tokens.push_back(_bus->Subscribe<core::AllInitializedMessage>([this](auto&) { OnAllInitialized(); }));
    _tokens.push_back(_bus->Subscribe<net::ServerTimeOutMessage>([this](auto& message) {
        if (_loadingScreenOverlay)
            _loadingScreenOverlay->SetActive(!message.ConnectionEstablished);
    }));
    _tokens.push_back(_bus->Subscribe<net::WaitingForServerCommunicationMessage>([this](auto& message) {
        if (message.Waiting)
            SlowDown();
    }));
    _tokens.push_back(_bus->Subscribe<app::GameVersionValidatedMessage>(
        [this](auto& message) { OnVersionValidated(message.VersionValid); }));

    _tokens.push_back(_bus->Subscribe<core::QuitGameMessage>([this](auto&) { Quit(); }));

    engine::WindowNotices& window = engine::WindowNotices::Current();
    _tokens.push_back(window.QuitAsked.Subscribe([this] { OnQuitAsked(); }));
    _tokens.push_back(window.Minimised.Subscribe([this](bool minimised) { OnMinimised(minimised); }));
    _tokens.push_back(window.Focused.Subscribe([this](bool focused) { OnFocused(focused); }));
}

engine::RoutineHandle Bootstrap::StartCoroutine(engine::Routine routine)
{
    return StartRoutine(std::move(routine));
}

void Bootstrap::Update(float seconds)
{
    // This goes by the clock and not by the frames, because the computer may have slept for days in between.
    if (core::EpochTime::FromDelta(0).ToLong() != core::EpochTime::NOW().ToLong())
        core::EpochTime::UpdateNow();
    _updater->Update(seconds);
    if (!_error)
        return;
    _services->GetService<world::IInputManager>()->StopInputMode(world::InputModeStop::Cancel);
    _bus->Publish(core::DeInitializeApplicationMessage{this});
    _error = false;
    // Stopping the services has broken off all requests, so this one comes only now.
    if (!_lastReport.empty())
        _errorLogger->SendLogToServer(engine::LogKind::Warning, _lastReport, [this] { _lastReport.clear(); });
}

void Bootstrap::FixedUpdate(float seconds) { _updater->FixedUpdate(seconds); }

// Accounts are only shown to developers, whatever the configuration says.
bool Bootstrap::PicksLogin() const
{
    const std::optional<app::DebugData>& debug = _config->Config().Debug;
    return app::Launch::Current.IsDevelopment && debug && debug->ShowLogin;
}

// The start hurries, unless it has to wait.
void Bootstrap::SlowDown()
{
    engine::Runtime::Current().SetFramesPerSecond(app::Launch::Current.FramesPerSecond);
    SetPause(0);
}

void Bootstrap::OnVersionValidated(bool isValid)
{
    if (!isValid)
        ShowError("InvalidGameVersionNotification", core::Loca::GetAlways("popup_invalid_version_title"),
            core::Loca::GetAlways("popup_invalid_version_content"), {QuitButton("alert_button_ok")});
    else if (!PicksLogin())
        _services->GetService<app::ILoginManager>()->Login();
}

void Bootstrap::OnAllInitialized()
{
    _allInitialized = true;
    SlowDown();
}

void Bootstrap::OnTerminate(const TerminateGameMessage& message)
{
    SlowDown();
    if (message.ErrorType == TerminateError::CriticalCommunicationTimeout) {
        if (!_quitting.IsRunning()) // What fails now is told at the end.
            ShowTimeOut(message.Error.value_or(net::WebError()));
        return;
    }
    if (_attemptingRestart || _error)
        return;
    _attemptingRestart = true;
    _isClubDeleted = message.ErrorType == TerminateError::ClubDeleted;

    const Reason reason = ReasonOf(message);
    std::string text = core::Loca::GetAlways(reason.Text);
    if (message.Error && !message.Error->message.empty()) {
        const std::string line = "the game ends: " + message.Error->message;
        engine::Log(engine::LogKind::Warning, line);
        if (!message.IsFrom(*_errorLogger)) {
            _lastReport = line;
            if (!HasStack(message.Error->message))
                text += "\n\n" + engine::WithoutMarkup(message.Error->message);
        }
    }
    _error = true;
    _bus->Publish(feedback::CloseCurrentPopupMessage{this, true});
    _bus->Publish(ui::ShowLoadingScreenMessage{this});
    if (message.ShowPopup)
        ShowError("ErrorNotification", core::Loca::GetAlways(reason.Title), text, {QuitButton()});
    else
        StartRoutine(WaitAndTerminate());
}

// A server that says what it lacks has been reached, so advice about the connection would mislead. Otherwise
// the error is in the network library's words, which are for developers and the log. A guest may wait in vain
// for his friend's server, so he can leave.
void Bootstrap::ShowTimeOut(const net::WebError& error)
{
    using core::Loca;
    const bool isExplained = error.code == static_cast<int>(net::WebStatus::ProtocolError);
    const bool isGuest = net::ServerAddress::IsAnothers();
    std::string title = Loca::GetAlways("general_error"), text = engine::WithoutMarkup(error.message);
    if (!isExplained) {
        const std::string details =
            app::Launch::Current.IsDevelopment && !text.empty() ? "\n\n" + text : std::string();
        title = Loca::GetAlways(isGuest ? "popup_friends_server_gone_title" : "popup_timeout_title");
        text =
            Loca::GetAlways(isGuest ? "popup_friends_server_gone_text" : "popup_timeout_content") + details;
    }
    feedback::NotificationButtons buttons{{Loca::GetAlways("alert_button_try_again"),
        [this](auto&) { _services->GetService<net::IRemoteServices>()->ResetQueueTries(); }}};
    if (isGuest)
        buttons.push_back(QuitButton());
    ShowError("ErrorNotification", title, text, std::move(buttons));
}

feedback::NotificationButton Bootstrap::QuitButton(const char* label)
{
    return {core::Loca::GetAlways(label), [this](auto&) { Quit(); }};
}

void Bootstrap::ShowError(const std::string& popup, const std::string& title, const std::string& text,
    feedback::NotificationButtons buttons)
{
    const auto data = engine::MakeRef<feedback::ErrorNotificationData>();
    data->Title = title;
    data->Content = text;
    data->Icon = "icon_error";
    data->MayUseCloseButton = false; // without an answer the player would wait for ever
    _bus->Publish(feedback::ShowPopupMessage(this, {popup, std::move(buttons), data}));
}

void Bootstrap::OnLogged(const engine::LogEntry& entry)
{
    if (!_errorLogger || (entry.Kind != engine::LogKind::Error && entry.Kind != engine::LogKind::Exception))
        return;
    if (IsHarmless(entry.Text))
        return engine::Log(engine::LogKind::Warning, entry.Text);
    const std::string stack = entry.Stack.empty() ? engine::StackHere() : entry.Stack;
    _errorLogger->LogError(entry.Kind, entry.Text + "\n" + stack);
    online::RelayDebugLogHelper::DumpLogToServer();
    _services->GetService<online::IRelayConnectionManager>()->DisconnectService();
}

// Leaving an online match loses it, so the window's close button first asks what the flag asks. An open popup
// asks that already or tells of a failure, and then the game ends as it does on a signal.
void Bootstrap::OnQuitAsked()
{
    const engine::Ref<match::Game> game = _gameManager.Ensured() ? _gameManager->GetCurrentGame() : nullptr;
    const bool isAtStake = game && !game->IsOffline() && game->CurrentTurn() > 0;
    if (isAtStake && !engine::EndSignals::HasOneCome() && !_popups->GetActiveNotification())
        _bus->Publish(match_flow::AskToConcedeMessage{this});
    else
        Quit();
}

// A logout ends the game without a warning, but the window mostly loses the focus before.
void Bootstrap::OnFocused(bool focused)
{
    _bus->Publish(core::ApplicationFocusedMessage{this});
    if (!focused)
        _services->GetService<net::IBatchManager>()->ExecuteLazyBatchNow();
}

// A search and a match go on, in silence: the other side is waiting.
void Bootstrap::OnMinimised(bool minimised)
{
    _services->GetService<feedback::ISoundManager>()->SetMasterVolume(minimised ? -80 : 0);
    const bool isPlaying = (_gameManager.Ensured() && _gameManager->GetCurrentGame())
        || _services->GetService<online::IRelayConnectionManager>()->ActiveState()
            != online::ConnectionState::Idle;
    if (!isPlaying || _paused)
        PauseGame(minimised);
    else if (minimised)
        _services->GetService<net::IBatchManager>()->ExecuteLazyBatchNow();
}

void Bootstrap::PauseGame(bool pause)
{
    if (pause == _paused || !_allInitialized)
        return;
    _paused = pause;
    _services->GetService<comeback::ILoginRewardManager>()->UpdateNotificationsAndNotifyServer();
    _services->GetService<club::IPlayerManager>()->ScheduleStaminaNotification();
    engine::Runtime::Current().SetTimeScale(pause ? 0 : 1);
    if (pause) {
        _absentSince = engine::Clock::Current().Seconds();
        _bus->Publish(core::GamePausedMessage{this});
        return;
    }
    const double absent = engine::Clock::Current().Seconds() - _absentSince;
    if (!_welcomesBack && absent > core::Const::Get("absent_message_time"))
        WelcomeBack();
    _bus->Publish(core::GameResumedMessage{this});
}

void Bootstrap::WelcomeBack()
{
    _welcomesBack = true;
    _bus->Publish(feedback::ShowTextMessage(this, core::Loca::Get("popup_welcome_back_content"),
        core::Loca::Get("popup_welcome_back_title"), "icon_bestaetigen", feedback::PopupFlag::ForeignPark, {},
        [this](auto&) { _welcomesBack = false; }));
}

void Bootstrap::Quit()
{
    if (!_quitting.IsRunning())
        _quitting = StartRoutine(SaveAndQuit());
}

engine::Routine Bootstrap::SaveAndQuit()
{
    const bool hasGuest = LeaveOpponent();
    co_await _services->GetService<net::IBatchManager>()->SaveBeforeQuit();
    const auto relay = _services->GetService<online::IRelayClient>();
    const double end = engine::Clock::Current().Seconds() + kMaxWaitAtEnd;
    while ((hasGuest || !_lastReport.empty() || relay->State() == online::ClientState::Disconnecting)
        && engine::Clock::Current().Seconds() < end)
        co_await engine::NextFrame();
    End();
}

// Leaves a search or an online match, so that the other side need not wait for this one. Returns whether the
// server ends with this game and has yet to tell a guest of it.
bool Bootstrap::LeaveOpponent()
{
    const std::optional<online::RelayRoom> room =
        _services->GetService<online::IRelayClient>()->CurrentRoom();
    const auto connection = _services->GetService<online::IRelayConnectionManager>();
    if (connection->IsOfflineMode())
        return false;
    connection->DisconnectService();
    const std::optional<net::ServerAddress>& server = net::ServerAddress::Chosen;
    return server && server->IsOwn && room && room->PlayerCount() > 1;
}

// For a frame, in which the services stop.
engine::Routine Bootstrap::WaitAndTerminate()
{
    co_await engine::NextFrame();
    End();
}

void Bootstrap::End()
{
    if (_gameManager.Ensured())
        _gameManager->SaveGame();
    const bool hasLost = !_isClubDeleted && _services->GetService<net::IBatchManager>()->HasUnsentChanges();
    engine::Runtime::Current().Quit(hasLost ? 1 : 0);
}

}
