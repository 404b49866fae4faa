#pragma once

#include "model/match_flow/GameResult.h"
#include "model/online/RelayEventStruct.h"
#include "model/online/RelayRoom.h"

#include <optional>
#include <string>
#include <vector>

// What a game and the relay say to each other at /relay. See docs/online.md.
namespace online {

// Why a room was not created or joined.
NAMED_ENUM(RoomError, None = 0, InRoomAlready = 32750, NotAMember = 32748, NoSuchRoom = 32758,
    NoRoomFits = 32760, ClosedOrFull = 32764, OtherRules = 32700, MayNotPlay = 32701)

// IfAlone is for good too, and is ignored once a second player has come.
NAMED_ENUM(LeaveMode, ForGood, IfAlone, AsInactive)

// Listen is the request that waits for news. The others are answered at once, and what follows from them
// comes as news.
NAMED_ENUM(RelayOperation, None, Connect, ConnectAndRejoin, Disconnect, Listen, CreateRoom, JoinRandomRoom,
    JoinRoom, RejoinRoom, LeaveRoom, ChangeRoom, RaiseEvent, Report)

// Each operation reads only the fields that it needs.
struct RelayRequest {
    RelayOperation Operation{};
    int Link =
        0; // counts the connections of one run of a game, so that a late request of an old one is known

    std::string Rules; // kRulesVersion
    std::string GameVersion, AppId, UserId; // The relay believes none of these.

    std::string Room; // its name
    std::optional<RelayLobby> Lobby;
    std::optional<RoomProperties> Properties;
    std::optional<RoomFilter> Filter;
    bool PublishesUserIds = false;
    std::optional<bool> IsOpen, IsVisible;
    LeaveMode Leaving{};
    std::optional<RelayEventStruct> Event;
    std::optional<match_flow::GameResult> Report;

    static const engine::Table kTable;
};

// RoomChanged tells of everything that happens to a room and its players: the game compares.
NAMED_ENUM(NewsKind, Connected, CreatedRoom, JoinedRoom, RoomChanged, LeftRoom, CreateFailed,
    RandomJoinFailed, JoinFailed, Event)

struct RelayNews {
    NewsKind Kind{};
    std::optional<RelayRoom> Room;
    std::optional<RelayEventStruct> Event;
    RoomError Error{};
    std::string Message; // about the error, for the log

    static const engine::Table kTable;
};

// UnknownPeer: the relay has counted this peer as silent, or has been started anew.
NAMED_ENUM(RelayStatus, None, Ok, UnknownPeer, TooManyUsers)

// Only the replies to Listen and to the two ways of connecting have news.
struct RelayReply {
    RelayStatus Status{};
    // Another club has made a request in the last two minutes, or may not know yet that the server is back.
    bool AreOthersAbout = false;
    std::vector<RelayNews> News;

    static const engine::Table kTable;
};

}
