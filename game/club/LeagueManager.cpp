#include "club/LeagueManager.h"

#include "match_flow/search/MatchSearch.h"
#include "net/Changes.h"

namespace club {
namespace {

class LeagueManager final : public ILeagueManager {
public:
    LeagueManager(core::Service<net::IChanges> changes, core::Service<match_flow::IMatchSearch> search)
        : _changes(changes)
        , _search(search)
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
        if (league && HasMatchLeft(_changes->Club(), *league))
            _search->SearchMatch(league);
    }

    void EndLeague() override
    {
        if (Outcome())
            _changes->Make(EndLeagueCommand(), net::IChanges::Send::Now);
    }

private:
    core::Service<net::IChanges> _changes;
    core::Service<match_flow::IMatchSearch> _search;
};

}

std::unique_ptr<ILeagueManager> MakeLeagueManager(
    core::Service<net::IChanges> changes, core::Service<match_flow::IMatchSearch> search)
{
    return std::make_unique<LeagueManager>(changes, search);
}

}
