#pragma once

#include "online/RelayClient.h"

#include <string>

// What all games agree on about rooms and filters.
namespace online::RelayGameConst {

// The names of a room's properties.
inline constexpr const char* ELO_PROPERTY = "C0";
inline constexpr const char* GAME_TEMPLATE_PROPERTY = "C1";
inline constexpr const char* GAME_TEMPLATE_PROPERTY_PUBLIC = "tid";
inline constexpr const char* JOINING_USER_ID_PROPERTY_PUBLIC = "C2";

inline constexpr int MAX_PLAYERS_PER_ROOM = kPlacesInRoom;
inline constexpr int PLAYER_TTL = kPlayerTtl;

inline const RoomOptions DefaultRoomOptions{};
inline const RoomOptions CustomGameRoomOptions{.PublishesUserIds = true};

RelayLobby GetLobby(const std::string& name);

// The range of ratings widens with each cycle. Its constants are read once in a run.
RoomFilter GetSqlFilterForMatchmaking(int baseElo, int waitedCycles, const std::string& gameTemplateName);
RoomFilter GetSqlFilterForCustomGame(const core::MongoId& userId);
// Returns the filter as a text for the log. The relay gets the record, and parses nothing.
std::string TextOf(const RoomFilter& filter);

}
