#include "match_flow/GameManager.h"

#include "core/InitializableService.h"
#include "core/Localization.h"
#include "core/Updater.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/sound/SoundManager.h"
#include "match/SavedMatch.h"
#include "match/opponent/GameKI.h"
#include "match_flow/replays/Replay.h"
#include "match_flow/result/GameRewardManager.h"
#include "match_flow/search/MatchmakingWindowAction.h"
#include "match_flow/search/OfflineOpponent.h"
#include "match_flow/tutorial/TutorialGame.h"
#include "match_flow/tutorial/TutorialKI.h"
#include "model/app/GetUserResponse.h"
#include "model/match_flow/VOGame.h"
#include "model/match_flow/VOGameTemplate.h"
#include "net/Changes.h"
#include "online/RelayConnectionManager.h"
#include "online/RelayMessages.h"
#include "ui/Navigator.h"

namespace match_flow {
namespace {

// A step of the match is due when so much less than its length has passed.
constexpr float JitterTimeFactor = 0.001f;

void LogRetrievalError(const std::string& kind, const net::WebError& error)
{
    engine::Log(
        engine::LogKind::Warning, "Error when retrieving " + kind + " game from server: \n" + error.message);
}

class GameManager final : public IGameManager, public core::InitializableService, public core::IUpdatable {
public:
    GameManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : _bus(bus)
        , _changes(changes)
    {
    }

    const std::vector<engine::Ref<VOGameTemplate>>& GameTemplates() const override
    {
        return _changes->Club().Templates->Games;
    }

    void ShowMatchMakingWindow(const engine::Ref<VOGameTemplate>& gameTemplate, Opposition against) override
    {
        const auto action = engine::MakeRef<MatchmakingWindowAction>();
        action->Template = gameTemplate;
        action->Offline = against == Opposition::Offline;
        _bus->Publish(ui::ClearNavigatorHistoryMessage{this});
        _bus->Publish(ui::Navigate{
            this, "MatchmakingWindow", ui::NavigateAction::Show, ui::WindowMode::ShowOverlay, action});
    }

    void SearchMatch(const engine::Ref<VOGameTemplate>& gameTemplate, Opposition against) override
    {
        _connection->SetOfflineMode(against != Opposition::Online);
        if (against == Opposition::Online && !DebuggingOfflineOverride)
            return _connection->StartMatchmaking(gameTemplate);
        const OfflineGame game = CreateOfflineGame(*gameTemplate);
        SetGame(game.Record, engine::MakeRef<match::GameKI>(game.Difficulty));
    }

    void StartTutorial() override
    {
        _connection->SetOfflineMode(true);
        const engine::Ref<VOGameTemplate> training = FirstTemplate(GameType::Offline);
        if (!training)
            return Refuse("there is no training for the lesson");
        Create<TutorialGame>(CreateTutorialGame(*training), engine::MakeRef<TutorialKI>());
        StartGame();
    }

    engine::Ref<Replay> CreateReplayGame(const VOGame& record) override
    {
        Create<Replay>(engine::MakeRef<VOGame>(record), nullptr);
        if (!_currentGame)
            DropGame(); // An earlier replay may still hold the popups back.
        return engine::RefCast<Replay>(_currentGame);
    }

    void AbortSearchingMatch() override
    {
        _connection->DisconnectService();
        if (_currentGame && !_currentGame->IsStarted())
            _currentGame = nullptr;
    }

    void RetrieveGame() override
    {
        const std::string room = _connection->MatchRoom();
        if (room.empty() || room == _retrievingGame || room == _roomOfGame)
            return;
        _retrievingGame = room;
        _service->getGameForUser.Call([this, room](auto& record) { OnGameRetrieved(room, record); },
            [this](const net::WebError& error) {
                _retrievingGame.clear();
                LogRetrievalError("online", error);
            },
            room, engine::ToUpper(_connection->CurrentServerRegion()));
    }

    void SetGame(const engine::Ref<VOGame>& record, const engine::Ref<match::IGameKI>& opponent) override
    {
        Create<match::Game>(record, opponent);
    }

    engine::Ref<match::Game> GetCurrentGame() const override { return _currentGame; }

    // The copies keep a match alive that ends inside the call.
    void StartGame() override
    {
        if (const auto game = _currentGame)
            game->Start();
    }
    void EndOwnTurn() override
    {
        if (const auto game = _currentGame)
            game->EndOwnTurn();
    }
    void ConcedeGame() override
    {
        if (const auto game = _currentGame)
            game->ConcedeGame(match::Side::User);
    }

    // The latest match stays on the disk, whether it was ended or left, so that it can be played again.
    void SaveGame() const override
    {
        if (_currentGame && !_currentGame->IsTutorial() && !Replay::Of(*_currentGame)
            && !_currentGame->History().empty())
            engine::WriteFile(engine::DataFolder() / "last_match.json", match::WriteMatch(*_currentGame));
    }

    void SetUpdater(core::Service<core::IUpdater> updater) override { updater->AddUpdatable(*this); }

    bool TimedUpdate(float) override { return true; }

    // The match never hurries to make up for lost time.
    bool OnFixedUpdate(float dtime) override
    {
        _passedTime = _currentGame ? _passedTime + dtime : 0;
        if (_passedTime >= 1.0f / match::kStepsPerSecond - JitterTimeFactor) {
            _passedTime = 0;
            _currentGame->Update();
        }
        return true;
    }

private:
    void InitializeSelf() override
    {
        On<match::GameEndedMessage>([this](auto& message) {
            if (message.Game != _currentGame)
                return;
            SaveGame();
            _endedGame = std::exchange(_currentGame, nullptr);
        });
        On<online::OpponentTurnReceivedMessage>([this](auto& message) {
            if (const auto game = _currentGame)
                game->ReceiveOpponentActions(message.Actions);
        });
        On<online::RelayPlayerDisconnectedMessage>([this](auto& message) { OnDisconnected(message.Player); });
        On<online::GameVoidMessage>([this](auto&) { CallOff(); });
        AddSubscribtionForCleanup(_service->getOfflineGameForUser.OnComplete.Subscribe(
            [this](auto& record) { SetGame(record, engine::MakeRef<match::GameKI>(0)); }));
        AddSubscribtionForCleanup(_service->getOfflineGameForUser.OnError.Subscribe(
            [](auto& error) { LogRetrievalError("offline", error); }));
        IsInitializedSelf = true;
    }

    void OnGameRetrieved(const std::string& room, const engine::Ref<VOGame>& record)
    {
        if (room == _retrievingGame)
            _retrievingGame.clear();
        if (room != _connection->MatchRoom() || room == _roomOfGame)
            return;
        _roomOfGame = room;
        if (record)
            SetGame(record, nullptr);
        else
            CallOff();
    }

    // When the opponent leaves before both sides have started, the relay calls the match off.
    void OnDisconnected(const online::RelayPlayer& player)
    {
        const auto game = _currentGame;
        if (!player.IsLocal) {
            if (game)
                game->NoteOpponentLeft();
        } else if (game && game->CurrentTurn() > 0) {
            game->ConcedeGame(match::Side::User);
        } else if (_connection->ActiveState() == online::ConnectionState::Ingame) {
            DropGame();
        }
    }

    void CallOff()
    {
        _bus->Publish(feedback::ShowErrorMessage(
            this, core::Loca::Get("popup_game_void_text"), core::Loca::Get("popup_game_void_title")));
        DropGame(); // From here on, other popups may come too.
    }

    // Leads back to the main window without a result.
    void DropGame()
    {
        CleanUp();
        _connection->DisconnectService();
        _bus->Publish(ui::Navigate{this, "MainWindow", ui::NavigateAction::Show, ui::kMainWindowMode});
        _bus->Publish(
            feedback::SetPopupManagerFlagMessage{this, feedback::PopupFlag::ShowDuringMatch, false});
        _music->SetSoundLoop("lr_menu_loop", 1);
    }

    void DeInitializeSelf() override
    {
        SaveGame();
        CleanUp();
    }

    template <class Kind>
    void Create(const engine::Ref<VOGame>& record, const engine::Ref<match::IGameKI>& opponent)
    {
        CleanUp();
        try {
            _currentGame = engine::MakeRef<Kind>(*core::ServiceLocator::Instance(), record,
                core::FindById(GameTemplates(), record->GameTemplateId), _changes->Club().User->Id);
        } catch (const engine::ArgumentError& fault) {
            return Refuse(fault.what());
        }
        _currentGame->SetPlanner(match::Side::Opponent, opponent);
        _bus->Publish(OpponentFoundMessage{this, _currentGame->OpponentTeam().Data});
    }

    void CleanUp()
    {
        for (const auto& game : {std::exchange(_endedGame, nullptr), std::exchange(_currentGame, nullptr)}) {
            if (game)
                game->CleanUp();
        }
    }

    void Refuse(const std::string& reason)
    {
        engine::Log(engine::LogKind::Warning, reason);
        _bus->Publish(ui::Navigate{this, "MainWindow", ui::NavigateAction::Show, ui::kMainWindowMode});
        _bus->Publish(feedback::ShowErrorMessage(this, core::Loca::Get("popup_game_unplayable_text")));
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::EnsuredService<online::IRelayConnectionManager> _connection;
    core::EnsuredService<GameService> _service;
    core::EnsuredService<feedback::IMusicManager> _music;
    std::string _retrievingGame; // the room whose record has been asked for, until the answer
    std::string _roomOfGame; // the last room whose record has come
    engine::Ref<match::Game> _currentGame;
    engine::Ref<match::Game> _endedGame; // Its pieces may still stand on the pitch.
    float _passedTime = 0;
};

}

engine::Ref<VOGameTemplate> IGameManager::FirstTemplate(GameType type) const
{
    for (const engine::Ref<VOGameTemplate>& gameTemplate : GameTemplates()) {
        if (gameTemplate->Type == type)
            return gameTemplate;
    }
    return {};
}

std::unique_ptr<IGameManager> MakeGameManager(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<GameManager>(bus, changes);
}

}
