#include "model/Change.h"
#include "model/app/AccountChanges.h"
#include "model/friends/FriendResults.h"
#include "model/friends/FriendsSwitch.h"
#include "model/net/WebMessagePostData.h"
#include "server/Command.h"
#include "server/friends/Directory.h"
#include "server/friends/Friendships.h"

#include <algorithm>

// How clubs find each other, become friends and part.
namespace server {
namespace {

using directory::Listing;
using State = friends::ValidateInviteState;
using Repeated = Method::Repeated;

constexpr int kMostInvitations = 20; // of one club in a day
constexpr size_t kMostSuggestions = 10;

// The calling club, as it decides whom it may invite.
class Inviter {
public:
    explicit Inviter(Call& call)
        : _tables(call.Store.Tables())
        , _own(directory::Find(_tables, CallingClub(call)).value_or(Listing()))
        , _friendships(FriendshipsOf(_tables, _own.Club))
    {
    }

    const Listing& Own() const { return _own; }

    // Returns New when nothing on the club's own side forbids another invitation.
    State MayInviteAnybody() const
    {
        const int64_t now = core::EpochTime::NOW().ToLong();
        const auto isOfToday = [now](const Friendship& friendship) {
            return friendship.IsInviter && friendship.Created <= now
                && friendship.Created > now - kFriendsDay;
        };
        if (std::ranges::count_if(_friendships, &Friendship::TakesSlot) >= _own.Slots)
            return State::Amount;
        return std::ranges::count_if(_friendships, isOfToday) >= kMostInvitations ? State::Blocked
                                                                                  : State::New;
    }

    // Returns New when the other club may be invited, and otherwise the reason.
    State MayInvite(const Listing& other) const
    {
        if (other.Club == _own.Club || other.Name.empty() || _own.Name.empty())
            return State::Unknown; // The invited would not know who asks.
        bool hasJustParted = false;
        for (const Friendship& friendship : _friendships) {
            if (friendship.Other != other.Club)
                continue;
            if (friendship.State <= Friendship::Accepted)
                return friendship.State == Friendship::Accepted ? State::Accepted : State::Invite;
            hasJustParted = hasJustParted || friendship.EndedRecently();
        }
        if (hasJustParted || !other.TakesInvitations)
            return State::Blocked;
        if (const State own = MayInviteAnybody(); own != State::New)
            return own;
        const auto taken = std::ranges::count_if(FriendshipsOf(_tables, other.Club), &Friendship::TakesSlot);
        return taken >= other.Slots ? State::Occupied : State::New;
    }

private:
    Database& _tables;
    const Listing _own;
    const std::vector<Friendship> _friendships;
};

// A name that several older clubs share names none of them.
std::optional<Listing> FindInvited(Call& call)
{
    const std::string_view named = call.Parameters[0].AsText();
    if (call.Parameters[1].AsText() == engine::NameOf(friends::FriendInviteType::id))
        return directory::Find(call.Store.Tables(), named);
    const std::vector<Listing> found = directory::FindByName(call.Store.Tables(), app::NameFrom(named));
    return found.size() == 1 ? std::optional(found[0]) : std::nullopt;
}

const Method kCreateInvite("friends.createInvite", Repeated::Once, [](Call& call) {
    const Inviter inviter(call);
    if (!friends::IsSwitchedOn)
        return net::JsonOf(friends::ValidateInviteResult{.State = State::Friendfeature});
    const std::optional<Listing> other = FindInvited(call);
    friends::ValidateInviteResult result{.State = other ? inviter.MayInvite(*other) : State::Unknown};
    if (result.State != State::Unknown)
        result.Username = other->Name;
    result.Success = result.State == State::New;
    if (result.Success)
        BeginFriendship(call.Store.Tables(), inviter.Own().Club, other->Club);
    return net::JsonOf(result);
});

const Method kAcceptInvite("friends.acceptInvite", Repeated::Once, [](Call& call) {
    const auto invitation =
        FindFriendship(call.Store.Tables(), CallingClub(call), call.Parameters[0].AsText());
    if (!invitation || invitation->IsInviter || invitation->State >= Friendship::Ended)
        return net::JsonOf(friends::AcceptInviteResult{
            false, friends::IsSwitchedOn ? State::Deleted : State::Friendfeature});
    AcceptFriendship(call.Store.Tables(), *invitation);
    return net::JsonOf(friends::AcceptInviteResult{true, State::Accepted});
});

const Method kRemoveInvite("friends.removeInvite", Repeated::Once, [](Call& call) {
    const auto friendship =
        FindFriendship(call.Store.Tables(), CallingClub(call), call.Parameters[0].AsText());
    return net::JsonOf(friendship && EndFriendship(call.Store.Tables(), *friendship));
});

const Method kGetFriendSuggestions("friends.getFriendSuggestions", Repeated::Anew, [](Call& call) {
    const Inviter inviter(call);
    std::vector<friends::VOFriendSuggestion> suggestions;
    if (!friends::IsSwitchedOn || inviter.MayInviteAnybody() != State::New)
        return net::JsonOf(suggestions);
    const auto fits = [&](const Listing& other) { return inviter.MayInvite(other) == State::New; };
    for (const Listing& other :
        directory::Nearest(call.Store.Tables(), inviter.Own().Level, kMostSuggestions, fits)) {
        if (const std::optional<Club> club = call.Store.Load(other.Club))
            suggestions.push_back({other.Club, other.Name, other.Level, {}, club->User->Emblem});
    }
    return net::JsonOf(suggestions);
});

// Where clubs find each other by name, none may take that of another.
const Command kSetName("setLoginPassword", [](Club& club, const engine::JsonValue& entry, Call& call) {
    model::FindChange(app::SetLoginPasswordCommand::kTable.Name)(entry, club);
    for (const Listing& owner : directory::FindByName(call.Store.Tables(), club.User->Username)) {
        if (friends::IsSwitchedOn && owner.Club != club.User->Id.Value())
            throw engine::Error("another club has this name");
    }
    return Done();
});

}
}
