/*
 * Provides independent components for the friends feature: a switch for parts of a screen, two
 * badges with counts, and a bar of friend points with its claim button. The badges and the bar
 * keep no numbers of their own. They read the friends manager or the club anew each time a message
 * tells them that something has changed.
 */
#include "core/Localization.h"
#include "engine/canvas/Control.h"
#include "engine/scene/Object.h"
#include "feedback/tooltips/ToolTipTrigger.h"
#include "friends/FriendNotices.h"
#include "friends/FriendsManager.h"
#include "model/boosters/BoosterChanges.h"
#include "model/friends/FriendChanges.h"
#include "model/friends/FriendsSwitch.h"
#include "net/Changes.h"
#include "net/ClubChangedMessage.h"
#include "ui/Pieces.h"
#include "ui/widgets/NewIndicator.h"
#include "ui/widgets/ProgressBar.h"

// The small components by which any screen can show something of the friends.
namespace friends {
namespace {

// Shows those parts of a screen that only a game with friends has. They are inactive in the prefab.
class WithFriends final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Enabled() override
    {
        // Runs each time the component is enabled and sets the parts either way, so they follow
        // the switch and not their state in the prefab.
        for (const auto& part : _parts)
            part->SetActive(IsSwitchedOn);
    }

    std::vector<engine::Handle<engine::Object>> _parts;
};

const engine::Table WithFriends::kTable =
    engine::Describe<WithFriends, engine::Component>("WithFriends", {{"Parts", &WithFriends::_parts}});

// A badge with the number of invitations that wait for an answer.
class FriendInviteInfo : public ui::NewIndicator {
public:
    static const engine::Table kTable;

protected:
    void Init() override
    {
        NewIndicator::Init();
        On<FriendInvitesReceivedMessage>([this](auto&) { Refresh(); });
    }

    // Without a ready manager the count is 0. A later FriendInvitesReceivedMessage triggers a new
    // count.
    int CountNew() const override { return _manager.Ensured() ? _manager->Invites().CurrentInvites() : 0; }

    core::EnsuredService<IFriendsManager> _manager;
};

const engine::Table FriendInviteInfo::kTable =
    engine::Describe<FriendInviteInfo, ui::NewIndicator>("FriendInviteInfo");

// The same, which also counts the friends whose messages are unread.
class FriendUIInfos final : public FriendInviteInfo {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        // The base call also brings the subscription to received invitations, so this badge
        // refreshes on both messages.
        FriendInviteInfo::Init();
        On<UnreadMessagesCountChangedMessage>([this](auto&) { Refresh(); });
    }

    int CountNew() const override
    {
        // Readiness is checked here again because the second count uses the manager directly. With
        // 2 invitations and 3 friends who have unread messages the badge shows 5.
        return _manager.Ensured()
            ? FriendInviteInfo::CountNew() + _manager->Messages().CountFriendsWithMessages()
            : 0;
    }
};

const engine::Table FriendUIInfos::kTable =
    engine::Describe<FriendUIInfos, FriendInviteInfo>("FriendUIInfos");

// The friend points on their way to the friend pack, and the button that claims it.
class FriendBoosterViewModel final : public ui::ViewModelBehavior, public feedback::ITextToolTipProvider {
public:
    void OnClaimBooster() { ClaimFriendBooster(); }

    std::string ToolTipTitle() const override { return {}; }
    std::string ToolTipText() const override
    {
        // The missing amount is taken when the tooltip is asked for: with a price of 100 and 70
        // points it is 30.
        return core::Loca::Get("tt_friend_booster_button", {{"missing_amount", Price() - Points()}});
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<net::ClubChangedMessage>([this](auto&) { UpdateFriendsHelpedBar(); });
        // The first drawing does not wait for a change of the club, which may come much later or
        // not at all.
        UpdateFriendsHelpedBar();
    }

    int64_t Points() const { return economy::BalanceOf(_changes->Club(), economy::Currency::Friend_point); }
    // A request made only for this purpose tells the price, so bar, tooltip and button use one
    // source. Just the first part of the price is counted.
    int64_t Price() const { return ClaimBoosterRequest().Price(_changes->Club()).First().Amount; }

    void UpdateFriendsHelpedBar()
    {
        ui::SetAmount(_friendsHelpedBar, Points(), Price());
        _points->SetText(ui::Fraction(Points(), Price()));
        // The button works with enough points, or when the club already owns a friend booster.
        // With 70 of 100 points and one booster in stock it can be pressed, although the bar is
        // not full.
        _claimBoosterButton->SetInteractable(
            Points() >= Price() || boosters::GetBoosterAmount(_changes->Club(), FRIEND_BOOSTER_ID) > 0);
    }

    engine::Handle<ui::ProgressBar> _friendsHelpedBar;
    engine::Handle<engine::Label> _points;
    engine::Handle<engine::Button> _claimBoosterButton;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table FriendBoosterViewModel::kTable =
    engine::Describe<FriendBoosterViewModel, ui::ViewModelBehavior>("FriendBoosterViewModel",
        {
            {"FriendsHelpedBar", &FriendBoosterViewModel::_friendsHelpedBar},
            {"Points", &FriendBoosterViewModel::_points},
            {"ClaimBoosterButton", &FriendBoosterViewModel::_claimBoosterButton},
        },
        {{"OnClaimBooster", &FriendBoosterViewModel::OnClaimBooster}});

}
}
