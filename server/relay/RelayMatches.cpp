#include "engine/base/Json.h"
#include "model/net/WebMessagePostData.h"
#include "server/Method.h"
#include "server/relay/Relay.h"

#include <algorithm>

// How the relay passes events on, and brings a match to its verdict.
namespace server {
namespace {

using namespace online;
using Phase = OnlineMatch::Phase;

// The second parameter names a region, of which there is only one. An error would end the game, so a room
// that has gone is answered with null.
const Method kGetGameForUser("game.getGameForUser", Method::Repeated::Anew, [](Call& call) {
    const core::MongoId club = call.LoadClub().User->Id;
    return net::JsonOf(call.Relay.GameOf(std::string(call.Parameters[0].AsText()), club));
});

}

engine::Ref<match_flow::VOGame> Relay::GameOf(const std::string& name, const core::MongoId& club)
{
    const Room* const room = RoomNamed(name);
    if (!room || !room->Match || room->LastNotice == EventCode::GameVoid)
        return {};
    const std::optional<int> side = room->Match->Stored().SideOf(club);
    return side ? room->Match->Stored().RecordFor(*side) : nullptr;
}

void Relay::RaiseEvent(const core::MongoId& club, const RelayEventStruct& event)
{
    Room* const room = RoomOf(club);
    // A game whose opponent has gone drops events from its queue, so its ids are no longer in order.
    if (!room || room->Members.size() < kPlacesInRoom || room->Find(club)->InactiveSince)
        return;
    Member& sender = *room->Find(club);
    // Were acknowledgements of a match dropped, a flood of events would make their honest receiver late.
    if (!(room->Match && event.EventCode == EventCode::EventAck) && !sender.CountEvent(_now))
        return;

    if (!room->Match) {
        const Member& other =
            &sender == &room->Members.front() ? room->Members.back() : room->Members.front();
        if (event.EventCode != EventCode::Notice && event.Content.Text.size() <= kLargestEvent)
            PassOn(*room, other.Club, {event.EventCode, event.Id, event.Content, sender.ActorNumber});
    } else if (const auto deliveries = room->Match->TakeEvent(sender.Side(), event, _now)) {
        for (const OnlineMatch::Delivery& delivery : *deliveries)
            PassOn(*room, room->Match->Stored().ClubOf(delivery.To), delivery.Event);
        LookAgainAt(room->NextDeadline());
    } else {
        Remove(*room, club, Departure::BrokeRules);
    }
}

void Relay::TakeReport(const core::MongoId& club, const match_flow::GameResult& report)
{
    Room* const room = RoomOf(club);
    if (!room || !room->Match)
        return;
    room->Match->TakeReport(room->Find(club)->Side(), report, _now);
    LookAgainAt(room->NextDeadline());
}

void Relay::PassOn(Room& room, const core::MongoId& club, const RelayEventStruct& event)
{
    if (!room.Find(club)->InactiveSince)
        Tell(club, {.Kind = NewsKind::Event, .Event = event});
}

void Relay::Notify(Room& room, EventCode notice)
{
    room.LastNotice = notice;
    for (const Member& member : room.Members)
        PassOn(room, member.Club, NoticeOf(notice));
}

void Relay::Close(Room& room)
{
    for (const Member& member : room.Members)
        room.WereInactive[member.Side()] = member.InactiveSince.has_value();
    room.Match->SetPhase(Phase::Closed);
    if (const std::optional<RefereeCase> played = room.Match->CaseForReferee())
        _cases.push_back({room.Shown.Name, engine::ToJson(*played)});
    else
        Decide(room, RefereeAnswer());
}

bool Relay::IsBeingJudged(const std::optional<core::MongoId>& club) const
{
    return std::ranges::any_of(_rooms, [&](const Room& room) {
        return room.Match && room.Match->GetPhase() == Phase::Closed
            && (!club || room.Match->Stored().SideOf(*club));
    });
}

std::optional<Relay::Case> Relay::TakeCase()
{
    if (_cases.empty())
        return {};
    Case first = std::move(_cases.front());
    _cases.pop_front();
    return first;
}

void Relay::TakeAnswer(const std::string& name, const std::optional<RefereeAnswer>& answer)
{
    Room* const room = RoomNamed(name);
    if (room && room->Match && room->Match->GetPhase() == Phase::Closed)
        Decide(*room, answer);
}

void Relay::Decide(Room& room, const std::optional<RefereeAnswer>& answer)
{
    const StoredMatch& stored = room.Match->Stored();
    const std::optional<Verdict> verdict =
        answer ? room.Match->Decide(*answer, room.WereInactive) : std::nullopt;
    room.Match->SetPhase(Phase::Over);
    LookAgainAt(_now); // The room may have to go.
    if (!verdict) {
        if (const std::optional<int> side = room.Match->WhoPreventedStart(room.WereInactive))
            _faults.Note(
                {stored.ClubOf(*side), room.Addresses[*side]}, stored.ClubOf(OtherSide(*side)), _now);
        stored.Delete(_store.Tables());
        return Notify(room, EventCode::GameVoid);
    }

    StoreResults(_store, stored, *verdict);
    // A winner who has not reported is still playing. His match ends when his opponent leaves.
    if (const std::optional<int> loser = verdict->AtFault;
        loser && !stored.State.Sides[OtherSide(*loser)].HasReported && room.Find(stored.ClubOf(*loser)))
        Remove(room, stored.ClubOf(*loser), Departure::Left);
    room.LastNotice = EventCode::GameRewardsAvailable;
    for (const int side : {0, 1}) // A club that has left the room has a result too.
        Tell(stored.ClubOf(side), {.Kind = NewsKind::Event, .Event = NoticeOf(*room.LastNotice)});
}

}
