#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"

#include <memory>

namespace net {
class IChanges;
}
namespace online {
class IRelayConnectionManager;
}

namespace match_flow {

class IGameManager;

// Agrees with the opponent of the latest online match on another one, and starts the search for it. It hears
// him whether or not the result window is shown.
class IRematchManager : public core::IService {
public:
    // Returns whether the own result is collected, the other is still there, and the club has the stake and,
    // in a league, a match left.
    virtual bool IsPossible() const = 0;
    virtual bool IsOpponentGone() const = 0; // or the own connection
    virtual bool IsWantedByUser() const = 0;
    virtual bool IsWantedByOpponent() const = 0;

    // Asks for the rematch, or accepts it when the opponent has asked. It does nothing unless one is
    // possible.
    virtual void Agree() = 0;
};

std::unique_ptr<IRematchManager> MakeRematchManager(core::Service<core::IMessageBus>,
    core::Service<IGameManager>, core::Service<online::IRelayConnectionManager>,
    core::Service<net::IChanges>);

}
