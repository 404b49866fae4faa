#include "match_flow/result/RematchManager.h"

#include "core/InitializableService.h"
#include "match/Game.h"
#include "match_flow/GameManager.h"
#include "model/club/LeagueRules.h"
#include "model/match_flow/ResultChanges.h"
#include "net/Changes.h"
#include "online/RelayConnectionManager.h"
#include "online/RelayMessages.h"

namespace match_flow {
namespace {

class RematchManager final : public IRematchManager, public core::InitializableService {
public:
    RematchManager(core::Service<core::IMessageBus> bus, core::Service<IGameManager> games,
        core::Service<online::IRelayConnectionManager> connection, core::Service<net::IChanges> changes)
        : _bus(bus)
        , _games(games)
        , _connection(connection)
        , _changes(changes)
    {
    }

    bool IsPossible() const override
    {
        if (!IsAfterGame() || !_match.IsCollected || _match.IsOpponentGone)
            return false;
        const model::Club& club = _changes->Club();
        const auto league = engine::RefCast<club::VOLeagueTemplate>(_match.Template);
        return economy::CheckPrice(club, _match.Template->Price) == economy::PaymentFailure::None
            && (!league || club::HasMatchLeft(club, *league));
    }

    bool IsOpponentGone() const override { return _match.IsOpponentGone; }
    bool IsWantedByUser() const override { return _match.IsWantedByUser; }
    bool IsWantedByOpponent() const override { return _match.IsWantedByOpponent; }

    void Agree() override
    {
        if (!IsPossible() || std::exchange(_match.IsWantedByUser, true))
            return;
        if (!_match.IsWantedByOpponent)
            return _bus->Publish(online::GameRematchWantedMessage{this, true});
        _bus->Publish(online::GameRematchAcceptedMessage{this, true});
        Start(true);
    }

private:
    struct LatestMatch {
        core::MongoId Id, Opponent;
        engine::Ref<VOGameTemplate> Template;
        bool IsHomeTeam = false;
        bool IsCollected = false, IsOpponentGone = false, IsWantedByUser = false, IsWantedByOpponent = false;
    };

    void InitializeSelf() override
    {
        On<OpponentFoundMessage>([this](auto&) {
            _match = {};
            if (const engine::Ref<match::Game> game = _games->GetCurrentGame())
                _match = {game->Id(), game->OpponentTeam().UserId(), game->GameTemplate(),
                    game->UserTeam().IsHomeTeam};
        });
        On<GameRewardsGrantedMessage>(
            [this](auto& message) { _match.IsCollected |= message.Reward->GameId == _match.Id; });
        On<online::RelayPlayerDisconnectedMessage>([this](auto&) { _match.IsOpponentGone = true; });

        const auto isOpponents = [](const auto& message) { return !message.LocalPlayer; };
        On<online::GameRematchWantedMessage>(
            [this](auto&) {
                _match.IsWantedByOpponent = true;
                Start(_match.IsHomeTeam); // Two wishes that cross are an acceptance.
            },
            isOpponents);
        On<online::GameRematchAcceptedMessage>([this](auto&) { Start(false); }, isOpponents);
        IsInitializedSelf = true;
    }

    bool IsAfterGame() const { return _connection->ActiveState() == online::ConnectionState::AfterGame; }

    // The opponent cannot start a match that the user has not wished for.
    void Start(bool isMasterClient)
    {
        if (!_match.IsWantedByUser || !IsAfterGame())
            return;
        _connection->StartCustomGameMatchmaking(_match.Template, _match.Opponent, isMasterClient);
        _games->ShowMatchMakingWindow(_match.Template, Opposition::Online);
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<IGameManager> _games;
    core::Service<online::IRelayConnectionManager> _connection;
    core::Service<net::IChanges> _changes;
    LatestMatch _match;
};

}

std::unique_ptr<IRematchManager> MakeRematchManager(core::Service<core::IMessageBus> bus,
    core::Service<IGameManager> games, core::Service<online::IRelayConnectionManager> connection,
    core::Service<net::IChanges> changes)
{
    return std::make_unique<RematchManager>(bus, games, connection, changes);
}

}
