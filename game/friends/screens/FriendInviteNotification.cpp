/*
 * Lets the player invite another club, either by a typed name or by a press on one of the
 * suggested clubs. Opening the dialog requests suggestions, and the answer or a failure comes back
 * later as a message that fills the list or changes the text in its place. A pressed suggestion
 * sends its club id upwards under the name InviteFriend. Both ways end in the invites part of the
 * friends manager and close the dialog without waiting for a result.
 */
#include "club/look/EmblemViewModel.h"
#include "core/Localization.h"
#include "engine/canvas/TextInput.h"
#include "feedback/hints/HintViewModel.h"
#include "friends/FriendNotices.h"
#include "friends/FriendNotificationData.h"
#include "friends/FriendsManager.h"
#include "ui/lists/SwipeList.h"

namespace friends {
namespace {

using core::Loca;

// A club that the server suggests. A press invites it.
class FriendSuggestionViewModel final : public engine::Component {
public:
    void Show(const VOFriendSuggestion& suggestion)
    {
        _clubId = suggestion.Id;
        _friendName->SetText(ShownName(suggestion.Name));
        _friendLevel->SetText(Loca::Get("friend_club_level", {{"level", suggestion.Level}}));
        _emblem->SetEmblem(suggestion.Emblem);
    }

    // The name must stay equal to the InviteFriend key in the table of the dialog, which takes the
    // id as its argument.
    void OnClick() { GetObject().SendUpwards("InviteFriend", _clubId); }

    static const engine::Table kTable;

private:
    core::MongoId _clubId;
    engine::Handle<engine::Label> _friendName, _friendLevel;
    engine::Handle<club::EmblemViewModel> _emblem;
};

const engine::Table FriendSuggestionViewModel::kTable =
    engine::Describe<FriendSuggestionViewModel, engine::Component>("FriendSuggestionViewModel",
        {
            {"FriendName", &FriendSuggestionViewModel::_friendName},
            {"FriendLevel", &FriendSuggestionViewModel::_friendLevel},
            {"Emblem", &FriendSuggestionViewModel::_emblem},
        },
        {{"OnClick", &FriendSuggestionViewModel::OnClick}});

// Invites the club whose name the player types, or one that he picks.
class FriendInviteNotification final
    : public feedback::AbstractNotification<feedback::StandardNotificationData> {
public:
    void InviteUserFriend()
    {
        // With an empty field nothing is sent and the dialog stays open, so the player can still
        // type a name or pick a club.
        if (!IsOpen() || _inputField->Text().empty())
            return;
        _manager->Invites().CreateInvite(_inputField->Text());
        Close();
    }

    void InviteFriend(const core::MongoId& clubId)
    {
        if (!IsOpen())
            return;
        _manager->Invites().CreateInviteById(clubId);
        Close();
    }

    static const engine::Table kTable;

private:
    void ProcessData(const feedback::StandardNotificationData&) override
    {
        _inputField->SetText("");
        _hint->Show(feedback::HintConfig::Of("friend_invite_notification_hint"));
    }

    void Init() override
    {
        BaseNotification::Init();
        // The waiting text comes first and the request last. The handlers are in place before the
        // request goes out, so even an immediate answer is not missed, and the waiting text cannot
        // overwrite it.
        ShowSuggestions({}, "friend_invite_waiting_for_suggestions");
        On<FriendSuggestionsReceivedMessage>([this](auto& message) {
            ShowSuggestions(message.Suggestions, "popup_no_friend_suggestions_found_content");
        });
        // The same message reports failures of other lists too, such as the messages of a
        // conversation, so the filter lets through only the one for suggestions. Typing a name
        // still works after such a failure.
        On<FriendListFailedMessage>([this](auto&) { ShowSuggestions({}, "generic_connection_error_action"); },
            [](auto& message) { return message.List == AwaitedList::Suggestions; });
        _manager->Invites().GetFriendSuggestions();
    }

    void LateInit() override
    {
        BaseNotification::LateInit();
        _inputField->Select();
    }

    void ShowSuggestions(const std::vector<VOFriendSuggestion>& suggestions, const char* keyForNone)
    {
        // The text is set on each call but seen only when the list is empty. With 3 suggestions
        // the label is hidden; with none it shows the reason that the caller gave: waiting,
        // nothing found or a failed connection.
        _suggestionsInfo->SetText(Loca::Get(keyForNone));
        _suggestionsInfo->GetObject().SetActive(suggestions.empty());
        _suggestions->Show<FriendSuggestionViewModel>(
            suggestions, [](auto& view, auto& club) { view.Show(club); });
    }

    engine::Handle<engine::TextInput> _inputField;
    engine::Handle<engine::Label> _suggestionsInfo;
    engine::Handle<feedback::HintViewModel> _hint;
    engine::Handle<ui::SwipeListConfig> _suggestions;
    core::EnsuredService<IFriendsManager> _manager;
};

const engine::Table FriendInviteNotification::kTable =
    engine::Describe<FriendInviteNotification, feedback::BaseNotification>("FriendInviteNotification",
        {
            {"InputField", &FriendInviteNotification::_inputField},
            {"SuggestionsInfo", &FriendInviteNotification::_suggestionsInfo},
            {"Hint", &FriendInviteNotification::_hint},
            {"SwipeListConfig", &FriendInviteNotification::_suggestions},
        },
        {
            {"InviteUserFriend", &FriendInviteNotification::InviteUserFriend},
            {"InviteFriend", &FriendInviteNotification::InviteFriend},
        });

}
}
