#include "engine/base/Bytes.h"
#include "server/GameData.h"
#include "server/Store.h"
#include "server/relay/Entrant.h"
#include "server/relay/Relay.h"

#include <algorithm>
#include <utility>

// How the relay's peers enter and leave its rooms.
namespace server {
namespace {

using namespace online;

constexpr size_t kRoomNameBytes = 12;

}

Room* Relay::RoomNamed(const std::string& name)
{
    const auto found =
        std::ranges::find_if(_rooms, [&](const Room& room) { return room.Shown.Name == name; });
    return found == _rooms.end() ? nullptr : &*found;
}

Room* Relay::RoomOf(const core::MongoId& club)
{
    const auto found = std::ranges::find_if(_rooms, [&](Room& room) { return room.Find(club) != nullptr; });
    return found == _rooms.end() ? nullptr : &*found;
}

// Tells the peer why, when it returns false. A place that the club keeps as an inactive player is given up.
bool Relay::MayEnter(const core::MongoId& club, NewsKind failure, bool makesMatch)
{
    const auto refuse = [&](RoomError error, const char* message) {
        TellError(club, failure, error, message);
        return false;
    };
    if (Room* const room = RoomOf(club)) {
        if (!room->Find(club)->InactiveSince)
            return refuse(RoomError::InRoomAlready, "the club is in a room already");
        Remove(*room, club, Departure::Left);
    }
    if (!_peers.Find(club)->HasSameRules)
        return refuse(RoomError::OtherRules, "the server plays by other rules");
    const auto awaitsVerdict = [&](const Room& room) {
        return room.HasUndecidedMatch() && room.Match->Stored().SideOf(club);
    };
    if (makesMatch && std::ranges::any_of(_rooms, awaitsVerdict))
        return refuse(RoomError::MayNotPlay, "the club's last match is not decided yet");
    if (makesMatch)
        _faults.BeginSearch(club);
    return true;
}

void Relay::CreateRoom(const core::MongoId& club, const RelayRequest& request)
{
    const RoomProperties& properties = *request.Properties;
    const bool makesMatch = request.Lobby->Type != LobbyType::Default;
    if (!MayEnter(club, NewsKind::CreateFailed, makesMatch))
        return;
    std::string obstacle = makesMatch ? EntrantOf(_store, _data, club, properties.TemplateId).Obstacle : "";
    if (properties.ReservedFor
        && properties.ReservedFor != StoredMatch::LastOpponentOf(_store.Tables(), club))
        obstacle = "a room is reserved only for the last opponent";
    if (!obstacle.empty())
        return TellError(club, NewsKind::CreateFailed, RoomError::MayNotPlay, obstacle);

    Room& room = _rooms.emplace_back();
    room.Shown = {.Name = engine::ToHex(engine::RandomBytes(kRoomNameBytes)),
        .Lobby = *request.Lobby,
        .Properties = properties};
    room.PublishesUserIds = request.PublishesUserIds;
    room.CreatedAt = _now;
    room.Members.push_back({.Club = club, .ActorNumber = room.NextActorNumber++});
    Tell(club, {.Kind = NewsKind::CreatedRoom, .Room = room.SeenBy(club)});
}

void Relay::JoinRandomRoom(const core::MongoId& club, const RelayRequest& request)
{
    const bool makesMatch = request.Lobby->Type != LobbyType::Default;
    if (!MayEnter(club, NewsKind::RandomJoinFailed, makesMatch))
        return;
    const Entrant guest = makesMatch ? EntrantOf(_store, _data, club, request.Filter->TemplateId) : Entrant();
    if (!guest.Obstacle.empty())
        return TellError(club, NewsKind::RandomJoinFailed, RoomError::MayNotPlay, guest.Obstacle);
    for (Room& room : _rooms) {
        if (room.Fits(*request.Lobby, *request.Filter) && TryJoining(room, club, guest))
            return;
    }
    TellError(club, NewsKind::RandomJoinFailed, RoomError::NoRoomFits, "no room fits");
}

void Relay::JoinRoom(const core::MongoId& club, const std::string& name)
{
    Room* const room = RoomNamed(name);
    if (!room || room->Find(club))
        return RejoinRoom(club, name);
    if (!room->Admits(club))
        return TellError(club, NewsKind::JoinFailed, RoomError::ClosedOrFull, "the room is closed or full");
    if (!MayEnter(club, NewsKind::JoinFailed, room->MakesMatch()))
        return;
    const Entrant guest = room->MakesMatch()
        ? EntrantOf(_store, _data, club, room->Shown.Properties.TemplateId, Entering::OwnLeague)
        : Entrant();
    if (!guest.Obstacle.empty())
        TellError(club, NewsKind::JoinFailed, RoomError::MayNotPlay, guest.Obstacle);
    else if (!TryJoining(*room, club, guest))
        TellError(club, NewsKind::JoinFailed, RoomError::ClosedOrFull, "these two clubs cannot meet");
}

bool Relay::TryJoining(Room& room, const core::MongoId& club, const Entrant& guest)
{
    if (!room.Admits(club))
        return false;
    if (room.MakesMatch()) {
        const core::MongoId& templateId = room.Shown.Properties.TemplateId;
        if (!HaveSameRules(*core::FindById(_data.Templates()->Games, templateId), *guest.Template)
            || KeepsApart(room, club))
            return false;
        // The host's record may have changed while he waited.
        const Entrant host = EntrantOf(_store, _data, room.Members.front().Club, templateId);
        if (!CanMeet(host, guest))
            return false;
        StoredMatch stored = MatchBetween(host, guest, room.Shown.Name);
        stored.Insert(_store.Tables());
        room.Match.emplace(_store.Tables(), *_data.Templates(), std::move(stored), _now);
        for (const int side : {0, 1}) {
            const core::MongoId& player = room.Match->Stored().ClubOf(side);
            room.Addresses[side] = _peers.Find(player)->Address;
            _faults.EndSearch(player);
        }
    }
    room.Members.push_back({.Club = club, .ActorNumber = room.NextActorNumber++});
    Tell(club, {.Kind = NewsKind::JoinedRoom, .Room = room.SeenBy(club)});
    TellOthersOfRoom(room, club);
    if (room.Match)
        Notify(room, EventCode::GameCreationFinished);
    return true;
}

// Rematches are never kept apart, and clubs that have finished a match with each other only when they are at
// odds by now.
bool Relay::KeepsApart(const Room& room, const core::MongoId& guest)
{
    const core::MongoId& host = room.Members.front().Club;
    return !room.Shown.Properties.ReservedFor
        && _faults.KeepApart({host, _peers.Find(host)->Address}, {guest, _peers.Find(guest)->Address}, _now)
        && (_faults.AreAtOdds(host, guest, _now)
            || !StoredMatch::HaveFinishedOne(_store.Tables(), host, guest));
}

void Relay::RejoinRoom(const core::MongoId& club, const std::string& name)
{
    Room* const room = RoomNamed(name);
    Member* const member = room ? room->Find(club) : nullptr;
    if (!room && name != _peers.Find(club)->LeftRoom)
        return TellError(club, NewsKind::JoinFailed, RoomError::NoSuchRoom, "there is no such room");
    if (!member)
        return TellError(
            club, NewsKind::JoinFailed, RoomError::NotAMember, "the club has no place in this room");

    if (std::exchange(member->InactiveSince, std::nullopt))
        TellOthersOfRoom(*room, club);
    Tell(club, {.Kind = NewsKind::JoinedRoom, .Room = room->SeenBy(club)});
    if (room->LastNotice)
        PassOn(*room, club, NoticeOf(*room->LastNotice));
    // The time for his acknowledgement runs, so it must not depend on the other side's repeating the event.
    if (const RelayEventStruct* const event = room->Match ? room->Match->EventFor(member->Side()) : nullptr)
        PassOn(*room, club, *event);
}

void Relay::LeaveRoom(const core::MongoId& club, LeaveMode mode)
{
    Room* const room = RoomOf(club);
    if (!room || (mode == LeaveMode::IfAlone && (room->Members.size() > 1 || room->Match)))
        return;
    if (mode != LeaveMode::AsInactive)
        return Remove(*room, club, Departure::Left);
    SetInactive(*room, club);
    Tell(club, {.Kind = NewsKind::LeftRoom});
}

void Relay::ChangeRoom(const core::MongoId& club, const RelayRequest& request)
{
    Room* const room = RoomOf(club);
    if (!room || room->Members.front().Club != club)
        return;
    RelayRoom& shown = room->Shown;
    if (request.Properties) // The template and the reservation were checked when the room was created.
        shown.Properties.Merge({.Rating = request.Properties->Rating, .Key = request.Properties->Key});
    shown.IsOpen = request.IsOpen.value_or(shown.IsOpen);
    shown.IsVisible = request.IsVisible.value_or(shown.IsVisible);
    TellOthersOfRoom(*room, {});
}

void Relay::SetInactive(Room& room, const core::MongoId& club)
{
    std::optional<double>& since = room.Find(club)->InactiveSince;
    if (since)
        return;
    since = _now;
    if (room.Match)
        room.Match->NoteInactivity(room.Find(club)->Side());
    TellOthersOfRoom(room, club);
}

void Relay::Remove(Room& room, core::MongoId club, Departure departure)
{
    const Member member = *room.Find(club);
    std::erase_if(room.Members, [&](const Member& each) { return each.Club == club; });
    LookAgainAt(_now); // A verdict may be due, or the room may have to go.
    // Who leaves a lost opponent counts as silent too, and so loses only if that one comes back in time.
    const bool isOtherLost = !room.Members.empty() && room.Members.front().InactiveSince;
    if (member.InactiveSince || (departure == Departure::Left && isOtherLost))
        departure = Departure::FellSilent;
    if (room.Match)
        room.Match->NoteDeparture(member.Side(), departure, _now);
    if (Peer* const peer = _peers.Find(club))
        peer->LeftRoom = room.Shown.Name;
    if (!member.InactiveSince)
        Tell(club, {.Kind = NewsKind::LeftRoom});
    TellOthersOfRoom(room, club);
}

// Does the first thing that is due in the room.
void Relay::Expire(Room& room)
{
    if (room.ClosesAt() <= _now && !room.Members.empty()) { // That is the fault of neither side.
        while (!room.Members.empty())
            Remove(room, room.Members.back().Club, Departure::FellSilent);
        return;
    }
    const auto late = std::ranges::find_if(
        room.Members, [&](const Member& member) { return room.DeadlineOf(member) <= _now; });
    if (late != room.Members.end())
        Remove(room, late->Club, Departure::WasLate);
    else
        Close(room);
}

void Relay::TellOthersOfRoom(const Room& room, const core::MongoId& except)
{
    for (const Member& member : room.Members) {
        if (member.Club != except && !member.InactiveSince)
            Tell(member.Club, {.Kind = NewsKind::RoomChanged, .Room = room.SeenBy(member.Club)});
    }
}

}
