#include "friends/FriendMessagesManager.h"

#include "core/Localization.h"
#include "feedback/popups/PopupMessages.h"
#include "friends/FriendNotices.h"

#include <algorithm>

namespace friends {
namespace {

const char* RefusalKeyOf(FriendMessageResult result)
{
    switch (result) {
    case FriendMessageResult::MESSAGE_RESULT_ERROR_SPAM:
        return "popup_content_message_result_error_spam";
    case FriendMessageResult::MESSAGE_RESULT_ERROR_DOUBLE:
        return "popup_content_message_result_error_double";
    default:
        return "popup_content_message_result_error_other";
    }
}

}

FriendMessagesManager::FriendMessagesManager(
    core::Service<FriendsService> service, core::Service<core::IMessageBus> bus)
    : _service(service)
    , _bus(bus)
{
}

void FriendMessagesManager::SendMessage(const VOFriend& receiver, const std::string& text)
{
    const auto answered = [this, id = receiver.InviteId()](FriendMessageResult result) {
        if (result != FriendMessageResult::MESSAGE_RESULT_SUCCESS)
            _bus->Publish(feedback::ShowTextMessage(this, core::Loca::Get(RefusalKeyOf(result)),
                core::Loca::Get("popup_title_message_result_error"), ""));
        _bus->Publish(FriendMessageCreatedMessage{this, result, id});
    };
    _service->sendMessage.Call(answered, {}, receiver.InviteId(), text);
}

void FriendMessagesManager::GetMessages(const VOFriend& partner)
{
    _service->getMessages.Call(
        [this, id = partner.InviteId()](auto& messages) {
            _bus->Publish(FriendMessagesReceivedMessage{this, messages, id});
        },
        [this](auto&) {
            _bus->Publish(FriendListFailedMessage{this, AwaitedList::Messages});
        },
        partner.InviteId());
    std::erase(_friendsWithMessages, partner.Id);
    _bus->Publish(UnreadMessagesCountChangedMessage{this, CountFriendsWithMessages()});
}

bool FriendMessagesManager::FriendHasUnreadMessages(const VOFriend& partner) const
{
    return std::ranges::count(_friendsWithMessages, partner.Id) > 0;
}

void FriendMessagesManager::FriendNewsReceived(const GetFriendNewsResponse& news)
{
    _friendsWithMessages = news.FriendsWithMessages;
    _bus->Publish(UnreadMessagesCountChangedMessage{this, CountFriendsWithMessages()});
}

}
