#pragma once

#include "engine/canvas/ScrollView.h"
#include "engine/canvas/TextInput.h"
#include "friends/FriendNotices.h"
#include "friends/FriendsManager.h"
#include "ui/ViewModelBehavior.h"
#include "ui/lists/ListProvider.h"

namespace friends {

// The conversation with one friend, and the line in which the player writes to him.
class FriendMessages final : public ui::ViewModelBehavior {
public:
    void SetFriend(const FriendRef& partner); // Call it while the view is hidden, unless he is the same.
    void SendInput();

    static const engine::Table kTable;

private:
    void Init() override;
    void ShowMessages(const std::vector<VOMessage>& messages);
    void ShowNote(const char* key);
    void OnSent(FriendMessageResult result);
    engine::Routine ScrollToEnd();

    FriendRef _friend;
    std::string _sending; // the text whose answer is missing
    engine::Handle<ui::ListConfig> _messagesList;
    engine::Handle<engine::ScrollView> _messagesContainer;
    engine::Handle<engine::TextInput> _input;
    engine::Handle<engine::Label> _name, _note;
    core::EnsuredService<IFriendsManager> _manager;
};

}
