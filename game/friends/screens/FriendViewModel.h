/*
 * Declares the view that a list fills through Show and that keeps a copy of its slot for later
 * presses and tooltips. Until the first Show the slot is a closed one without a friend.
 */
#pragma once

#include "club/look/EmblemViewModel.h"
#include "feedback/PriceDisplayConfig.h"
#include "friends/screens/FriendSlot.h"

namespace friends {

// One slot of the list of friends, on styles/FriendSlot. It shows one of its five states.
class FriendViewModel final : public ui::ViewModelBehavior {
public:
    void Show(const FriendSlot& slot, bool hasUnreadMessages = false, bool isChosen = false);
    // The reference points into this view, so its content changes with the next Show; copy it to
    // keep it longer.
    const FriendSlot& Slot() const { return _slot; }

    void OnClick();
    void MessagesClicked();

    static const engine::Table kTable;

private:
    void ShowFriend(const VOFriend& other);
    void ShowInvitation(const VOFriend& other);
    void OnDeletedFriendClicked();
    core::EpochTime FreeAgain() const;

    FriendSlot _slot;
    // Show sets all five on each call, so a reused view keeps nothing of its former state.
    engine::Handle<engine::Object> _emptyState, _inviteState, _occupiedState, _lockedState, _deletedState;
    engine::Handle<engine::Object> _newsIcon, _highlight, _acceptInviteButton, _deleteInviteButton;
    engine::Handle<engine::Label> _name, _level, _inviteName, _inviteInfo, _deletedName, _deletedInfo;
    engine::Handle<engine::Image> _hearts;
    engine::Handle<club::EmblemViewModel> _emblem;
    engine::Handle<feedback::PriceDisplayConfig> _unlockPrice;
    core::EnsuredService<net::IChanges> _changes;
};

}
