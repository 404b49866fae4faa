#include "club/LeagueManager.h"

#include "match_flow/GameManager.h"
#include "net/Changes.h"

namespace club {
namespace {

class LeagueManager final : public ILeagueManager {
public:
    LeagueManager(core::Service<net::IChanges> changes, core::Service<match_flow::IGameManager> games)
        : _changes(changes)
        , _games(games)
    {
    }

    std::vector<engine::Ref<VOLeagueTemplate>> Templates() const override
    {
        return LeaguesOf(*_changes->Club().Templates);
    }
    engine::Ref<const VOUserLeagueInfo> UserLeagueInfo() const override
    {
        return _changes->Club().User->LeagueInfo;
    }
    engine::Ref<VOLeagueTemplate> GetUserLeagueTemplate() const override
    {
        return club::GetUserLeagueTemplate(_changes->Club());
    }

    std::optional<LeagueThresholdType> Outcome() const override
    {
        const engine::Ref<VOLeagueTemplate> league = GetUserLeagueTemplate();
        return league ? DecideLeague(*league, *UserLeagueInfo()) : std::nullopt;
    }

    void SearchMatch() override
    {
        const engine::Ref<VOLeagueTemplate> league = GetUserLeagueTemplate();
        if (!league || !HasMatchLeft(_changes->Club(), *league))
            return;
        _games->ShowMatchMakingWindow(league, match_flow::Opposition::Online);
        _games->SearchMatch(league, match_flow::Opposition::Online);
    }

    void EndLeague() override
    {
        if (Outcome())
            _changes->Make(EndLeagueCommand(), net::IChanges::Send::Now);
    }

private:
    core::Service<net::IChanges> _changes;
    core::Service<match_flow::IGameManager> _games;
};

}

std::unique_ptr<ILeagueManager> MakeLeagueManager(
    core::Service<net::IChanges> changes, core::Service<match_flow::IGameManager> games)
{
    return std::make_unique<LeagueManager>(changes, games);
}

}
