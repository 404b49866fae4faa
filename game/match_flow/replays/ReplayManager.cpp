#include "match_flow/replays/ReplayManager.h"

#include "core/InitializableService.h"
#include "match_flow/GameManager.h"
#include "match_flow/replays/Replay.h"
#include "online/RelayConnectionManager.h"
#include "ui/Navigator.h"

#include <utility>

namespace match_flow {
namespace {

class ReplayManager final : public IReplayManager, public core::InitializableService {
public:
    ReplayManager(core::Service<core::IMessageBus> bus, core::Service<ReplayService> service,
        core::Service<IGameManager> games)
        : _bus(bus)
        , _service(service)
        , _games(games)
    {
    }

    void GetAllReplaysForUser() override { _service->getReplayListForUser.Send(); }
    const std::vector<engine::Ref<VOReplay>>& ReplayList() const override { return _replayList; }

    void GetReplayById(const core::MongoId& replayId, Callback callback) override
    {
        const auto replaced = std::exchange(_fetch, std::make_shared<Callback>(std::move(callback)));
        const auto answer = [this, fetch = std::weak_ptr(_fetch)](const engine::Ref<VOReplay>& replay) {
            if (!fetch.expired())
                (*std::exchange(_fetch, nullptr))(replay);
        };
        _service->getReplayById.Call(
            answer, [answer](const net::WebError&) { answer({}); }, replayId);
        if (replaced)
            (*replaced)({});
    }

    bool MayStartReplay() const override
    {
        using enum online::ConnectionState;
        const engine::Ref<match::Game> running = _games->GetCurrentGame();
        const online::ConnectionState state = _connection->ActiveState();
        return (!running || Replay::Of(*running))
            && (state == Idle || state == Offline || state == AfterGame);
    }

    // The windows go first, because some give up the connection when they close.
    void StartReplay(const VOReplay& replay) override
    {
        if (!MayStartReplay())
            return;
        _bus->Publish(ui::HideAllWindowsMessage{this});
        _connection->DisconnectService();
        _connection->SetOfflineMode(true);
        if (const engine::Ref<Replay> game = _games->CreateReplayGame(replay)) {
            game->SetData(replay);
            game->Start();
        }
    }

private:
    void InitializeSelf() override
    {
        AddSubscribtionForCleanup(_service->getReplayListForUser.OnComplete.Subscribe(
            [this](const std::vector<engine::Ref<VOReplay>>& replays) { _replayList = replays; }));
        IsInitializedSelf = true;
    }

    void DeInitializeSelf() override { _fetch = nullptr; }

    core::Service<core::IMessageBus> _bus;
    core::Service<ReplayService> _service;
    core::Service<IGameManager> _games;
    core::EnsuredService<online::IRelayConnectionManager> _connection;
    std::vector<engine::Ref<VOReplay>> _replayList;
    // The callback of the newest fetch. Requests hold it weakly, so the answer to an older one finds nobody.
    std::shared_ptr<Callback> _fetch;
};

}

std::unique_ptr<IReplayManager> MakeReplayManager(core::Service<core::IMessageBus> bus,
    core::Service<ReplayService> service, core::Service<IGameManager> games)
{
    return std::make_unique<ReplayManager>(bus, service, games);
}

}
