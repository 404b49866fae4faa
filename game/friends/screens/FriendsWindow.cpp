#include "app/account/UserManager.h"
#include "core/Localization.h"
#include "feedback/Icons.h"
#include "friends/FriendNotificationData.h"
#include "friends/screens/FriendDetails.h"
#include "friends/screens/FriendViewModel.h"
#include "friends/screens/FriendsWindowAction.h"
#include "model/app/AccountChanges.h"
#include "ui/Destinations.h"
#include "ui/lists/SwipeList.h"

#include <algorithm>
#include <utility>

namespace friends {
namespace {

using core::Loca;

// The slots of the club's friends on the left, and the chosen friend on the right.
class FriendsWindow final : public ui::WindowFor<FriendsWindowAction>, public IFriendRequests {
public:
    void OnSlotClicked(const FriendSlot& slot) override
    {
        if (slot.State == FriendSlotState::Open)
            OnEmptySlotClicked();
        else if (slot.State == FriendSlotState::Closed)
            _manager->ExtendFriendSlots();
        else if (slot.Friend->State() == FriendState::FriendInvited)
            _manager->Invites().AcceptInvite(slot.Friend);
        else if (slot.Friend->State() == FriendState::UserInvited)
            _manager->Invites().DeleteInvite(slot.Friend);
        else
            Choose(slot.Friend);
    }

    void ShowMessages(const FriendRef& partner) override
    {
        Choose(partner);
        _details->ShowMessages();
    }

    // The invite manager asks once more.
    void OnRemoveClicked(const FriendRef& other) override
    {
        const auto data =
            engine::MakeRef<FriendNotificationData>(other, "friend_delete_friend_notification_title",
                "friend_delete_friend_notification_text", feedback::Icons::FRIEND_INVITE);
        const auto confirmed = [manager = _manager, other](auto&) { manager->Invites().DeleteInvite(other); };
        const feedback::NotificationButtons buttons{{Loca::Get("alert_button_yes"), confirmed},
            {Loca::Get("alert_button_no"), {}, feedback::NotificationButtonType::Primary}};
        _bus->Publish(feedback::ShowPopupMessage(this, {"StandardNotification", buttons, data}));
    }

    void OnEmptySlotClicked()
    {
        if (_manager.Ensured())
            _manager->Invites().OpenFriendInvite();
    }

    // The way back leads from the messages to the friend's profile first.
    bool GoBack() override { return _details->LeaveMessages(); }

    void OnCompleteAllJobs() { _manager->HelpAllFriends(); }
    void ShowShop() { ui::OpenWindow(*_bus.Service(), "ShopWindow"); }

    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        _details->SetFriend({});
        _handleAllFriends->SetInteractable(false);
        _slots->Show<FriendViewModel>(std::vector<FriendSlot>(), [](auto&, auto&) {});
        const bool areSwitchedOn = _manager.Ensured() && _manager->HasServerFriends();
        _details->GetObject().SetActive(areSwitchedOn);
        if (!areSwitchedOn) {
            ShowWaiting("friend_invite_friend_feature_disabled");
            return;
        }
        On<FriendsChangedMessage>([this](auto& message) { OnFriendsChanged(message.Friends); });
        On<FriendRemovedMessage>([this](auto&) { RefreshFriends(); });
        On<FriendInvitedMessage>([this](auto&) { RefreshFriends(); });
        On<FriendInvitesReceivedMessage>([this](auto&) { _manager->RefreshFriends(); }); // with each tick
        On<UnreadMessagesCountChangedMessage>([this](auto&) { _slots->Refresh(); });
        On<FriendListFailedMessage>([this](auto&) { ShowWaiting("generic_connection_error_action"); },
            [](auto& message) { return message.List == AwaitedList::Friends; });
        // The server may have refused the name, by which other clubs find this one.
        On<app::UserNameChangedMessage>([this](auto&) { _userManager->EnsureName(*this); });
        RefreshFriends();
        _userManager->EnsureName(*this);
    }

    void RefreshFriends()
    {
        ShowWaiting("friends_waiting");
        _manager->RefreshFriends();
    }

    void ShowWaiting(const char* key)
    {
        _waitingForServer->SetActive(true);
        _waitingText->SetText(Loca::Get(key));
    }

    void OnFriendsChanged(FriendList friends)
    {
        _waitingForServer->SetActive(false);
        _handleAllFriends->SetInteractable(
            std::ranges::any_of(friends, [](auto& other) { return other->AwaitsHelp(); }));
        const auto fill = [this](FriendViewModel& view, const FriendSlot& slot) {
            const FriendRef& chosen = _details->Friend();
            view.Show(slot, slot.Friend && _manager->Messages().FriendHasUnreadMessages(*slot.Friend),
                slot.Friend && chosen && slot.Friend->InviteId() == chosen->InviteId());
        };
        _slots->Show<FriendViewModel>(
            MakeFriendSlots(friends, _manager->MaxFriendSlots()), fill, ui::ListPlace::Keep);

        // Keeps the accepted friends, in the order of their slots.
        std::erase_if(friends, [](auto& other) { return other->State() != FriendState::Accepted; });
        const engine::Ref<FriendsWindowAction> action = std::exchange(_windowAction, {});
        const FriendRef wanted =
            action && action->SelectedFriend ? action->SelectedFriend : _details->Friend();
        const FriendRef found = wanted ? core::FindById(friends, wanted->Id) : FriendRef();
        Choose(found || friends.empty() ? found : friends.front());
        if (action && found)
            _slots->JumpToItem(static_cast<int>(std::ranges::find(friends, found) - friends.begin()));
        if (action && action->ShowMessages)
            _details->ShowMessages();
    }

    void Choose(const FriendRef& other)
    {
        _details->SetFriend(other);
        _slots->Refresh();
    }

    engine::Handle<ui::SwipeListConfig> _slots;
    engine::Handle<engine::Object> _waitingForServer;
    engine::Handle<engine::Label> _waitingText;
    engine::Handle<FriendDetails> _details;
    engine::Handle<engine::Button> _handleAllFriends;
    core::EnsuredService<IFriendsManager> _manager;
    core::EnsuredService<app::IUserManager> _userManager;
};

const engine::Table FriendsWindow::kTable = engine::Describe<FriendsWindow, ui::BaseWindow>("FriendsWindow",
    {
        {"SwipeListConfig", &FriendsWindow::_slots},
        {"WaitingForServer", &FriendsWindow::_waitingForServer},
        {"WaitingText", &FriendsWindow::_waitingText},
        {"Details", &FriendsWindow::_details},
        {"HandleAllFriends", &FriendsWindow::_handleAllFriends},
    },
    {
        {"OnEmptySlotClicked", &FriendsWindow::OnEmptySlotClicked},
        {"OnCompleteAllJobs", &FriendsWindow::OnCompleteAllJobs},
        {"ShowShop", &FriendsWindow::ShowShop},
    });

}
}
