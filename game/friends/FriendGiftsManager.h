#pragma once

#include "feedback/popups/PopupPreviewManager.h"
#include "model/friends/FriendResults.h"
#include "model/friends/VOFriendGiftSelection.h"

#include <set>

namespace net {
class IChanges;
}

namespace friends {

// Offers the gifts that friends have sent, and the selections that friend levels have earned. The friends
// manager owns it.
class FriendGiftsManager final : public feedback::IPopupPreviewHandler {
public:
    using GiftLists = std::vector<VOFriendGiftList>;

    FriendGiftsManager(core::Service<core::IMessageBus>, core::Service<net::IChanges>,
        core::Service<feedback::IPopupPreviewManager>);

    void Initialize(); // Forgets all gifts, and shows the selections of the record.
    void FriendNewsReceived(const GetFriendNewsResponse& news);

    // Takes over a selection that the server has in its record too, and shows it.
    void AddNewGiftSelection(const engine::Ref<VOFriendGiftSelection>& selection);
    void ChooseFriendGift(const VOFriendGiftSelection& selection, const core::MongoId& productId);

    void CollectFriendGifts(const GiftLists& gifts); // Passes over the lists that are collected already.
    bool FriendHasGift(const VOFriend& sender) const;
    void CollectGiftsOfFriend(const VOFriend& sender); // Shows them; closing the popup collects them.
    std::vector<feedback::IPopupPreview> GetPreviews() override;

private:
    void ShowSelection(const engine::Ref<VOFriendGiftSelection>& selection);

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::Service<feedback::IPopupPreviewManager> _previews;
    GiftLists _receivedGifts; // those that are not collected yet
    std::set<core::MongoId>
        _known; // all gifts that were ever told, because a tick may tell a collected one again
};

}
