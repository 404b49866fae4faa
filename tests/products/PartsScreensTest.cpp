#include "club/players/PlayerDialogs.h"
#include "core/Localization.h"
#include "feedback/popups/BaseNotification.h"
#include "feedback/popups/PopupMessages.h"
#include "model/club/PlayerRules.h"
#include "model/economy/BalanceRules.h"
#include "model/products/CraftingChanges.h"
#include "model/products/ProductRecords.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "products/AmountNotifications.h"
#include "products/ConsumablesManager.h"
#include "products/ProductViews.h"
#include "support/Visitor.h"
#include "ui/drag/DropHandler.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace products {
namespace {

using economy::Currency;
using Ids = std::vector<std::string>;

constexpr const char* kParts = "Body/Parts/Window/Content";
constexpr const char* kThings = "Body/Store/Things/Window/Content";
constexpr const char* kFirstAnswer = "Body/Panel/Buttons/#0";

struct PartsScreens : testing::Test, test::Visitor {
    void Give(const std::string& product, int amount)
    {
        Game.Arrange([=, id = core::MongoId::CreateNew()](
                         model::Club& club) { AddProduct(club, product, amount, id); });
    }

    int Count(const std::string& product) const { return GetProductCount(Game.Club(), product); }

    // Returns the products of a list's cards as one reads them, row by row.
    Ids Listed(const std::string& list) const
    {
        std::vector<ProductCardView*> cards = At(list).GetAllBelow<ProductCardView>();
        std::ranges::sort(cards, {}, [](auto* card) {
            return std::pair(-card->Transform().Position().y, card->Transform().Position().x);
        });
        Ids ids;
        for (const ProductCardView* card : cards)
            ids.push_back(card->Product()->Id.Value());
        return ids;
    }

    // Answers the popup that presents a finished star.
    void Welcome()
    {
        EXPECT_EQ(Game.Popups.back(), core::Loca::Get("convert_product_joins_text"));
        Click(kFirstAnswer);
    }

    void Choose(const std::string& list, const std::string& product)
    {
        for (const ProductCardView* card : At(list).GetAllBelow<ProductCardView>()) {
            if (card->Product()->Id == product) {
                Hand.Click(card->GetObject());
                return Wait(0.6);
            }
        }
        ADD_FAILURE() << product << " is not listed";
    }
};

TEST_F(PartsScreens, PartsAreSortedAndBecomeStarsOrDust)
{
    const std::string few = "product_star_part_01", many = "product_star_part_02",
                      full = "product_star_part_03", legend = "product_star_part_09";
    Open("ProductPartsWindow");
    EXPECT_TRUE(At("Body/Empty").IsActive());
    Look("parts_0_empty");
    Give(few, 8);
    Give(full, 10);
    Give(many, 35);
    Give(legend, 1);
    Wait(0.2);
    Look("parts_1_list");
    EXPECT_EQ(Listed(kParts), (Ids{legend, many, full, few}));
    Click("Body/Filters/Epic");
    EXPECT_EQ(Listed(kParts), Ids{legend});
    EXPECT_TRUE(TextAt("Body/Filters/Epic/Text").ends_with("(3)"));
    Click("Body/Filters/Epic");

    const size_t squad = Game.Club().User->Players.size();
    Choose(kParts, many);
    Click("Body/Panel/More/Actions/Redeem");
    Look("parts_2_many");
    Click("Body/Panel/More/Choice/Amount/Less");
    Click("Body/Panel/More/Do");
    Look("parts_3_converted");
    Welcome();
    EXPECT_EQ(Count(many), 15);
    Choose(kParts, full);
    Click("Body/Panel/More/Actions/Redeem");
    Look("parts_4_one");
    Click(kFirstAnswer);
    Welcome();
    EXPECT_EQ(Listed(kParts), (Ids{legend, many, few}));

    // The dust that two parts lack comes from others; until then gems are offered.
    Choose(kParts, few);
    Look("parts_5_detail");
    Click("Body/Panel/More/Actions/Redeem");
    Look("parts_6_gems");
    EXPECT_NE(Popup()->GetData()->Content.find("60"), std::string::npos);
    Click("Body/Panel/Close");
    Choose(kParts, many);
    Click("Body/Panel/More/Actions/Mill");
    Look("parts_7_mill");
    Click("Body/Panel/More/Choice/Amount/Less");
    Click("Body/Panel/More/Do");
    EXPECT_EQ(TextAt("Header/Dust/Amount"), "70");
    Choose(kParts, few);
    Click("Body/Panel/More/Actions/Redeem");
    Click(kFirstAnswer);
    Welcome();
    EXPECT_EQ(TextAt("Header/Dust/Amount"), "10");
    Choose(kParts, many);
    Click("Body/Panel/More/Actions/Mill");
    Look("parts_8_mill_one");
    Click(kFirstAnswer);

    // Neither dust nor gems are enough for nine legendary parts.
    Choose(kParts, legend);
    Click("Body/Panel/More/Actions/Redeem");
    Look("parts_9_too_dear");
    EXPECT_EQ(Count(legend), 1);
    EXPECT_EQ(BalanceOf(Game.Club(), Currency::Dust), 15);
    EXPECT_EQ(BalanceOf(Game.Club(), Currency::Premium), 10);
    EXPECT_EQ(Game.Club().User->Players.size(), squad + 4);
    Game.ExpectSameOnServer();
}

TEST_F(PartsScreens, ADoubleClickSpendsNothingAndGemsCompleteASet)
{
    const std::string part = "product_star_part_01";
    Give(part, 8);
    Open("ProductPartsWindow");
    // The popup that follows has its own button in the same place.
    for (const char* const action : {"Body/Panel/More/Actions/Mill", "Body/Panel/More/Actions/Redeem"}) {
        Choose(kParts, part);
        Hand.DoubleClick(Hand.MiddleOf(At(action)));
        Wait(0.6);
        ASSERT_EQ(Count(part), 8) << action;
        Click("Body/Panel/Close");
    }

    const size_t squad = Game.Club().User->Players.size();
    Choose(kParts, part);
    Click("Body/Panel/More/Actions/Redeem");
    Click(kFirstAnswer);
    Look("parts_completed");
    Welcome();
    EXPECT_EQ(BalanceOf(Game.Club(), Currency::Premium), 4);
    EXPECT_EQ(Game.Club().User->Players.size(), squad + 1);
    EXPECT_TRUE(At("Body/Empty").IsActive());
    Game.ExpectSameOnServer();
}

TEST_F(PartsScreens, TheTrashTakesOnlyWhatMayGoAndItsPopupAsksHowMany)
{
    const std::string part = "product_star_part_01";
    Give(part, 7);
    const auto trash =
        engine::Handle(Game.Add("Trash + DropProductOnTrashHandler").Get<ui::BaseDropHandler>());
    const auto drags = Game.Get<ui::DragDropManager>();
    const std::pair<ProductCount, bool> cases[] = {
        {{FindProduct(Game.Club(), part), 7}, true},
        {{FindProduct(Game.Club(), "bench"), 1}, false},
        {{}, false},
    };
    for (const auto& [entry, isTaken] : cases) {
        ASSERT_TRUE(drags->DoDragDrop(entry, {}, {}, ui::DragCursorType::Default));
        EXPECT_EQ(trash->CheckDrop(), isTaken);
        engine::PointerEvent end{.IsCanceled = true};
        drags->OnEndDrag(end);
        Wait(0.1);
    }

    const auto data = engine::MakeRef<AmountNotificationData>();
    data->Product = FindProduct(Game.Club(), part);
    data->MaxAmount = Count(part);
    data->OnConfirmed = [&](int amount) {
        Game.Get<net::IChanges>()->Make(RemoveProductsCommand{.ProductId = part, .Amount = amount});
    };
    Game.Get<core::IMessageBus>()->Publish(
        feedback::ShowPopupMessage(this, {"DiscardProductNotification", {}, data}));
    Wait(0.6);
    Click("Body/Panel/More/Choice/Amount/More");
    Look("discard");
    Click("Body/Panel/More/Do", 0.05);
    Click("Body/Panel/More/Do");
    EXPECT_EQ(Count(part), 5);
    Game.ExpectSameOnServer();
}

TEST_F(PartsScreens, AnItemWithoutEffectsIsRefused)
{
    const int keys = Count("product_booster_key");
    EXPECT_FALSE(
        Game.Get<IConsumablesManager>()->Consume("product_booster_key", *Game.Club().User->Players.front()));
    EXPECT_EQ(Game.Popups.back(), core::Loca::Get("popup_cant_use_item_reason_no_effect"));
    EXPECT_EQ(Count("product_booster_key"), keys);
}

TEST_F(PartsScreens, AFootballerGetsHisDrinkAndHisContract)
{
    const std::string drink = "product_drink_bronze", contract = "product_contract_bronze",
                      silver = "product_drink_silver";
    Give(silver, 1);
    const engine::Ref<club::VOPlayer> player = Game.Club().User->Players.front();
    const int drinks = Count(drink), matches = player->CurrentContractTime;
    Open("TeamWindow");
    club::ShowInventory(player);
    Wait(0.6);
    Look("inventory_1");
    EXPECT_EQ(std::ranges::count(Listed(kThings), silver), 0);
    Click("Body/Store/Qualities/All");
    for (const std::string& useless : {silver, drink}) { // He is of bronze, and rested.
        Choose(kThings, useless);
        Look("inventory_2");
        Click("Body/Detail/Use");
        ASSERT_TRUE(Popup());
        Click(kFirstAnswer);
    }
    EXPECT_EQ(Count(silver), 1);
    EXPECT_EQ(Count(drink), drinks);

    Game.Arrange([](model::Club& club) {
        for (const auto& each : club.User->Players)
            club::IncreaseMatchesPlayed(club, *each);
    });
    EXPECT_LT(player->CurrentStamina, club::MaxStaminaOf(*player));
    Click("Body/Detail/Use", 0.05);
    Click("Body/Detail/Use");
    EXPECT_EQ(Window(), "TeamWindow");
    EXPECT_EQ(player->CurrentStamina, club::MaxStaminaOf(*player));
    EXPECT_EQ(Count(drink), drinks - 1);

    club::ShowInventory(player);
    Wait(0.6);
    EXPECT_TRUE(At("Body/Detail").IsActive()); // It begins with the first thing chosen.
    Choose(kThings, contract);
    Click("Body/Detail/Use");
    Look("inventory_3");
    EXPECT_GT(player->CurrentContractTime, matches);
    Game.ExpectSameOnServer();
}

}
}
