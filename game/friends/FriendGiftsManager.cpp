#include "friends/FriendGiftsManager.h"

#include "core/Localization.h"
#include "feedback/Icons.h"
#include "feedback/effects/EffectsHelper.h"
#include "friends/FriendNotificationData.h"
#include "model/friends/FriendChanges.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "products/ProductUtils.h"

#include <algorithm>
#include <iterator>

namespace friends {
namespace {

feedback::NotificationConfig PopupFor(FriendGiftsManager::GiftLists gifts)
{
    const auto data = engine::MakeRef<FriendGiftsReceivedNotificationData>();
    data->Title = core::Loca::Get("friend_gifts_received_title");
    data->Content = core::Loca::Get("friend_gifts_received_text");
    data->Gifts = std::move(gifts);
    return {"FriendGiftsReceivedNotification", {}, data};
}

}

FriendGiftsManager::FriendGiftsManager(core::Service<core::IMessageBus> bus,
    core::Service<net::IChanges> changes, core::Service<feedback::IPopupPreviewManager> previews)
    : _bus(bus)
    , _changes(changes)
    , _previews(previews)
{
    _previews->RegisterPreviewHandler(*this);
}

void FriendGiftsManager::Initialize()
{
    _receivedGifts.clear();
    _known.clear();
    _previews->UpdatePreviews();
    for (const auto& selection : _changes->Club().User->PendingFriendGifts)
        ShowSelection(selection);
}

void FriendGiftsManager::FriendNewsReceived(const GetFriendNewsResponse& news)
{
    const size_t before = _receivedGifts.size();
    for (const VOFriendGiftList& told : news.ReceivedGifts) {
        VOFriendGiftList fresh{.InviteId = told.InviteId, .UserName = told.UserName};
        for (size_t i = 0; i < std::min(told.ProductIds.size(), told.UserProductIds.size()); ++i) {
            if (!_known.insert(told.UserProductIds[i]).second)
                continue;
            fresh.ProductIds.push_back(told.ProductIds[i]);
            fresh.UserProductIds.push_back(told.UserProductIds[i]);
        }
        if (!fresh.ProductIds.empty())
            _receivedGifts.push_back(std::move(fresh));
    }
    if (_receivedGifts.size() > before)
        _previews->UpdatePreviews();
}

void FriendGiftsManager::AddNewGiftSelection(const engine::Ref<VOFriendGiftSelection>& selection)
{
    _changes->Adopt([&](model::Club& club) { club.User->PendingFriendGifts.push_back(selection); });
    ShowSelection(selection);
}

void FriendGiftsManager::ShowSelection(const engine::Ref<VOFriendGiftSelection>& selection)
{
    const auto data = engine::MakeRef<ChooseFriendGiftNotificationData>();
    data->Title = core::Loca::Get("friend_gift_choose_title");
    data->Content = core::Loca::Get("friend_gift_choose_text");
    data->Selection = selection;
    // A popup without any card must not lock the player in.
    data->MayUseCloseButton = std::ranges::none_of(selection->ProductIds, [this](const std::string& id) {
        return static_cast<bool>(products::FindProduct(_changes->Club(), id));
    });
    _bus->Publish(feedback::ShowPopupMessage(this, {"ChooseFriendGiftNotification", {}, data}));
}

void FriendGiftsManager::ChooseFriendGift(
    const VOFriendGiftSelection& selection, const core::MongoId& productId)
{
    _changes->Make(ChooseFriendGiftCommand{.Id = selection.Id, .ChosenProduct = productId.Value()});
    feedback::EffectsHelper::PlayDropProduct(*_bus,
        products::ProductUtils::GetProductImageSprite(products::ProductOf(_changes->Club(), productId)),
        feedback::EffectsHelper::Store::Warehouse, feedback::kScreenMiddle, feedback::Drop::Yes);
    _previews->UpdatePreviews();
}

void FriendGiftsManager::CollectFriendGifts(const GiftLists& gifts)
{
    CollectFriendGiftsCommand change;
    for (const VOFriendGiftList& list : gifts) {
        if (std::erase(_receivedGifts, list) == 0)
            continue;
        std::ranges::copy(list.ProductIds, std::back_inserter(change.ProductIds));
        std::ranges::copy(list.UserProductIds, std::back_inserter(change.UserProductIds));
    }
    if (!change.ProductIds.empty())
        _changes->Make(change);
    _previews->UpdatePreviews();
}

bool FriendGiftsManager::FriendHasGift(const VOFriend& sender) const
{
    return std::ranges::count(_receivedGifts, sender.InviteId(), &VOFriendGiftList::InviteId) > 0;
}

void FriendGiftsManager::CollectGiftsOfFriend(const VOFriend& sender)
{
    GiftLists gifts = _receivedGifts;
    std::erase_if(gifts, [&](auto& list) { return list.InviteId != sender.InviteId(); });
    if (!gifts.empty())
        _bus->Publish(feedback::ShowPopupMessage(this, PopupFor(gifts)));
}

std::vector<feedback::IPopupPreview> FriendGiftsManager::GetPreviews()
{
    if (_receivedGifts.empty())
        return {};
    return {{.Icon = feedback::Icons::FRIEND_GIFT_RECEIVED, .Config = PopupFor(_receivedGifts)}};
}

}
