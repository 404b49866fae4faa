#pragma once

#include "club/look/AvatarView.h"
#include "feedback/hints/HintViewModel.h"
#include "friends/screens/FriendMessages.h"

namespace ui {
class ProgressBar;
}

namespace friends {

// How far a friendship has come on the way to its next level.
class FriendLevelBar final : public engine::Component {
public:
    void Show(const VOFriend& other);

    static const engine::Table kTable;

private:
    engine::Handle<ui::ProgressBar> _xpBar;
    engine::Handle<engine::Label> _currentLevel, _targetLevel;
};

// The right side of the friends' window. It shows a friend's profile, the conversation with him, or that
// there is no friend.
class FriendDetails final : public ui::ViewModelBehavior {
public:
    const FriendRef& Friend() const { return _friend; }
    void SetFriend(const FriendRef& other); // Another friend than the shown one begins with his profile.

    void ShowInfos() { ShowPage(false); }
    void ShowMessages() { ShowPage(true); }
    bool LeaveMessages(); // Returns whether they were shown.
    void DeleteFriend();

    static const engine::Table kTable;

private:
    void ShowPage(bool isConversation);
    void UpdateFriendInfos();

    FriendRef _friend;
    std::string _look; // What the figure wears; dressing it is too slow for every refresh.
    engine::Handle<engine::Object> _infos, _noFriendInfo, _visitFriendButton;
    engine::Handle<FriendMessages> _messages;
    engine::Handle<FriendLevelBar> _levelBar;
    engine::Handle<club::AvatarView> _avatarView;
    engine::Handle<feedback::HintViewModel> _hint;
    engine::Handle<engine::Label> _name, _upgrades, _footballers, _level10Footballers, _cups, _stars;
    engine::Handle<ui::ProgressBar> _achievementProgress, _starsProgress;
};

}
