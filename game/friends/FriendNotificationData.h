#pragma once

#include "comeback/news/BackendNotification.h"
#include "model/friends/FriendResults.h"
#include "model/friends/VOFriendGiftSelection.h"

namespace friends {

// Returns another club's name as a label may show it. A deleted club has none, and gets a word in its place.
std::string ShownName(const std::string& name);

struct FriendLevelUpNotificationData : feedback::BaseNotificationData { };

// A question about a friend or an invitation. Its text gets the tokens "user" and "date".
struct FriendNotificationData : feedback::StandardNotificationData {
    FriendNotificationData(
        const FriendRef& about, const char* titleKey, const char* textKey, const char* icon);

    FriendRef Friend;
};

// An invitation that the server tells as a notification. Ours tells them with the tick instead.
struct FriendInviteNotificationData : comeback::BackendNotificationData {
    core::MongoId InviteId;
};

struct ChooseFriendGiftNotificationData : feedback::BaseNotificationData {
    bool Equals(const BaseNotificationData& other) const override;

    engine::Ref<VOFriendGiftSelection> Selection;
};

struct FriendGiftsReceivedNotificationData : feedback::BaseNotificationData {
    std::vector<VOFriendGiftList> Gifts;
};

}
