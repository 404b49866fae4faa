#include "friends/FriendsManager.h"

#include "boosters/BoosterManager.h"
#include "core/InitializableService.h"
#include "core/Localization.h"
#include "economy/PaymentManager.h"
#include "feedback/Icons.h"
#include "friends/FriendNotices.h"
#include "friends/FriendNotificationData.h"
#include "model/boosters/BoosterChanges.h"
#include "model/friends/FriendChanges.h"
#include "model/park/ParkChanges.h"

#include <algorithm>
#include <map>

namespace friends {
namespace {

using core::Loca;

class FriendsManager final : public IFriendsManager, public core::InitializableService {
public:
    FriendsManager(core::Service<FriendsService> service, core::Service<core::IMessageBus> bus,
        core::Service<net::IChanges> changes, core::Service<economy::IPaymentManager> payment,
        core::Service<feedback::IPopupPreviewManager> previews)
        : _service(service)
        , _bus(bus)
        , _changes(changes)
        , _payment(payment)
        , _invites(service, bus, *this)
        , _messages(service, bus)
        , _gifts(bus, changes, previews)
    {
    }

    int PriorityNum() const override { return 9; }

    bool HasServerFriends() const override { return _hasServerFriends; }

    FriendInviteManager& Invites() override { return _invites; }
    FriendMessagesManager& Messages() override { return _messages; }
    FriendGiftsManager& Gifts() override { return _gifts; }

    const FriendList& Friends() const override { return _friends; }
    void RefreshFriends() override { _service->getFriends.Send(MaxFriendSlots(), 0); }
    int CurrentFriendCount() const override { return _total; }
    int MaxFriendSlots() const override { return _changes->Club().User->MaxFriendSlots; }

    void HelpAllFriends() override
    {
        CompleteAllFriendJobsRequestCommand help;
        for (const FriendRef& other : _friends) {
            if (other->AwaitsHelp())
                help.InviteIds.push_back(other->InviteId());
        }
        if (help.InviteIds.empty())
            return;
        Offer(help, "popup_help_all_friends", feedback::Icons::ICON_HELP_ALL_FRIENDS,
            [this, ids = help.InviteIds] {
                for (const core::MongoId& id : ids)
                    _unconfirmedHelp[id] = core::EpochTime::NOW();
            });
    }

    void ExtendFriendSlots() override
    {
        Offer(ExtendMaxFriendSlotsCommand(), "friend_window_extend_popup", feedback::Icons::FRIEND_INVITE,
            [] {});
    }

private:
    void InitializeSelf() override
    {
        On<park::ParkBackendSimulationMessage>(
            [this](auto& message) { OnNews(message.Simulation.FriendNews); });
        AddSubscribtionForCleanup(
            _service->getFriends.OnComplete.Subscribe([this](auto& result) { OnFriends(result); }));
        AddSubscribtionForCleanup(_service->getFriends.OnError.Subscribe([this](auto&) {
            _bus->Publish(FriendListFailedMessage{this, AwaitedList::Friends});
            IsInitializedSelf = true;
        }));
        _unconfirmedHelp.clear();
        _gifts.Initialize();
        RefreshFriends();
    }

    // The change is sent at once, because the calls that follow depend on it.
    template <class C>
    void Offer(const C& change, const std::string& textStem, const char* icon, std::function<void()> paid)
    {
        const auto confirmed = [this, change, paid](auto&) {
            const auto performed = [this](auto&) {
                _unconfirmedHelp.clear();
                RefreshFriends();
            };
            if (!_payment->ExecuteRequest(change, net::IChanges::Send::Now, performed))
                return;
            paid();
            Announce();
        };
        _bus->Publish(feedback::ShowPopupMessage(this,
            feedback::CreatePopupNotificationConfig(Loca::Get(textStem + "_title"),
                Loca::Get(textStem + "_content"), confirmed, change.Price(_changes->Club()).Totals(), icon,
                {}, "alert_button_yes")));
    }

    void OnNews(const engine::JsonText& told)
    {
        GetFriendNewsResponse news;
        _hasServerFriends = told.Text.starts_with('{');
        if (_hasServerFriends)
            engine::ReadJson(told.Text, news);
        _invites.FriendNewsReceived(news);
        _messages.FriendNewsReceived(news);
        _gifts.FriendNewsReceived(news);
    }

    void OnFriends(const GetFriendsResult& result)
    {
        for (const FriendRef& before : _friends) {
            if (const FriendRef now = core::FindById(result.data, before->Id);
                now && now->FriendLevel() > before->FriendLevel())
                ShowLevelUp(*now);
        }
        _friends = result.data;
        _total = result.total;
        Announce();
        IsInitializedSelf = true;
    }

    void Announce()
    {
        for (const FriendRef& other : _friends) {
            const auto help = _unconfirmedHelp.find(other->InviteId());
            for (VORelationInfo& side : other->Relation.Friends) {
                if (help != _unconfirmedHelp.end() && side.UserId != other->Id)
                    side.JobDoneDate = help->second;
            }
        }
        const auto waiting = std::ranges::count_if(_friends, [](auto& other) { return other->AwaitsHelp(); });
        _bus->Publish(FriendsChangedMessage{this, _friends, _total, static_cast<int>(waiting)});
    }

    void ShowLevelUp(const VOFriend& other)
    {
        const auto data = engine::MakeRef<FriendLevelUpNotificationData>();
        data->Title = Loca::Get("friend_level_up_popup_title", {{"level", other.FriendLevel()}});
        data->Content = Loca::Get("friend_level_up_popup_content",
            {{"user", ShownName(other.Name)}, {"level", other.FriendLevel()}});
        _bus->Publish(feedback::ShowPopupMessage(this, {"FriendLevelUpNotification", {}, data}));
    }

    core::Service<FriendsService> _service;
    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::Service<economy::IPaymentManager> _payment;
    FriendInviteManager _invites;
    FriendMessagesManager _messages;
    FriendGiftsManager _gifts;

    bool _hasServerFriends = true;
    FriendList _friends;
    int _total = 0;
    // When the player has helped, by relation, until the server has answered. A list that is on its way
    // meanwhile does not know of it.
    std::map<core::MongoId, core::EpochTime> _unconfirmedHelp;
};

}

std::unique_ptr<IFriendsManager> MakeFriendsManager(core::Service<FriendsService> service,
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes,
    core::Service<economy::IPaymentManager> payment, core::Service<feedback::IPopupPreviewManager> previews)
{
    return std::make_unique<FriendsManager>(service, bus, changes, payment, previews);
}

FriendList CreateDummyFriends(int amount)
{
    FriendList dummies;
    for (int number = 1; number <= amount; ++number) {
        const auto dummy = engine::MakeRef<VOFriend>();
        dummy->Id = core::MongoId::CreateNew();
        dummy->Name = "FC " + std::to_string(number);
        dummy->Level = number;
        dummy->Avatar = engine::MakeRef<club::VOAvatar>();
        dummy->Relation = {.Id = core::MongoId::CreateNew(),
            .Friends = {{dummy->Id, FriendState::Accepted}, {{}, FriendState::Accepted}},
            .Created = core::EpochTime::NOW()};
        dummies.push_back(dummy);
    }
    return dummies;
}

void ClaimFriendBooster()
{
    const core::EnsuredService<boosters::IBoosterManager> packs;
    if (packs->ShowOpenBooster()) // Only one pack is open at a time.
        return;
    if (boosters::GetBoosterAmount(core::EnsuredService<net::IChanges>()->Club(), FRIEND_BOOSTER_ID) > 0
        || core::EnsuredService<economy::IPaymentManager>()->ExecuteRequest(ClaimBoosterRequest()))
        packs->OpenBooster(FRIEND_BOOSTER_ID);
}

}
