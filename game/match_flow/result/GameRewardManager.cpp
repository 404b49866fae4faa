#include "match_flow/result/GameRewardManager.h"

#include "core/CoroutineStarter.h"
#include "core/InitializableService.h"
#include "economy/PaymentManager.h"
#include "engine/base/Bytes.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "match/Game.h"
#include "match_flow/GameManager.h"
#include "match_flow/replays/Replay.h"
#include "match_flow/result/GameRewardWindow.h"
#include "model/match_flow/VOGameTemplate.h"
#include "net/Changes.h"
#include "park/ParkSimulator.h"

#include <algorithm>
#include <set>

namespace match_flow {
namespace {

using Reports = std::vector<CreateOfflineGameResultCommand>;
using Send = net::IChanges::Send;

constexpr double kResultsTimeout = 10; // seconds

class GameRewardManager final : public IGameRewardManager, public core::InitializableService {
public:
    GameRewardManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes,
        core::Service<GameService> service, core::Service<economy::IPaymentManager> payments)
        : _bus(bus)
        , _changes(changes)
        , _service(service)
        , _payments(payments)
    {
    }

    ~GameRewardManager() override { _resultsTimeout.Stop(); }

    void CheckGameResults() override { _service->getPendingGameResults.Send(); }

    void Report(const CreateOfflineGameResultCommand& report) override
    {
        _unconfirmed.push_back(report);
        Store();
        SendReport(report);
    }

private:
    void InitializeSelf() override
    {
        On<match::GameEndedMessage>([this](auto& message) { OnGameEnded(message); });
        On<core::AllInitializedMessage>([this](auto&) {
            _leftOver = _unconfirmed = ReadStored();
            CheckGameResults();
        });
        AddSubscribtionForCleanup(_service->getPendingGameResults.OnComplete.Subscribe(
            [this](const std::vector<engine::Ref<VOGameReward>>& results) { OnResults(results); }));
        IsInitializedSelf = true;
    }

    void OnGameEnded(const match::GameEndedMessage& message)
    {
        const match::Game& game = *message.Game;
        if (game.IsTutorial())
            return;
        const GameType type = game.GameTemplate()->Type;
        const auto action = engine::MakeRef<GameRewardWindowAction>();
        action->Game = message.Game;
        const bool counts = type != GameType::Offline && !Replay::Of(game);
        if (counts && type == GameType::League)
            action->NavigateWhenClosing = ui::Navigate{this, "LeagueWindow", ui::NavigateAction::Show,
                ui::WindowMode::ShowOverlay | ui::WindowMode::ShowBalance};
        if (counts && game.IsOffline())
            engine::Guard(
                [&] { Report(ReportOf(game)); }); // Without the window there is no way off the pitch.
        _bus->Publish(
            ui::Navigate{this, "GameRewardWindow", ui::NavigateAction::Show, ui::WindowMode::None, action});
        if (game.IsOffline())
            return;
        _resultsTimeout.Stop();
        if (std::exchange(_hasEarlyResult, false))
            CheckGameResults();
        else
            _resultsTimeout = _routines->StartCoroutine(ResultsTimeout());
    }

    // The relay's notice of the result may get lost.
    engine::Routine ResultsTimeout()
    {
        co_await engine::Seconds(kResultsTimeout);
        CheckGameResults();
    }

    void SendReport(const CreateOfflineGameResultCommand& report)
    {
        const auto done = [this, id = report.Outcome.GameId](auto&) {
            Forget(id);
            CheckGameResults();
        };
        const auto refused = [this, report](const net::ExecutionBatchResult& result) {
            Forget(report.Outcome.GameId);
            _changes->Adopt([&](model::Club& club) { report.TakeBack(club); });
            net::LogRefusal(result);
        };
        _changes->Make(report, Send::Now, done, refused);
    }

    // One result that fails does not hold up the others.
    void OnResults(const std::vector<engine::Ref<VOGameReward>>& results)
    {
        const engine::Ref<match::Game> running = _games->GetCurrentGame();
        for (const engine::Ref<VOGameReward>& result : results) {
            if (running && !Replay::Of(*running) && running->Id() == result->GameId) {
                _hasEarlyResult = true;
                continue;
            }
            // The report leaves the disk first, so that none there belongs to a collected result.
            Forget(result->Id);
            // A new day that the answer to a tick begins would take the day's matches off the counters again.
            _simulator->WhenAnswered([this, result] { Collect(result); });
        }
        for (const CreateOfflineGameResultCommand& report : std::exchange(_leftOver, {})) {
            if (!core::FindById(results, report.Outcome.GameId))
                SendAgain(report);
        }
    }

    // The club may have changed elsewhere since the file was written, so that the rules refuse the report.
    void SendAgain(const CreateOfflineGameResultCommand& report)
    {
        try {
            SendReport(report);
        } catch (const engine::Error& error) {
            Forget(report.Outcome.GameId);
            engine::Log(
                engine::LogKind::Warning, std::string("A stored match report is dropped: ") + error.what());
        }
    }

    // A result whose stake cannot be paid keeps waiting; the player is told what is missing.
    void Collect(const engine::Ref<VOGameReward>& result)
    {
        const engine::Ref<VOGameReward> known = core::FindById(_changes->Club().Results, result->Id);
        const auto kind = core::FindById(_changes->Club().Templates->Games, result->GameTemplateId);
        if (known && known->IsCollected)
            return;
        if (!kind) {
            if (_announced.insert(result->Id).second)
                _bus->Publish(GameRewardsGrantedMessage{this, result, {}});
            return;
        }
        if (!result->IsOfflineGame)
            _resultsTimeout.Stop();
        _changes->Adopt([&](model::Club& club) {
            std::erase(club.Results, known);
            club.Results.push_back(result);
        });
        const GrantGameRewardsRequest request{.ResultId = result->Id};
        if (kind->Type == GameType::League)
            _payments->ExecuteRequest(GrantLeagueRewardsRequest{request}, Send::Now);
        else
            _payments->ExecuteRequest(GrantMatchRewardsRequest{request}, Send::Now);
    }

    void Forget(const core::MongoId& id)
    {
        if (std::erase_if(_unconfirmed, [&](const auto& report) { return report.Outcome.GameId == id; }) > 0)
            Store();
    }

    // Each club has its own file. Its id comes from the server, so only a digest of it is used as a name.
    std::filesystem::path File() const
    {
        const std::string club = engine::Sha256(_changes->Club().User->Id.Value()).substr(0, 16);
        return engine::DataFolder() / ("match_reports_" + club + ".json");
    }

    void Store() const { engine::WriteFile(File(), engine::ToJson(_unconfirmed)); }

    Reports ReadStored() const
    {
        try {
            return engine::FromJson<Reports>(engine::ReadFile(File()).value_or("[]"));
        } catch (const engine::Error&) {
            engine::SetAside(File());
            return {};
        }
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::Service<GameService> _service;
    core::Service<economy::IPaymentManager> _payments;
    core::EnsuredService<IGameManager> _games;
    core::EnsuredService<core::ICoroutineStarter> _routines;
    core::EnsuredService<park::ParkSimulator> _simulator;
    engine::RoutineHandle _resultsTimeout;
    bool _hasEarlyResult =
        false; // The server has decided the running match. That waits for the whistle here.
    std::set<core::MongoId> _announced; // results whose kind of match no longer exists, so they bring nothing
    Reports _unconfirmed; // what the file holds
    Reports _leftOver; // those of an earlier run, until the server has said which results it has
};

}

CreateOfflineGameResultCommand ReportOf(const match::Game& game)
{
    CreateOfflineGameResultCommand report{
        .GameTemplateId = game.GameTemplate()->Id,
        .Outcome = *game.Result(),
        .IsHomeTeam = game.UserTeam().IsHomeTeam,
        .OpponentGoals = game.OpponentTeam().Goals,
    };
    for (const engine::Ref<club::VOPlayer>& player : game.UserTeam().GetPlayers())
        report.PlayerIds.push_back(player->Id);
    return report;
}

std::unique_ptr<IGameRewardManager> MakeGameRewardManager(core::Service<core::IMessageBus> bus,
    core::Service<net::IChanges> changes, core::Service<GameService> service,
    core::Service<economy::IPaymentManager> payments)
{
    return std::make_unique<GameRewardManager>(bus, changes, service, payments);
}

}
