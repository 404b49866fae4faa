#pragma once

#include "match_flow/GameManager.h"

#include <memory>

namespace online {
class IRelayConnectionManager;
}

namespace match_flow {

// The way from a window that offers duels or league matches to an opponent.
class IMatchSearch : public core::IService {
public:
    // Such a window connects when it opens, so that a search begins at once. When it closes it gives the
    // connection up, unless a search has taken it over.
    virtual void PrepareSearchMatch() = 0;
    virtual void UnPrepareSearchMatch() = 0;

    // Opens the matchmaking window and looks for somebody.
    virtual void SearchMatch(const engine::Ref<VOGameTemplate>& gameTemplate) = 0;

    virtual bool MayPlayOffline() const = 0; // The day's cap of matches against the computer is not reached.
    // Lets the computer step in for the opponent whom the open matchmaking window waits for, if it may.
    virtual void ForceOfflineMatch(const engine::Ref<VOGameTemplate>& gameTemplate) = 0;
};

std::unique_ptr<IMatchSearch> MakeMatchSearch(core::Service<IGameManager>,
    core::Service<online::IRelayConnectionManager>, core::Service<net::IChanges>);

}
