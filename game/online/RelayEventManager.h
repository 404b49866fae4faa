#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"

#include <memory>
#include <string>

namespace match_flow {
struct GameResult;
}

namespace online {

class IRelayClient;
class IRelayConnectionManager;

// Tells the opponent of an online match what this side does. His events reach the match through the
// operations of match::Game that are named after them. Events are numbered, one at a time is under way, and
// it is repeated until the opponent has acknowledged it. In the offline mode nothing is sent.
class IRelayEventManager : public core::IService {
public:
    virtual void SendGameStart() = 0;
    virtual void SendTurnFinished(int turn) = 0;
    virtual void SendTurnExecute(const std::string& actions) = 0; // As match::WriteActions gives them.
    virtual void SendStartNextTurn(int turn) = 0;
    virtual void SendGameConcede() = 0;
    virtual void SendGameEnd(const match_flow::GameResult& result) = 0; // The relay gets it at once too.

    virtual bool HasUnacknowledgedEvents() const { return false; }
};

std::unique_ptr<IRelayEventManager> MakeRelayEventManager(
    core::Service<core::IMessageBus>, core::Service<IRelayClient>, core::Service<IRelayConnectionManager>);

}
