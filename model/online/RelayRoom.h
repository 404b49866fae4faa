#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Values.h"
#include "model/core/MongoId.h"

#include <optional>
#include <string>
#include <vector>

namespace online {

// These hold for every room, whatever a game asks for.
inline constexpr int kPlacesInRoom = 2;
inline constexpr int kPlayerTtl = 30'000; // milliseconds for which an inactive player keeps his place

// All lobbies of the default type are one, whose rooms are for trying things out and make no match.
NAMED_ENUM(LobbyType, Default, Filtered)

struct RelayLobby {
    std::string Name; // at most 32 letters, digits, "_" or "-"; the default lobby's is not sent
    LobbyType Type{};

    bool operator==(const RelayLobby&) const = default;
    static const engine::Table kTable;
};

// What a search can see of a room.
struct RoomProperties {
    core::MongoId TemplateId; // "tid"
    std::optional<int> Rating; // "C0"
    std::string Key; // "C1", written like the name of a lobby
    core::MongoId ReservedFor; // "C2": the creator's last opponent, for a rematch

    // Takes over those of the other's properties that are set.
    void Merge(const RoomProperties& other);

    bool operator==(const RoomProperties&) const = default;
    static const engine::Table kTable;
};

// Which rooms a random join takes: those with this key and such a rating, or the one reserved for the club.
struct RoomFilter {
    core::MongoId TemplateId; // The match that the club wants to play; in a league, its own league.
    int LowestRating = 0, HighestRating = 0;
    std::string Key;
    core::MongoId ReservedFor; // With it, rating and key do not count.

    static const engine::Table kTable;
};

struct RelayPlayer {
    int ActorNumber = 0; // The creator has 1.
    core::MongoId UserId; // only in a room that publishes them
    bool IsLocal = false;
    bool IsMasterClient = false; // the one who has been in the room longest
    bool IsInactive = false; // He has lost the connection, and may still come back.

    std::string ToString() const;
    static const engine::Table kTable;
};

// A room as one of its players sees it.
struct RelayRoom {
    std::string Name; // The relay chooses it.
    RelayLobby Lobby;
    RoomProperties Properties;
    bool IsOpen = true; // Others may join.
    bool IsVisible = true; // A random join finds it.
    std::vector<RelayPlayer> Players; // the inactive ones too

    int PlayerCount() const { return static_cast<int>(Players.size()); }
    std::vector<core::MongoId> ExpectedUsers() const; // for whom a place is reserved
    std::string ToString() const;
    std::string PlayersToString() const;
    static const engine::Table kTable;
};

}
