#pragma once

#include "server/Addresses.h"
#include "server/relay/Faults.h"
#include "server/relay/Peers.h"
#include "server/relay/Room.h"

#include <deque>
#include <list>

namespace server {

struct Entrant;
class GameData;
class Store;

// The rooms, their peers and their matches, as a function of requests and time (docs/online.md). It never
// waits and has no lock: the desk calls it under the responder's lock and inside a transaction, after
// Advance. Relay.cpp has the connections, RelayRooms.cpp the rooms, and RelayMatches.cpp events and verdicts.
class Relay {
public:
    // A closed match that waits for the referee.
    struct Case {
        std::string Room;
        std::string Text; // a RefereeCase
    };

    // `onChange` is called with each club whose waiting request may have to be answered.
    Relay(Store& store, const GameData& data, std::function<void(const core::MongoId&)> onChange);

    // Forgets all peers, rooms and faults, and rebuilds the rooms of undecided matches with both sides
    // inactive.
    void Restore(double now);
    // Does what has come due up to this time of the server's clock, in the order of the deadlines.
    void Advance(double now);

    // Carries out a request that IsWellFormed.
    online::RelayReply Serve(const core::MongoId& club, const online::RelayRequest& request,
        std::string_view address = kOwnAddress);
    bool HasNews(const core::MongoId& club, int link); // also when this link has ended
    online::RelayReply TakeNews(const core::MongoId& club, int link);

    void NoteRequest(const core::MongoId& club); // of any kind: the club is about
    void Forget(const core::MongoId& club); // It has logged in anew, or is no more.

    // Returns the record of a room's match as this club plays it, or nothing when it is not that club's.
    engine::Ref<match_flow::VOGame> GameOf(const std::string& room, const core::MongoId& club);

    bool IsBeingJudged(const std::optional<core::MongoId>& club = {}) const; // Without a club: any match.
    std::optional<Case> TakeCase();
    // Without an answer the referee has failed, and the match is void.
    void TakeAnswer(const std::string& room, const std::optional<online::RefereeAnswer>& answer);

private:
    using Departure = OnlineMatch::Departure;

    online::RelayReply Connect(
        const core::MongoId& club, const online::RelayRequest& request, std::string_view address);
    void CarryOut(const core::MongoId& club, const online::RelayRequest& request);
    void Silence(core::MongoId club);
    online::RelayReply ReplyTo(const core::MongoId& club, online::RelayStatus status);

    Room* RoomNamed(const std::string& name);
    Room* RoomOf(const core::MongoId& club);
    bool MayEnter(const core::MongoId& club, online::NewsKind failure, bool makesMatch);
    void CreateRoom(const core::MongoId& club, const online::RelayRequest& request);
    void JoinRandomRoom(const core::MongoId& club, const online::RelayRequest& request);
    void JoinRoom(const core::MongoId& club, const std::string& name);
    bool TryJoining(Room& room, const core::MongoId& club, const Entrant& guest);
    bool KeepsApart(const Room& room, const core::MongoId& guest);
    void RejoinRoom(const core::MongoId& club, const std::string& name);
    void LeaveRoom(const core::MongoId& club, online::LeaveMode mode);
    void ChangeRoom(const core::MongoId& club, const online::RelayRequest& request);
    void SetInactive(Room& room, const core::MongoId& club);
    void Remove(Room& room, core::MongoId club, Departure departure);
    void Expire(Room& room);

    void RaiseEvent(const core::MongoId& club, const online::RelayEventStruct& event);
    void TakeReport(const core::MongoId& club, const match_flow::GameResult& report);
    void Close(Room& room);
    void Decide(Room& room, const std::optional<online::RefereeAnswer>& answer);

    void LookAgainAt(double time);
    void Tell(const core::MongoId& club, online::RelayNews news);
    void TellError(
        const core::MongoId& club, online::NewsKind kind, online::RoomError error, std::string message);
    void TellOthersOfRoom(const Room& room, const core::MongoId& except);
    void PassOn(Room& room, const core::MongoId& club, const online::RelayEventStruct& event);
    void Notify(Room& room, online::EventCode notice);

    Store& _store;
    const GameData& _data;
    double _now = 0;
    // Until then nothing comes due, so Advance need not look at every room for every request. It lies at most
    // 6 seconds ahead. Whatever may make something due sooner than that calls LookAgainAt.
    double _quietUntil = 0;
    Peers _peers;
    std::list<Room> _rooms; // the oldest first
    std::deque<Case> _cases;
    Faults _faults;
    std::map<core::MongoId, double> _lastRequests; // of the clubs that are about
};

// Returns whether the request has all that its operation needs, and its names are harmless.
bool IsWellFormed(const online::RelayRequest& request);

}
