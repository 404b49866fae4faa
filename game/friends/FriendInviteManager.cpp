#include "friends/FriendInviteManager.h"

#include "core/Localization.h"
#include "feedback/Icons.h"
#include "friends/FriendNotices.h"
#include "friends/FriendNotificationData.h"
#include "friends/FriendsManager.h"

#include <algorithm>

namespace friends {
namespace {

using core::Loca;
using feedback::NotificationButtonType;
using State = ValidateInviteState;
namespace Icons = feedback::Icons;

struct Refusal {
    const char* TextKey;
    const char* Icon;
    bool AsksAgain = false;
};

Refusal RefusalFor(State state)
{
    switch (state) {
    case State::Accepted:
        return {"friend_invite_view_model_friendship_list", "icon_bestaetigen"};
    case State::Amount:
        return {"friend_invite_view_model_too_many_friends", Icons::FRIEND_REMOVE};
    case State::Occupied:
        return {"friend_invite_view_model_slot_occupied", Icons::FRIEND_REMOVE};
    case State::Blocked:
        return {"friend_invite_view_model_blocked", Icons::FRIEND_REMOVE};
    case State::ConnectionError:
        return {"generic_connection_error_action", "icon_error"};
    case State::Invite:
        return {"friend_invite_view_model_already_in_list", "icon_bestaetigen"};
    case State::Friendfeature:
        return {"friend_invite_friend_feature_disabled", "icon_error"};
    default:
        return {"friend_invite_view_model_unknown_user", "icon_error", true};
    }
}

}

FriendInviteManager::FriendInviteManager(
    core::Service<FriendsService> service, core::Service<core::IMessageBus> bus, IFriendsManager& friends)
    : _service(service)
    , _bus(bus)
    , _friends(friends)
{
}

void FriendInviteManager::OpenFriendInvite()
{
    if (!_friends.HasFriendSlotsLeft()) {
        _bus->Publish(feedback::ShowTextMessage(this, Loca::Get("friend_invite_max_slots_reached_content"),
            Loca::Get("friend_invite_max_slots_reached_title"), Icons::FRIEND_INVITE));
        return;
    }
    const auto data = engine::MakeRef<feedback::StandardNotificationData>();
    data->Title = Loca::Get("friend_invite_title");
    _bus->Publish(feedback::ShowPopupMessage(this, {"FriendInviteNotification", {}, data}));
}

void FriendInviteManager::CreateInvite(const std::string& name) { Invite(name, FriendInviteType::username); }

void FriendInviteManager::CreateInviteById(const core::MongoId& clubId)
{
    Invite(clubId.Value(), FriendInviteType::id);
}

void FriendInviteManager::Invite(const std::string& name, FriendInviteType type)
{
    const auto answered = [this](const ValidateInviteResult& result) {
        if (result.State != State::New && result.State != State::Deleted
            && result.State != State::UserInvited)
            ShowRefusal(result);
        _bus->Publish(FriendInvitedMessage{this});
    };
    _service->createInvite.Call(answered, {}, name, type);
}

void FriendInviteManager::ShowRefusal(const ValidateInviteResult& result)
{
    const Refusal refusal = RefusalFor(result.State);
    feedback::NotificationButton ok{Loca::Get("alert_button_ok")};
    if (refusal.AsksAgain)
        ok.OnClick = [this](auto&) { OpenFriendInvite(); };
    _bus->Publish(
        feedback::ShowTextMessage(this, Loca::Get(refusal.TextKey, {{"player", ShownName(result.Username)}}),
            Loca::Get("friend_invite_title"), refusal.Icon, feedback::NotificationButtons{ok}));
}

void FriendInviteManager::AcceptInvite(const FriendRef& inviter)
{
    const auto data = engine::MakeRef<FriendNotificationData>(
        inviter, "friends_invite_title", "friends_invite_message", Icons::FRIENDS);
    const feedback::NotificationButtons buttons{
        {Loca::Get("button_accept_friend"), [this, inviter](auto&) { Accept(inviter->InviteId()); }},
        {Loca::Get("button_decline_friend"),
            [this, inviter](auto&) { Remove(inviter->InviteId(), inviter->State()); },
            NotificationButtonType::Negative}};
    _bus->Publish(feedback::ShowPopupMessage(this, {"StandardNotification", buttons, data}));
}

void FriendInviteManager::Accept(const core::MongoId& inviteId)
{
    const auto answered = [this](const AcceptInviteResult& result) {
        if (!result.Success && result.Reason == State::Amount)
            _bus->Publish(feedback::ShowErrorMessage(this, Loca::Get("friends_your_list_full_text")));
        if (!result.Success && result.Reason == State::Deleted)
            _bus->Publish(feedback::ShowErrorMessage(this, Loca::Get("friends_invite_returned_text")));
        SetCurrentInvites(_currentInvites - 1);
    };
    _service->acceptInvite.Call(answered, {}, inviteId);
}

void FriendInviteManager::DeleteInvite(const FriendRef& other)
{
    const bool isFriend = other->State() == FriendState::Accepted;
    const auto data = engine::MakeRef<FriendNotificationData>(other,
        isFriend ? "friends_delete_accepted_invite_title" : "friends_delete_invite_title",
        isFriend ? "friends_delete_accepted_invite_text" : "friends_delete_invite_message",
        Icons::FRIEND_REMOVE);
    feedback::NotificationButtons buttons;
    if (!isFriend)
        buttons.push_back({Loca::Get("alert_button_ok")});
    buttons.push_back({Loca::Get("alert_button_delete"),
        [this, other](auto&) { Remove(other->InviteId(), other->State()); },
        NotificationButtonType::Negative});
    _bus->Publish(feedback::ShowPopupMessage(this, {"StandardNotification", buttons, data}));
}

void FriendInviteManager::DeclineInvite(const FriendInviteNotificationData& notification)
{
    Remove(notification.InviteId, FriendState::FriendInvited);
}

void FriendInviteManager::Remove(const core::MongoId& inviteId, FriendState state)
{
    const auto answered = [this, state](bool) {
        if (state == FriendState::FriendInvited)
            SetCurrentInvites(_currentInvites - 1);
        _bus->Publish(FriendRemovedMessage{this});
    };
    _service->deleteInvite.Call(answered, {}, inviteId);
}

void FriendInviteManager::GetFriendSuggestions()
{
    _service->getFriendSuggestions.Call(
        [this](auto& suggestions) {
            _bus->Publish(FriendSuggestionsReceivedMessage{this, suggestions});
        },
        [this](auto&) {
            _bus->Publish(FriendListFailedMessage{this, AwaitedList::Suggestions});
        });
}

void FriendInviteManager::SetCurrentInvites(int count)
{
    _currentInvites = std::max(count, 0);
    _bus->Publish(FriendInvitesReceivedMessage{this, _currentInvites});
}

}
