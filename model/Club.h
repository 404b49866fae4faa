#pragma once

#include "engine/base/Ref.h"
#include "model/Templates.h"
#include "model/app/GetUserResponse.h"
#include "model/core/Message.h"
#include "model/core/RandomRules.h"

#include <utility>
#include <vector>

namespace match_flow {
struct VOGameReward;
}

namespace model {

// A club as changes see it. In the game it is the player's own and lives for the whole run; the server loads
// one for each request.
struct Club {
    engine::Ref<app::GetUserResponse> User;
    engine::Ref<const model::Templates> Templates;
    // The results of its newest matches. The server saves them; the game knows those that it has fetched.
    std::vector<engine::Ref<match_flow::VOGameReward>> Results;
    core::EpochTime Now; // when the change is made; the server hears of it later
    bool IsDevelopment = false; // Only then are the changes for developers allowed.
    bool IsRepeating = false; // The server repeats a change, which has to bring the ids of what it creates.

    // Returns the id for a new thing: the one that the change has brought, or in the game a fresh one.
    core::MongoId NewId(const core::MongoId& reported) const;

    // Returns a random number from 0 to max - 1. Game and server draw the same ones, because the state of the
    // generator is part of the record.
    int Draw(int max);
    core::SynchronisedRandom Generator() const; // Returns a copy, whose draws leave the record as it is.

    // Keeps a message for the game's services and screens, which hear it after the whole change is made. In
    // the server nobody listens.
    template <class M>
    void Tell(const M& message)
    {
        _messages.emplace_back(message);
    }
    std::vector<core::WaitingMessage> TakeMessages() { return std::exchange(_messages, {}); }

private:
    std::vector<core::WaitingMessage> _messages;
};

}
