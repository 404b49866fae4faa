/*
 * Runs two dialogs about gifts from friends: one lets the player pick a single product of a
 * selection, the other lists what has arrived. Both turn product ids into FriendGift entries
 * through AddGifts and hand these to a list, whose FriendGiftViewModel cards draw them. A press on
 * a card travels upwards under the name ProductSelected to the choosing dialog, which passes the
 * id to the friends manager and closes. In that dialog ProcessData must come before Init, because
 * the first deal of cards reads the selection stored there.
 */
#include "economy/PaymentManager.h"
#include "feedback/Icons.h"
#include "feedback/PriceDisplayConfig.h"
#include "friends/FriendNotificationData.h"
#include "friends/FriendsManager.h"
#include "model/friends/FriendChanges.h"
#include "model/products/WarehouseRules.h"
#include "products/ProductViews.h"
#include "ui/Pieces.h"
#include "ui/lists/SwipeList.h"

namespace friends {
namespace {

struct FriendGift {
    std::string UserName; // as it is shown; a gift to choose has none
    engine::Ref<products::VOProductTemplate> Product;
};

// An unknown product has no card.
void AddGifts(
    std::vector<FriendGift>& gifts, const std::vector<std::string>& productIds, const std::string& userName)
{
    const core::EnsuredService<net::IChanges> changes;
    for (const std::string& id : productIds) {
        // Entries are appended and nothing is cleared, so one vector can gather several lists: two
        // lists with 2 and 1 known ids give 3 entries, in the order of the calls.
        if (const auto product = products::FindProduct(changes->Club(), id))
            gifts.push_back({userName, product});
    }
}

class FriendGiftViewModel final : public engine::Component {
public:
    void Show(const FriendGift& gift)
    {
        _cardView->SetData(gift.Product, {}, 1);
        ui::SetText(_name, gift.UserName);
    }

    // The id is read back from the card, so Show must have run first. The name has to match the
    // key in the table of ChooseFriendGiftNotification; the table for received gifts has no such
    // key.
    void OnClick() { GetObject().SendUpwards("ProductSelected", _cardView->Product()->Id); }

    static const engine::Table kTable;

private:
    engine::Handle<products::ProductCardView> _cardView;
    engine::Handle<engine::Label> _name;
};

const engine::Table FriendGiftViewModel::kTable =
    engine::Describe<FriendGiftViewModel, engine::Component>("FriendGiftViewModel",
        {{"CardView", &FriendGiftViewModel::_cardView}, {"Name", &FriendGiftViewModel::_name}},
        {{"OnClick", &FriendGiftViewModel::OnClick}});

// Lays out the products of a selection one by one. The player takes one, or pays for three others.
class ChooseFriendGiftNotification final
    : public feedback::AbstractNotification<ChooseFriendGiftNotificationData> {
public:
    void ProductSelected(const core::MongoId& productId)
    {
        // A press that comes when the dialog is no longer open is dropped, so a second press after
        // Close does not choose again.
        if (!IsOpen())
            return;
        _manager->Gifts().ChooseFriendGift(*_selection, productId);
        Close();
    }

    void RerollGifts()
    {
        // If the payment returns false, the cards on show stay as they are. If it succeeds, the
        // ids are read again from the same selection object.
        if (IsOpen() && _payment->ExecuteRequest(RerollFriendGiftsRequest{.Id = _selection->Id}))
            RefreshProducts();
    }

    static const engine::Table kTable;

private:
    static constexpr double kSecondsToFirstCard = 0.3, kSecondsBetweenCards = 0.25;

    void ProcessData(const ChooseFriendGiftNotificationData& data) override
    {
        _selection = data.Selection;
        _frame->SetIcon(feedback::Icons::FRIEND_GIFT_RECEIVED);
        _rerollPrice->SetPrice(RerollFriendGiftsRequest().Price(_changes->Club()).First());
    }

    void Init() override
    {
        BaseNotification::Init();
        RefreshProducts();
    }

    void RefreshProducts()
    {
        std::vector<FriendGift> gifts;
        AddGifts(gifts, _selection->ProductIds, "");
        ShowCards({});
        // A deal that is still running must end before the next one starts, or it would go on
        // calling ShowCards with the old products and overwrite the new cards.
        _dealing.Stop();
        _dealing = StartRoutine(Deal(gifts));
    }

    // Takes the gifts by value because the coroutine goes on after RefreshProducts has returned
    // and its local vector is gone. Three gifts appear about 0.3, 0.55 and 0.8 seconds after the
    // start.
    engine::Routine Deal(std::vector<FriendGift> gifts)
    {
        std::vector<FriendGift> dealt;
        for (const FriendGift& gift : gifts) {
            const double seconds = dealt.empty() ? kSecondsToFirstCard : kSecondsBetweenCards;
            co_await engine::RealSeconds(seconds);
            dealt.push_back(gift);
            ShowCards(dealt);
        }
    }

    void ShowCards(const std::vector<FriendGift>& gifts)
    {
        _cards->Show<FriendGiftViewModel>(gifts, [](auto& view, auto& gift) { view.Show(gift); });
    }

    engine::Ref<VOFriendGiftSelection> _selection; // that of the club's record
    engine::RoutineHandle _dealing;
    engine::Handle<feedback::PriceDisplayConfig> _rerollPrice;
    engine::Handle<ui::ListConfig> _cards;
    core::EnsuredService<IFriendsManager> _manager;
    core::EnsuredService<economy::IPaymentManager> _payment;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table ChooseFriendGiftNotification::kTable =
    engine::Describe<ChooseFriendGiftNotification, feedback::BaseNotification>("ChooseFriendGiftNotification",
        {
            {"RerollPrice", &ChooseFriendGiftNotification::_rerollPrice},
            {"SelectionListConfig", &ChooseFriendGiftNotification::_cards},
        },
        {
            {"ProductSelected", &ChooseFriendGiftNotification::ProductSelected},
            {"RerollGifts", &ChooseFriendGiftNotification::RerollGifts},
        });

// Shows what friends have sent. Closing it collects all of that.
class FriendGiftsReceivedNotification final
    : public feedback::AbstractNotification<FriendGiftsReceivedNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const FriendGiftsReceivedNotificationData& data) override
    {
        // The handler holds its own copy of the lists, for it runs after ProcessData has returned.
        // It passes on the lists and not the cards, so a product without a card is handed over
        // too.
        _onClose = [manager = _manager, lists = data.Gifts](
                       auto&) { manager->Gifts().CollectFriendGifts(lists); };
        _frame->SetIcon(feedback::Icons::FRIEND_GIFT_RECEIVED);
        std::vector<FriendGift> gifts;
        for (const VOFriendGiftList& list : data.Gifts)
            AddGifts(gifts, list.ProductIds, ShownName(list.UserName));
        _cards->Show<FriendGiftViewModel>(gifts, [](auto& view, auto& gift) { view.Show(gift); });
    }

    engine::Handle<ui::SwipeListConfig> _cards;
    core::EnsuredService<IFriendsManager> _manager;
};

const engine::Table FriendGiftsReceivedNotification::kTable =
    engine::Describe<FriendGiftsReceivedNotification, feedback::BaseNotification>(
        "FriendGiftsReceivedNotification", {{"GiftListConfig", &FriendGiftsReceivedNotification::_cards}});

}
}
