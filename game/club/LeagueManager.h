#pragma once

#include "core/Services.h"
#include "model/club/LeagueRules.h"

#include <memory>

namespace match_flow {
class IMatchSearch;
}
namespace net {
class IChanges;
}

namespace club {

// The club's run of league matches. The result window of a league match leads back to the league window.
class ILeagueManager : public core::IService {
public:
    virtual std::vector<engine::Ref<VOLeagueTemplate>> Templates() const = 0;
    virtual engine::Ref<const VOUserLeagueInfo> UserLeagueInfo() const = 0;
    virtual engine::Ref<VOLeagueTemplate> GetUserLeagueTemplate() const = 0; // empty when there is none
    virtual std::optional<LeagueThresholdType> Outcome() const = 0; // none while the run is undecided

    // Opens the matchmaking window and looks for an opponent, unless all matches of the run are played.
    virtual void SearchMatch() = 0;
    virtual void EndLeague() = 0; // Does nothing while the run is undecided.
};

std::unique_ptr<ILeagueManager> MakeLeagueManager(
    core::Service<net::IChanges>, core::Service<match_flow::IMatchSearch>);

}
