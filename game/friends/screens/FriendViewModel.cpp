/*
 * Draws one cell of the friends list and reacts to presses on it. Show stores the slot, switches
 * on the one part that fits its state and fills only that part's texts. Presses go to the nearest
 * IFriendRequests above, except on a deleted friend, for whom the view itself publishes a notice
 * with the remaining time. The tooltip for the hearts reads the stored slot whenever it is asked,
 * so it follows each new Show.
 */
#include "friends/screens/FriendViewModel.h"

#include "core/DateUtils.h"
#include "core/Localization.h"
#include "engine/scene/Object.h"
#include "feedback/tooltips/ToolTipTrigger.h"
#include "friends/FriendNotificationData.h"
#include "model/friends/FriendChanges.h"
#include "net/Changes.h"
#include "ui/Pieces.h"

namespace friends {
namespace {

using core::Loca;

// An unset time gives an empty text instead of a date.
std::string DayOf(const core::EpochTime& time)
{
    return time ? core::DateUtils::DateOnlyString(time.DateTime()) : "";
}

// One heart is grey until the player has helped today, the other until the friend has.
const char* HeartsOf(const VOFriend& other)
{
    // The left heart stands for the player and the right one for the friend. If only the friend
    // has helped, the result is 2_hearts_l_grey; if only the player has, it is 2_hearts_r_grey.
    const bool hasHelped = other.Relation.HelpedFriend(other.Id);
    if (other.Relation.FriendHelped(other.Id))
        return hasHelped ? "2_hearts_pink" : "2_hearts_l_grey";
    return hasHelped ? "2_hearts_r_grey" : "2_hearts_grey";
}

// Says above the hearts of a slot when the friend has helped last.
class FriendHelpInfoTooltip final : public engine::Component, public feedback::ITextToolTipProvider {
public:
    std::string ToolTipTitle() const override
    {
        const FriendRef& other = _view->Slot().Friend;
        // Open and closed slots have no friend, so there is nobody to name.
        if (!other)
            return {};
        const core::EpochTime helped = other->Relation.FriendHelpedDate(other->Id);
        return Loca::Get(helped ? "tooltip_friend_info" : "tooltip_friend_info_not_helped",
            {{"friendName", ShownName(other->Name)}, {"helpDate", DayOf(helped)}});
    }
    std::string ToolTipText() const override { return Loca::Get("tooltip_friend_info_text"); }

    static const engine::Table kTable;

private:
    engine::Handle<FriendViewModel> _view;
};

const engine::Table FriendHelpInfoTooltip::kTable =
    engine::Describe<FriendHelpInfoTooltip, engine::Component>(
        "FriendHelpInfoTooltip", {{"FriendViewModel", &FriendHelpInfoTooltip::_view}});

}

const engine::Table FriendViewModel::kTable =
    engine::Describe<FriendViewModel, ui::ViewModelBehavior>("FriendViewModel",
        {
            {"EmptyState", &FriendViewModel::_emptyState},
            {"InviteState", &FriendViewModel::_inviteState},
            {"OccupiedState", &FriendViewModel::_occupiedState},
            {"LockedState", &FriendViewModel::_lockedState},
            {"DeletedState", &FriendViewModel::_deletedState},
            {"NewsIcon", &FriendViewModel::_newsIcon},
            {"Highlight", &FriendViewModel::_highlight},
            {"AcceptInviteButton", &FriendViewModel::_acceptInviteButton},
            {"DeleteInviteButton", &FriendViewModel::_deleteInviteButton},
            {"Name", &FriendViewModel::_name},
            {"Level", &FriendViewModel::_level},
            {"InviteName", &FriendViewModel::_inviteName},
            {"InviteInfo", &FriendViewModel::_inviteInfo},
            {"DeletedName", &FriendViewModel::_deletedName},
            {"DeletedInfo", &FriendViewModel::_deletedInfo},
            {"Hearts", &FriendViewModel::_hearts},
            {"Emblem", &FriendViewModel::_emblem},
            {"UnlockPrice", &FriendViewModel::_unlockPrice},
        },
        {{"OnClick", &FriendViewModel::OnClick}, {"MessagesClicked", &FriendViewModel::MessagesClicked}});

void FriendViewModel::Show(const FriendSlot& slot, bool hasUnreadMessages, bool isChosen)
{
    // The slot is stored before anything is drawn, because FreeAgain reads it further down.
    _slot = slot;
    const bool isFilled = slot.State == FriendSlotState::Filled;
    // A filled slot may hold a friend or an invitation; only the state Accepted counts as a
    // friend. The friend is looked at only after isFilled, since other slots may have none.
    const bool isFriend = isFilled && slot.Friend->State() == FriendState::Accepted;
    _emptyState->SetActive(slot.State == FriendSlotState::Open);
    _lockedState->SetActive(slot.State == FriendSlotState::Closed);
    _deletedState->SetActive(slot.State == FriendSlotState::Deleted);
    _occupiedState->SetActive(isFriend);
    _inviteState->SetActive(isFilled && !isFriend);
    _newsIcon->SetActive(hasUnreadMessages);
    _highlight->SetActive(isChosen);
    // An open slot needs no branch, as it has no text or price to fill in.
    if (isFriend) {
        ShowFriend(*slot.Friend);
    } else if (isFilled) {
        ShowInvitation(*slot.Friend);
    } else if (slot.State == FriendSlotState::Deleted) {
        _deletedName->SetText(ShownName(slot.Friend->Name));
        _deletedInfo->SetText(
            Loca::Get("friend_request_friend_deleted", {{"delete_date", DayOf(FreeAgain())}}));
    } else if (slot.State == FriendSlotState::Closed) {
        // The price comes from the club's current buy option and not from the slot, so closed
        // slots drawn for the same club state show the same one.
        _unlockPrice->SetPrice(
            economy::GetBuyOption(_changes->Club(), ExtendMaxFriendSlotsCommand::BUY_OPTION));
    }
}

void FriendViewModel::ShowFriend(const VOFriend& other)
{
    _name->SetText(ShownName(other.Name));
    _level->SetText(Loca::Get("friend_club_level", {{"level", other.Level}}));
    _emblem->SetEmblem(other.Emblem);
    ui::SetIcon(_hearts, HeartsOf(other));
}

void FriendViewModel::ShowInvitation(const VOFriend& other)
{
    // Whatever is not UserInvited is treated as an invitation from the other side. The player can
    // withdraw his own but accept only a foreign one, so just one of the two buttons is active.
    const bool isOwn = other.State() == FriendState::UserInvited;
    _inviteName->SetText(ShownName(other.Name));
    _inviteInfo->SetText(Loca::Get(isOwn ? "friend_request_user_invited" : "friend_request_friend_invited",
        {{"invite_date", DayOf(other.Relation.Created)}}));
    _deleteInviteButton->SetActive(isOwn);
    _acceptInviteButton->SetActive(!isOwn);
}

void FriendViewModel::OnClick()
{
    // A deleted friend is handled here and the window hears nothing of the press. For other
    // states, a view without such a window above it ignores the press.
    if (_slot.State == FriendSlotState::Deleted)
        OnDeletedFriendClicked();
    else if (IFriendRequests* const window = GetObject().GetAbove<IFriendRequests>())
        window->OnSlotClicked(FriendSlot(_slot)); // The window may fill this view anew.
}

void FriendViewModel::MessagesClicked()
{
    if (IFriendRequests* const window = GetObject().GetAbove<IFriendRequests>())
        window->ShowMessages(FriendRef(_slot.Friend));
}

void FriendViewModel::OnDeletedFriendClicked()
{
    // The time left is worked out at the press, so it can be shorter than when the slot was drawn.
    const std::string left =
        core::DateUtils::timeSpanString(static_cast<double>(FreeAgain().GetRemainingSeconds()));
    _bus->Publish(
        feedback::ShowTextMessage(this, Loca::Get("popup_friend_deleted_content", {{"unlockTime", left}}),
            Loca::Get("popup_friend_deleted_title"), "icon_info", feedback::NotificationButtons()));
}

// Needs a slot with a friend, so it is called only for the state Deleted. It adds the same
// kSecondsToFreeSlot that MakeFriendSlots compares with, so the time shown agrees with the moment
// the slot counts as open. With an end at 1000 and a wait of 600 seconds, the result would be
// 1600.
core::EpochTime FriendViewModel::FreeAgain() const
{
    return core::EpochTime(_slot.Friend->Relation.Deleted.ToLong() + kSecondsToFreeSlot);
}

}
