#pragma once

#include "core/Services.h"

#include <string>

namespace match_flow {
struct GameResult;
}

namespace online {

// Tells the opponent of an online match what this side does. His events reach the match through the
// operations of match::Game that are named after them.
class IRelayEventManager : public core::IService {
public:
    virtual void SendGameStart() = 0;
    virtual void SendTurnFinished(int turn) = 0;
    virtual void SendTurnExecute(const std::string& actions) = 0; // As match::WriteActions gives them.
    virtual void SendStartNextTurn(int turn) = 0;
    virtual void SendGameConcede() = 0;
    virtual void SendGameEnd(const match_flow::GameResult& result) = 0;
};

}
