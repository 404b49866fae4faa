#include "server/relay/Room.h"

#include <algorithm>

namespace server {
namespace {

constexpr double kRoomLife = 3600; // seconds
constexpr int kMostEventsInSecond = 50;

}

double Member::GoneAt() const { return InactiveSince.value_or(kNever) + online::kPlayerTtl / 1000.0; }

bool Member::CountEvent(double now)
{
    if (now - CountingSince >= 1) {
        CountingSince = now;
        CountedEvents = 0;
    }
    return ++CountedEvents <= kMostEventsInSecond;
}

Member* Room::Find(const core::MongoId& club)
{
    const auto found = std::ranges::find(Members, club, &Member::Club);
    return found == Members.end() ? nullptr : &*found;
}

online::RelayRoom Room::SeenBy(const core::MongoId& club) const
{
    online::RelayRoom seen = Shown;
    for (const Member& member : Members) {
        seen.Players.push_back({.ActorNumber = member.ActorNumber,
            .UserId = PublishesUserIds ? member.Club : core::MongoId(),
            .IsLocal = member.Club == club,
            .IsMasterClient = &member == &Members.front(),
            .IsInactive = member.InactiveSince.has_value()});
    }
    return seen;
}

bool Room::Admits(const core::MongoId& club) const
{
    const core::MongoId& invited = Shown.Properties.ReservedFor;
    return Shown.IsOpen && !Match && Members.size() == 1 && !Members.front().InactiveSince
        && (!invited || invited == club);
}

bool Room::Fits(const online::RelayLobby& lobby, const online::RoomFilter& filter) const
{
    const online::RoomProperties& own = Shown.Properties;
    if (!Shown.IsVisible || lobby != Shown.Lobby || filter.ReservedFor != own.ReservedFor)
        return false;
    return !MakesMatch() || own.ReservedFor
        || (own.Key == filter.Key && own.Rating && *own.Rating >= filter.LowestRating
            && *own.Rating <= filter.HighestRating);
}

double Room::ClosesAt() const { return CreatedAt + kRoomLife; }

double Room::DeadlineOf(const Member& member) const
{
    return std::min({ClosesAt(), member.GoneAt(), Match ? Match->DeadlineOf(member.Side()) : kNever});
}

double Room::NextDeadline() const
{
    double next = Match ? Match->DecisionTime() : kNever;
    for (const Member& member : Members)
        next = std::min(next, DeadlineOf(member));
    return next;
}

}
