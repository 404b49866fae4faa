#pragma once

#include "model/online/RelayRoom.h"
#include "server/relay/OnlineMatch.h"

#include <array>
#include <optional>
#include <vector>

namespace server {

// A club that has a place in a room.
struct Member {
    core::MongoId Club;
    int ActorNumber = 0;
    std::optional<double> InactiveSince;

    int Side() const { return ActorNumber - 1; } // in the room's match
    double GoneAt() const; // when he loses his place, unless he comes back
    // Counts an event, and returns whether it is one of the first 50 of its second.
    bool CountEvent(double now);

    double CountingSince = 0;
    int CountedEvents = 0;
};

// A room of the relay. It lives while it has a member or its match has no verdict.
struct Room {
    online::RelayRoom Shown; // without the players
    bool PublishesUserIds = false;
    double CreatedAt = 0;
    int NextActorNumber = 1;
    std::vector<Member> Members; // the oldest first
    std::optional<OnlineMatch> Match; // from the moment when it is full, unless it is in the default lobby
    std::array<std::string, 2> Addresses; // of the match's sides when the room was filled
    // Which sides had no connection when the match was closed. The verdict may come long after that.
    std::array<bool, 2> WereInactive{};
    std::optional<online::EventCode> LastNotice;

    Member* Find(const core::MongoId& club);
    online::RelayRoom SeenBy(const core::MongoId& club) const;

    bool MakesMatch() const { return Shown.Lobby.Type != online::LobbyType::Default; }
    bool HasUndecidedMatch() const { return Match && Match->GetPhase() != OnlineMatch::Phase::Over; }
    bool Admits(const core::MongoId& club) const; // It is open to this club, and one active player waits.
    bool Fits(const online::RelayLobby& lobby, const online::RoomFilter& filter) const;

    double ClosesAt() const;
    double DeadlineOf(const Member& member) const; // when he is removed for being gone or late
    double NextDeadline() const; // the earliest of all
};

}
