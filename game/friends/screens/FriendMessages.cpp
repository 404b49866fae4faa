/*
 * Shows the conversation with one friend and sends what the player types. SetFriend chooses the
 * partner, Init then subscribes to the answers and asks for the messages, and each received list
 * replaces the whole display. A sent text is held in _sending until its answer arrives, which
 * blocks a second sending and tells OnSent what to remove from the field. After the answer the
 * messages are requested again, so a new bubble comes from the manager's list and not from the
 * field.
 */
#include "friends/screens/FriendMessages.h"

#include "core/DateUtils.h"
#include "core/Localization.h"
#include "engine/base/Calendar.h"
#include "friends/FriendNotificationData.h"

#include <utility>

namespace friends {
namespace {

// One message as a bubble, below its date if it is the first of its day.
class FriendMessageViewModel final : public engine::Component {
public:
    void Refresh(const VOMessage& message, bool isFriend, bool showDate)
    {
        // Both bubbles are switched on each call, because the view may have shown a message of the
        // other side before.
        _friendBubble->SetActive(isFriend);
        _ownBubble->SetActive(!isFriend);
        (isFriend ? _friendText : _ownText)->SetText(engine::WithoutMarkup(message.Message));
        _date->GetObject().SetActive(showDate);
        _date->SetText(core::DateUtils::DateOnlyString(message.Created.DateTime()));
    }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Object> _friendBubble, _ownBubble;
    engine::Handle<engine::Label> _friendText, _ownText, _date;
};

const engine::Table FriendMessageViewModel::kTable =
    engine::Describe<FriendMessageViewModel, engine::Component>("FriendMessageViewModel",
        {
            {"FriendBubble", &FriendMessageViewModel::_friendBubble},
            {"OwnBubble", &FriendMessageViewModel::_ownBubble},
            {"FriendText", &FriendMessageViewModel::_friendText},
            {"OwnText", &FriendMessageViewModel::_ownText},
            {"Date", &FriendMessageViewModel::_date},
        });

// Returns month and day as the player's calendar has them.
std::pair<int, int> DayOfYear(const VOMessage& message)
{
    // The local calendar decides where a day ends, so two messages around the player's midnight
    // get separate dates even if they share a day elsewhere.
    const engine::CalendarTime date = engine::ToLocal(message.Created.DateTime().UnixMilliseconds);
    return {date.Month, date.Day};
}

}

const engine::Table FriendMessages::kTable =
    engine::Describe<FriendMessages, ui::ViewModelBehavior>("FriendMessages",
        {
            {"MessagesList", &FriendMessages::_messagesList},
            {"MessagesContainer", &FriendMessages::_messagesContainer},
            {"Input", &FriendMessages::_input},
            {"Name", &FriendMessages::_name},
            {"Note", &FriendMessages::_note},
        },
        {{"SendInput", &FriendMessages::SendInput}});

void FriendMessages::SetFriend(const FriendRef& partner)
{
    // An unfinished text is kept only when the same friend is set again, so it cannot end up in a
    // conversation with somebody else.
    if (!partner || !_friend || partner->Id != _friend->Id)
        _input->SetText("");
    _friend = partner;
}

void FriendMessages::Init()
{
    ViewModelBehavior::Init();
    if (!_friend)
        return;
    // Messages about other conversations are ignored by comparing invite ids. The filter reads
    // _friend when a message arrives, so _friend must not become null while the view listens.
    const auto isOurs = [this](auto& message) { return message.InviteId == _friend->InviteId(); };
    On<FriendMessagesReceivedMessage>([this](auto& message) { ShowMessages(message.Messages); }, isOurs);
    On<FriendMessageCreatedMessage>([this](auto& message) { OnSent(message.Result); }, isOurs);
    On<FriendListFailedMessage>([this](auto&) { ShowNote("generic_connection_error_action"); },
        [](auto& message) { return message.List == AwaitedList::Messages; });
    On<UnreadMessagesCountChangedMessage>([this](auto&) {
        if (_manager->Messages().FriendHasUnreadMessages(*_friend))
            _manager->Messages().GetMessages(*_friend);
    });
    _sending.clear();
    _name->SetText(ShownName(_friend->Name));
    // ShowMessages with an empty list puts up the note for no messages, so the waiting note has to
    // follow it.
    ShowMessages({});
    ShowNote("friends_waiting");
    _manager->Messages().GetMessages(*_friend);
    _input->Select();
}

void FriendMessages::ShowMessages(const std::vector<VOMessage>& messages)
{
    // The pair starts as 0, 0, which is no real date, so the first message shows its date. For
    // messages of May 3, May 3 and May 4, the first and the third show one.
    std::pair<int, int> lastDay;
    _messagesList->Show<FriendMessageViewModel>(messages, [&](auto& view, const VOMessage& message) {
        const std::pair<int, int> day = DayOfYear(message);
        view.Refresh(message, message.Sender == _friend->Id, day != lastDay);
        lastDay = day;
    });
    ShowNote(messages.empty() ? "friend_messages_none" : nullptr);
    StartRoutine(ScrollToEnd());
}

void FriendMessages::ShowNote(const char* key)
{
    _note->GetObject().SetActive(key != nullptr);
    _note->SetText(key ? core::Loca::Get(key) : "");
}

engine::Routine FriendMessages::ScrollToEnd()
{
    // The jump waits for the end of the frame, so that Reach is not read directly after the list
    // was filled.
    co_await engine::EndOfFrame();
    _messagesContainer->JumpTo(_messagesContainer->Reach());
}

void FriendMessages::SendInput()
{
    if (_input->Text().empty() || !_sending.empty())
        return;
    _sending = _input->Text();
    _manager->Messages().SendMessage(*_friend, _sending);
    _input->Select();
}

// A refused text stays in the field, and so does what the player has typed since he sent it.
void FriendMessages::OnSent(FriendMessageResult result)
{
    const std::string sent = std::exchange(_sending, {});
    // Only the sent part is cut off: if "Hello" was sent and the field now holds "Hello you", "
    // you" remains. If the player has changed the beginning, the field is left alone.
    if (result == FriendMessageResult::MESSAGE_RESULT_SUCCESS && _input->Text().starts_with(sent))
        _input->SetText(_input->Text().substr(sent.size()));
    _manager->Messages().GetMessages(*_friend);
}

}
