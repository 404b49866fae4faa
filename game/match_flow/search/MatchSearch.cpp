#include "match_flow/search/MatchSearch.h"

#include "model/app/StatisticRules.h"
#include "net/Changes.h"
#include "online/RelayConnectionManager.h"

#include <utility>

namespace match_flow {
namespace {

class MatchSearch final : public IMatchSearch {
public:
    MatchSearch(core::Service<IGameManager> games, core::Service<online::IRelayConnectionManager> connection,
        core::Service<net::IChanges> changes)
        : _games(games)
        , _connection(connection)
        , _changes(changes)
    {
    }

    void PrepareSearchMatch() override
    {
        _connection->DisconnectService(); // The room of the last match may not have been left yet.
        _connection->SetOfflineMode(false);
        _connection->ConnectService();
        _isPrepared = true;
    }

    void UnPrepareSearchMatch() override
    {
        if (std::exchange(_isPrepared, false))
            _connection->DisconnectService();
    }

    void SearchMatch(const engine::Ref<VOGameTemplate>& gameTemplate) override
    {
        _isPrepared = false;
        _games->ShowMatchMakingWindow(gameTemplate, Opposition::Online);
        _games->SearchMatch(gameTemplate, Opposition::Online);
    }

    bool MayPlayOffline() const override
    {
        const model::Club& club = _changes->Club();
        return app::GetStatValue(club, "offline_games_daily")
            < club.Templates->Constant("offline_ranked_games_cap");
    }

    void ForceOfflineMatch(const engine::Ref<VOGameTemplate>& gameTemplate) override
    {
        if (MayPlayOffline())
            _games->SearchMatch(gameTemplate, Opposition::Offline);
    }

private:
    core::Service<IGameManager> _games;
    core::Service<online::IRelayConnectionManager> _connection;
    core::Service<net::IChanges> _changes;
    bool _isPrepared = false; // The connection belongs to a window, not to a search.
};

}

std::unique_ptr<IMatchSearch> MakeMatchSearch(core::Service<IGameManager> games,
    core::Service<online::IRelayConnectionManager> connection, core::Service<net::IChanges> changes)
{
    return std::make_unique<MatchSearch>(games, connection, changes);
}

}
