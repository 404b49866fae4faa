#include "model/friends/FriendResults.h"

#include "engine/base/Table.h"

namespace friends {

const engine::Table GetFriendsResult::kTable = engine::Describe<GetFriendsResult>("GetFriendsResult",
    {
        {"offset", &GetFriendsResult::offset},
        {"total", &GetFriendsResult::total},
        {"friend_jobs", &GetFriendsResult::friend_jobs},
        {"data", &GetFriendsResult::data},
    });

const engine::Table FriendSuggestionSettings::kTable =
    engine::Describe<FriendSuggestionSettings>("FriendSuggestionSettings",
        {
            {"avatar_id", &FriendSuggestionSettings::AvatarId},
        });

const engine::Table VOFriendSuggestion::kTable = engine::Describe<VOFriendSuggestion>("VOFriendSuggestion",
    {
        {"_id", &VOFriendSuggestion::Id},
        {"login", &VOFriendSuggestion::Name},
        {"current_level", &VOFriendSuggestion::Level},
        {"settings", &VOFriendSuggestion::Settings},
        {"emblem", &VOFriendSuggestion::Emblem},
    });

const engine::Table VOMessage::kTable = engine::Describe<VOMessage>("VOMessage",
    {
        {"sender", &VOMessage::Sender},
        {"created", &VOMessage::Created},
        {"message", &VOMessage::Message},
    });

const engine::Table ValidateInviteResult::kTable =
    engine::Describe<ValidateInviteResult>("ValidateInviteResult",
        {
            {"Success", &ValidateInviteResult::Success},
            {"IsEmail", &ValidateInviteResult::IsEmail},
            {"Username", &ValidateInviteResult::Username},
            {"State", &ValidateInviteResult::State},
            {"Email", &ValidateInviteResult::Email},
        });

const engine::Table AcceptInviteResult::kTable = engine::Describe<AcceptInviteResult>("AcceptInviteResult",
    {
        {"Success", &AcceptInviteResult::Success},
        {"Reason", &AcceptInviteResult::Reason},
    });

const engine::Table VOFriendGiftList::kTable = engine::Describe<VOFriendGiftList>("VOFriendGiftList",
    {
        {"invite_id", &VOFriendGiftList::InviteId},
        {"user_name", &VOFriendGiftList::UserName},
        {"product_ids", &VOFriendGiftList::ProductIds},
        {"user_product_ids", &VOFriendGiftList::UserProductIds},
    });

const engine::Table PointsToFetch::kTable = engine::Describe<PointsToFetch>("PointsToFetch",
    {
        {"invite_id", &PointsToFetch::InviteId},
        {"received", &PointsToFetch::Received},
        {"collected", &PointsToFetch::Collected},
    });

const engine::Table GetFriendNewsResponse::kTable =
    engine::Describe<GetFriendNewsResponse>("GetFriendNewsResponse",
        {
            {"Points", &GetFriendNewsResponse::Points},
            {"current_invites", &GetFriendNewsResponse::CurrentInvites},
            {"friends_with_messages", &GetFriendNewsResponse::FriendsWithMessages},
            {"received_gifts", &GetFriendNewsResponse::ReceivedGifts},
        });

const engine::Table GetFriendSuggestionsResult::kTable =
    engine::Describe<GetFriendSuggestionsResult>("GetFriendSuggestionsResult",
        {
            {"data", &GetFriendSuggestionsResult::data},
        });

const engine::Table GetMessagesResult::kTable = engine::Describe<GetMessagesResult>("GetMessagesResult",
    {
        {"InboxEnabled", &GetMessagesResult::InboxEnabled},
        {"Offset", &GetMessagesResult::Offset},
        {"Total", &GetMessagesResult::Total},
        {"Data", &GetMessagesResult::Data},
    });

const engine::Table JobDoneResult::kTable = engine::Describe<JobDoneResult>("JobDoneResult",
    {
        {"GrantedPoints", &JobDoneResult::GrantedPoints},
        {"InviteId", &JobDoneResult::InviteId},
    });

}
