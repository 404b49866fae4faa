#include "server/relay/Relay.h"

#include "model/online/RulesVersion.h"
#include "server/GameData.h"
#include "server/Store.h"

#include <algorithm>
#include <utility>

namespace server {
namespace {

using namespace online;

constexpr double kSilence = 6; // seconds without a request
constexpr double kAbout = 120; // seconds after a request
constexpr size_t kLongestName = 32;
constexpr size_t kLongestId = 64;

bool IsName(const std::string& text)
{
    return text.size() <= kLongestName && std::ranges::all_of(text, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_'
            || c == '-';
    });
}

// For properties and filters alike.
template <class T>
bool IsHarmless(const std::optional<T>& record)
{
    return !record
        || (IsName(record->Key) && record->TemplateId.Value().size() <= kLongestId
            && record->ReservedFor.Value().size() <= kLongestId);
}

bool IsLobby(const std::optional<RelayLobby>& lobby)
{
    return lobby && (*lobby == RelayLobby() || (lobby->Type == LobbyType::Filtered && IsName(lobby->Name)));
}

}

bool IsWellFormed(const RelayRequest& request)
{
    if (!IsName(request.Room) || !IsHarmless(request.Properties) || !IsHarmless(request.Filter))
        return false;
    switch (request.Operation) {
    case RelayOperation::Connect:
    case RelayOperation::ConnectAndRejoin:
    case RelayOperation::Disconnect:
    case RelayOperation::Listen:
    case RelayOperation::JoinRoom:
    case RelayOperation::RejoinRoom:
    case RelayOperation::ChangeRoom:
        return true;
    case RelayOperation::CreateRoom:
        return IsLobby(request.Lobby) && request.Properties;
    case RelayOperation::JoinRandomRoom:
        return IsLobby(request.Lobby) && request.Filter;
    case RelayOperation::LeaveRoom:
        return request.Leaving >= LeaveMode::ForGood && request.Leaving <= LeaveMode::AsInactive;
    case RelayOperation::RaiseEvent:
        return request.Event.has_value();
    case RelayOperation::Report:
        return request.Report.has_value();
    case RelayOperation::None:
        break;
    }
    return false;
}

Relay::Relay(Store& store, const GameData& data, std::function<void(const core::MongoId&)> onChange)
    : _store(store)
    , _data(data)
{
    _peers.OnChange = std::move(onChange);
}

void Relay::Restore(double now)
{
    _quietUntil = _now = now;
    _peers.RemoveAll();
    _rooms.clear();
    _cases.clear();
    _faults = {};
    for (StoredMatch& stored : StoredMatch::AllUndecided(_store.Tables())) {
        const auto kind = core::FindById(_data.Templates()->Games, stored.Record->GameTemplateId);
        if (!kind || stored.Rules != kRulesVersion) { // This server can neither go on with it nor judge it.
            stored.Delete(_store.Tables());
            continue;
        }
        Room& room = _rooms.emplace_back();
        room.Shown = {.Name = stored.Room,
            .Lobby = {kind->LobbyName, LobbyType::Filtered},
            .Properties = {.TemplateId = kind->Id},
            .IsOpen = false,
            .IsVisible = false};
        room.CreatedAt = now;
        room.LastNotice = EventCode::GameCreationFinished;
        for (const int side : {0, 1}) {
            if (!stored.State.Sides[side].IsGone)
                room.Members.push_back(
                    {.Club = stored.ClubOf(side), .ActorNumber = side + 1, .InactiveSince = now});
        }
        room.Match.emplace(_store.Tables(), *_data.Templates(), std::move(stored), now);
        for (const int side : {0, 1})
            room.Match->NoteInactivity(side);
    }
}

void Relay::Advance(double now)
{
    if (now < _quietUntil) {
        _now = now;
        return;
    }
    for (;;) {
        const auto* const peer = _peers.NextToFallSilent();
        const auto room = std::ranges::min_element(_rooms, {}, &Room::NextDeadline);
        const double ofPeer = peer ? peer->second.SilentAt : kNever;
        const double ofRoom = room != _rooms.end() ? room->NextDeadline() : kNever;
        _quietUntil = std::min({ofPeer, ofRoom, now + kSilence});
        if (_quietUntil > now)
            break;
        _now = std::max(_now, _quietUntil);
        if (ofPeer <= ofRoom)
            Silence(peer->first);
        else
            Expire(*room);
    }
    _now = now;
    std::erase_if(_rooms, [](const Room& room) { return room.Members.empty() && !room.HasUndecidedMatch(); });
}

RelayReply Relay::Serve(const core::MongoId& club, const RelayRequest& request, std::string_view address)
{
    NoteRequest(club);
    if (request.Operation == RelayOperation::Connect || request.Operation == RelayOperation::ConnectAndRejoin)
        return Connect(club, request, address);
    Peer* const peer = _peers.Find(club);
    if (!peer || peer->Link != request.Link)
        return ReplyTo(club, RelayStatus::UnknownPeer);
    peer->SilentAt = _now + kSilence;
    peer->Address = address;
    CarryOut(club, request);
    return ReplyTo(club, RelayStatus::Ok);
}

RelayReply Relay::Connect(const core::MongoId& club, const RelayRequest& request, std::string_view address)
{
    const Peer* const older = _peers.Find(club);
    if (older && older->Link > request.Link)
        return ReplyTo(club, RelayStatus::UnknownPeer);
    const bool rejoins = request.Operation == RelayOperation::ConnectAndRejoin;
    Room* const room = RoomOf(club);
    if (!older && !(rejoins && room) && _peers.IsFull())
        return ReplyTo(club, RelayStatus::TooManyUsers);

    if (room && !rejoins)
        Remove(*room, club, Departure::Left);
    if (!rejoins)
        _faults.EndSearch(club);
    _peers.Add(club,
        {.Link = request.Link,
            .HasSameRules = request.Rules == kRulesVersion,
            .SilentAt = _now + kSilence,
            .Address = std::string(address)});
    if (room && rejoins) {
        RejoinRoom(club, room->Shown.Name);
    } else {
        Tell(club, {.Kind = NewsKind::Connected});
        if (rejoins && !request.Room.empty())
            RejoinRoom(club, request.Room); // It tells why that cannot be.
    }
    return TakeNews(club, request.Link);
}

void Relay::CarryOut(const core::MongoId& club, const RelayRequest& request)
{
    switch (request.Operation) {
    case RelayOperation::Disconnect:
        return Silence(club);
    case RelayOperation::CreateRoom:
        return CreateRoom(club, request);
    case RelayOperation::JoinRandomRoom:
        return JoinRandomRoom(club, request);
    case RelayOperation::JoinRoom:
        return JoinRoom(club, request.Room);
    case RelayOperation::RejoinRoom:
        return RejoinRoom(club, request.Room);
    case RelayOperation::LeaveRoom:
        return LeaveRoom(club, request.Leaving);
    case RelayOperation::ChangeRoom:
        return ChangeRoom(club, request);
    case RelayOperation::RaiseEvent:
        return RaiseEvent(club, *request.Event);
    case RelayOperation::Report:
        return TakeReport(club, *request.Report);
    default:
        return;
    }
}

void Relay::Silence(core::MongoId club)
{
    _peers.Remove(club);
    if (Room* const room = RoomOf(club))
        SetInactive(*room, club);
}

bool Relay::HasNews(const core::MongoId& club, int link)
{
    const Peer* const peer = _peers.Find(club);
    return !peer || peer->Link != link || !peer->Inbox.empty();
}

RelayReply Relay::TakeNews(const core::MongoId& club, int link)
{
    Peer* const peer = _peers.Find(club);
    if (!peer || peer->Link != link)
        return ReplyTo(club, RelayStatus::UnknownPeer);
    RelayReply reply = ReplyTo(club, RelayStatus::Ok);
    reply.News = std::exchange(peer->Inbox, {});
    return reply;
}

RelayReply Relay::ReplyTo(const core::MongoId& club, RelayStatus status)
{
    for (auto each = _lastRequests.begin(); each != _lastRequests.end();) {
        if (_now - each->second > kAbout)
            each = _lastRequests.erase(each);
        else if ((each++)->first != club)
            return {.Status = status, .AreOthersAbout = true};
    }
    return {.Status = status};
}

void Relay::NoteRequest(const core::MongoId& club) { _lastRequests[club] = _now; }

void Relay::Forget(const core::MongoId& club)
{
    _lastRequests.erase(club);
    _peers.Remove(club);
    if (Room* const room = RoomOf(club))
        Remove(*room, club, Departure::Left);
}

void Relay::LookAgainAt(double time) { _quietUntil = std::min(_quietUntil, time); }

void Relay::Tell(const core::MongoId& club, RelayNews news)
{
    if (!_peers.Tell(club, std::move(news), _now))
        LookAgainAt(_now);
}

void Relay::TellError(const core::MongoId& club, NewsKind kind, RoomError error, std::string message)
{
    Tell(club, {.Kind = kind, .Error = error, .Message = std::move(message)});
}

}
