#include "core/Localization.h"
#include "economy/PaymentManager.h"
#include "economy/ShopManager.h"
#include "economy/SpecialOfferPreviewViewModel.h"
#include "economy/SpecialOffersManager.h"
#include "engine/canvas/Pointers.h"
#include "engine/canvas/TextInput.h"
#include "engine/canvas/Toggle.h"
#include "engine/movement/Animator.h"
#include "feedback/popups/BaseNotification.h"
#include "feedback/tooltips/ToolTipManager.h"
#include "model/app/LevelChanges.h"
#include "model/economy/PaymentChanges.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/UnlockRules.h"
#include "net/Changes.h"
#include "products/ProductViews.h"
#include "products/WarehouseManager.h"
#include "products/WarehouseWindowAction.h"
#include "support/Visitor.h"
#include "ui/Destinations.h"
#include "ui/Navigator.h"
#include "ui/drag/DragDropManager.h"
#include "ui/lists/SwipeList.h"

#include <algorithm>

namespace economy {
namespace {

using core::Loca;
using enum Currency;
using triggers::UnlockableFeature;

constexpr const char* kGoods = "Body/Shelves/Goods";
constexpr const char* kThings = "Body/Things";
constexpr const char* kMore = "Body/Panel/More/Choice/Amount/More";
constexpr const char* kDo = "Body/Panel/More/Do";

struct ShopScreens : testing::Test, test::Visitor {
    using Visitor::Click;
    void Click(engine::Object& object)
    {
        Hand.Click(object);
        Settle();
    }
    void Settle() { Game.Frames(8, 0.1); }
    void Confirm() { Answer(0, 0.8); }

    int64_t Balance(Currency currency) const { return BalanceOf(Game.Club(), currency); }
    static std::string TextOf(const engine::Object& label) { return label.Get<engine::Label>()->Text(); }
    std::string PopupTitle() { return Popup() ? Popup()->GetData()->Title : ""; }
    engine::Object& Purse(const std::string& path)
    {
        return *Game.Runtime.FindObject("Purse")->FindChild(path);
    }
    int Count(const char* product) { return products::GetProductCount(Game.Club(), product); }
    ui::SwipeListConfig& List(const char* path) { return *At(path).Get<ui::SwipeListConfig>(); }

    engine::Object& CardOf(const char* list, const core::MongoId& product)
    {
        for (products::ProductCardView* const card : List(list).Rows<products::ProductCardView>()) {
            if (card->Product()->Id == product)
                return card->GetObject();
        }
        throw engine::Error("no card shows " + product.Value());
    }

    void OpenShopAt(const char* product)
    {
        Open("ShopWindow");
        const auto action = engine::MakeRef<ShopWindowAction>();
        action->SearchId = product;
        Game.Get<ui::INavigator>()->CurrentNavigate()->WindowInstance->SetWindowAction(action);
        Settle();
    }

    void Unlock(UnlockableFeature feature)
    {
        Game.Arrange([feature](model::Club& club) { triggers::UnlockFeature(club, feature); });
        Settle();
    }

    void CloseAllPopups()
    {
        for (Settle(); Popup(); Settle()) {
            Popup()->Close();
            Settle(); // Locks may fall before the next one comes.
        }
    }
};

TEST_F(ShopScreens, EscapeLeavesADepartmentBeforeTheShop)
{
    Open("ShopWindow");
    for (const bool usesKey : {true, false}) {
        const auto goBack = [&] {
            if (usesKey)
                Hand.Press(engine::Key::Back);
            else
                Hand.Click(At("Header/Back"));
            Settle();
        };
        Click("Body/Entrance/Departments/#1");
        goBack();
        EXPECT_TRUE(At("Body/Entrance").IsActive());
        goBack();
        EXPECT_EQ(Window(), "MainWindow");
        Open("ShopWindow");
    }
}

TEST_F(ShopScreens, BuyingTakesTwoClicksAndThePurseFollows)
{
    Open("ShopWindow");
    Click("Body/Entrance/Departments/#0");
    Click(*CardOf(kGoods, "product_contract_silver").FindChild("Buy"));
    for (int i = 0; i < 4; ++i)
        Click(kMore); // The club can pay for three.
    engine::Button& buy = *At(kDo).Get<engine::Button>();
    Look("buy");
    buy.Click();
    buy.Click();
    Wait(0.4);
    Look("bought");
    Game.Frames(15, 0.1);
    EXPECT_EQ(Count("product_contract_silver"), 3);
    EXPECT_EQ(TextOf(Purse("Coins/Amount")), "40");
    EXPECT_EQ(TextOf(*CardOf(kGoods, "product_contract_silver").FindChild("Count/Text")), "3x");
    EXPECT_TRUE(CardOf(kGoods, "product_contract_silver").FindChild("Buy/Price")->IsActive());

    Click(*CardOf(kGoods, "product_contract_gold").FindChild("Buy"));
    Look("buy_too_dear");
    Click("Body/Panel/More/Locked");
    EXPECT_EQ(PopupTitle(), Loca::Get("purchase_error_balance_default_title"));
    Look("too_few_coins");
    Confirm();
    EXPECT_EQ(Window(), "ShopWindow") << "The bank is still locked.";
    Click("Header/Back");
    EXPECT_TRUE(At("Body/Entrance").IsActiveSelf());
    Click("Header/Back");
    EXPECT_EQ(Window(), "MainWindow");
    Game.ExpectSameOnServer();
}

TEST_F(ShopScreens, ReturnBuysWhatWasChosenWithThePointer)
{
    OpenShopAt("product_drink_silver");
    Click(*CardOf(kGoods, "product_drink_silver").FindChild("Buy"));
    Click("Body/Panel/More/Choice/Amount/More");
    Click("Body/Panel/Head/Texts/Scroll/Window");
    Hand.Press(engine::Key::Return);
    EXPECT_EQ(Count("product_drink_silver"), 2);
}

TEST_F(ShopScreens, ASearchMarksTheButtonOfWhatItHasFound)
{
    const auto action = engine::MakeRef<ShopWindowAction>();
    action->SearchId = "product_skill_kickout_bronze"; // It stands in one of the last rows.
    Game.Get<IShopManager>()->OpenShop(action);
    Wait(1.5);
    Look("shop_found");
    Hand.Press(engine::Key::Return);
    Settle();
    const auto asked = engine::RefCast<BuyItemNotificationData>(engine::Handle(Popup())->GetData());
    EXPECT_EQ(asked->Item->Id, action->SearchId);
}

TEST_F(ShopScreens, TheOpenShopOffersWhatItIsAskedForUnlessThatIsLocked)
{
    const auto ask = [&](const char* product) {
        Game.Get<core::IMessageBus>()->Publish(
            BuyItemMessage{this, products::FindProduct(Game.Club(), product)});
        Settle();
        return PopupType();
    };
    EXPECT_EQ(ask("product_drink_bronze"), "");
    Game.Get<IShopManager>()->OpenShop();
    Settle();
    Hand.Hover(test::Hand::MiddleOf(At("Body/Entrance/Departments/#0")));
    Settle();
    EXPECT_EQ(feedback::ToolTipManager::Instance().Current()->GetObject().GetBelow<engine::Label>()->Text(),
        Loca::Get("shop_category_feature"));

    engine::Object& window = At(".");
    window.Send("Remember");
    EXPECT_FALSE(window.IsActive());
    window.Send("Restore");
    Settle();
    EXPECT_TRUE(engine::Pointers::Current().CanBeHit(At("Body/Entrance/Departments/#0")));
    EXPECT_EQ(ask("product_shirt_04"), "");
    EXPECT_EQ(ask("product_training_gold"), "");
    EXPECT_EQ(ask("product_drink_bronze"), "BuyItemNotification");
}

TEST_F(ShopScreens, OnlyAPurchaseInGemsIsAskedAbout)
{
    constexpr const char* kDrink = "product_drink_gold";
    const auto shop = Game.Get<IShopManager>();
    const ShopItem drink = products::FindProduct(Game.Club(), kDrink);
    int bought = 0;
    const auto token =
        Game.Get<core::IMessageBus>()->Subscribe<ShopItemBoughtMessage>([&](auto&) { ++bought; });
    EXPECT_TRUE(shop->BuyItem(drink, 1, true));
    EXPECT_EQ(Count(kDrink), 1);

    Game.Arrange([](model::Club& club) {
        products::FindProduct(club, kDrink)->ShopInfo->Price = {Premium, 2};
    });
    const int64_t gems = Balance(Premium);
    EXPECT_TRUE(shop->BuyItem(drink, 3, true));
    CloseAllPopups();
    EXPECT_EQ(bought, 1);
    shop->BuyItem(drink, 3, true);
    Settle();
    Look("buy_question");
    Confirm();
    EXPECT_EQ(bought, 2);
    EXPECT_EQ(Count(kDrink), 4);
    EXPECT_EQ(Balance(Premium), gems - 6);
    Game.ExpectSameOnServer();
}

TEST_F(ShopScreens, ALevelOpensLooksAndMarksThemUntilTheyAreSeen)
{
    constexpr const char* kRare = "product_shirt_04";
    OpenShopAt(kRare);
    Look("shop_locked");
    Click(*CardOf(kGoods, kRare).FindChild("Locked"));
    Click("Body/Panel/More/Locked");
    EXPECT_EQ(Game.Popups.back(), Loca::Get("shop_level_required_text", {{"level", 5}}));
    Confirm();

    Game.Arrange([](model::Club& club) {
        app::GrantXp(club, app::GetLevelTemplateByLevel(club, 7)->NeededXp);
        ChangeBalance(club, Default, 5000);
    });
    Settle();
    EXPECT_EQ(PopupTitle(), "2");
    CloseAllPopups();
    const auto shop = Game.Get<IShopManager>();
    EXPECT_EQ(shop->GetItems().front()->Id, kRare);
    const auto marked = [&] {
        return std::ranges::count_if(shop->GetItems(), [&](auto& item) { return shop->IsNew(item); });
    };
    EXPECT_EQ(TextAt("Club/Shop/New/Count"), std::to_string(marked()));

    OpenShopAt(kRare);
    Click(*CardOf(kGoods, kRare).FindChild("Buy"));
    Click(kDo);
    EXPECT_FALSE(shop->IsNew(products::FindProduct(Game.Club(), kRare)));
    EXPECT_GT(marked(), 0);
    Look("shop_bought_look");
    EXPECT_TRUE(CardOf(kGoods, kRare).FindChild("SoldOut")->IsActiveSelf());
    EXPECT_FALSE(CardOf(kGoods, kRare).FindChild("Buy")->IsActiveSelf());
    Game.ExpectSameOnServer();
}

TEST_F(ShopScreens, ADepartmentWithPartsShowsThemOnTabs)
{
    const auto putInto = [&](const char* product, ShopCategory tab) {
        products::FindProduct(Game.Club(), product)->ShopInfo->Categories.push_back(tab);
    };
    putInto("product_drink_gold", ShopCategory::Special);
    putInto("product_contract_gold", ShopCategory::Decoration);
    putInto("product_contract_silver", ShopCategory::Decoration);
    Open("ShopWindow");
    void* const window =
        dynamic_cast<void*>(Game.Get<ui::INavigator>()->CurrentNavigate()->WindowInstance.Get());
    Click("Header/Back");
    const engine::Field& departments = *engine::Table::Find("ShopWindow")->FindField("MainCategories");
    engine::ReadJson(
        R"([{"Category": "Feature", "SubCategories": ["Special", "Decoration"], "Colour": "epic"}])",
        *departments.Type, static_cast<char*>(window) + departments.Offset, engine::Existing::Replace);

    const auto expectTab = [&](int chosen, int goods) {
        for (const int tab : {0, 1})
            EXPECT_EQ(
                At("Body/Shelves/Tabs/#" + std::to_string(tab)).Get<engine::Toggle>()->IsOn(), tab == chosen);
        EXPECT_EQ(List(kGoods).Count(), goods);
    };
    OpenShopAt("product_contract_gold");
    expectTab(1, 2);
    Look("shop_tabs");
    Click("Body/Shelves/Tabs/#1");
    expectTab(1, 2);
    Click("Header/Way/#1");
    expectTab(0, 1);
    Click("Body/Shelves/Tabs/#1");
    expectTab(1, 2);
    Click("Header/Way/#0");
    Click("Body/Entrance/Departments/#0");
    expectTab(0, 1);
}

TEST_F(ShopScreens, ASidewaysDragLiftsACardThatTheClubCouldHave)
{
    const auto isLifted = [&](const char* product, const glm::vec2& way) {
        Hand.Down(test::Hand::MiddleOf(CardOf(kGoods, product)));
        Hand.MoveBy(way, 6);
        const bool lifted = ui::DragDropManager::Dragged<ShopItem>();
        Look(product);
        Hand.Up();
        Settle();
        return lifted;
    };
    OpenShopAt("product_contract_bronze");
    EXPECT_TRUE(isLifted("product_contract_silver", {150, 30}));
    EXPECT_FALSE(Popup());
    EXPECT_FALSE(isLifted("product_training_gold", {150, 30}));
    EXPECT_EQ(PopupTitle(), Loca::Get("purchase_error_balance_default_title"));
    Confirm();
    EXPECT_FALSE(Popup());
    EXPECT_FALSE(isLifted("product_training_silver", {40, -120})) << "That scrolls.";
    EXPECT_EQ(Balance(Default), 1000);
}

TEST_F(ShopScreens, TheWarehouseSellsOnceThatIsUnlockedAndThePurseWaitsForTheCoins)
{
    constexpr const char* kScarf = "product_souvenir_scarf";
    Game.Arrange([](model::Club& club) {
        products::AddProduct(club, kScarf, 5, "scarves");
        products::AddProduct(club, "product_souvenir_cup", 1, "cups");
        products::AddProduct(club, "product_drink_gold", 1, "drinks");
    });
    Open("ShopWindow");
    EXPECT_EQ(TextAt("Body/Entrance/Stores/Warehouse/New/Count"), "2");
    Look("shop");
    Click("Body/Entrance/Stores/Warehouse");
    Look("warehouse_locked");
    Click(*CardOf(kThings, kScarf).FindChild("Buy"));
    EXPECT_EQ(PopupTitle(), Loca::Get("feature_button_locked_tt_title"));
    Confirm();

    Unlock(UnlockableFeature::SellItems);
    Click(*CardOf(kThings, kScarf).FindChild("Buy"));
    Click(kMore);
    Click(kDo);
    Look("sell");
    Click("Body/Panel/Buttons/#0", 0);
    EXPECT_EQ(Balance(Default), 1300);
    Game.Frames(3, 0.1);
    EXPECT_EQ(TextOf(Purse("Coins/Amount")), "1,000");
    Game.Frames(50, 0.1);
    EXPECT_EQ(TextOf(Purse("Coins/Amount")), "1,300");
    EXPECT_EQ(Count(kScarf), 3);
    Click("Header/Back");
    EXPECT_EQ(TextAt("Body/Entrance/Stores/Warehouse/New/Count"), "1");
    Game.ExpectSameOnServer();
}

TEST_F(ShopScreens, SearchAndFilterExcludeEachOther)
{
    Game.Arrange([](model::Club& club) {
        products::AddProduct(club, "product_souvenir_scarf", 1, "scarves");
        products::AddProduct(club, "product_souvenir_cup", 1, "cups");
    });
    Open("WarehouseWindow");
    Click("Header/Filter");
    Click("Header/Filter/Menu/Feature");
    EXPECT_EQ(List(kThings).Count(), 0);
    EXPECT_TRUE(At("Body/Empty").IsActiveSelf());
    Look("warehouse_filter");
    engine::TextInput& search = *At("Header/Search").Get<engine::TextInput>();
    search.OnTyped("SCA");
    EXPECT_EQ(List(kThings).Count(), 1);
    Click("Header/Filter/Menu/Special");
    EXPECT_EQ(search.Text(), "");
    EXPECT_EQ(List(kThings).Count(), 2);
}

TEST_F(ShopScreens, TheWarehouseOpensAtTheEntryThatItIsAskedFor)
{
    Game.Arrange([](model::Club& club) {
        for (const auto& product : club.Templates->Products->Templates) {
            if (product->Has(products::ProductCategory::special)
                || product->Has(products::ProductCategory::construction))
                products::AddProduct(club, product->Id, 1, "entry_" + product->Id.Value());
        }
    });
    const auto action = engine::MakeRef<products::WarehouseWindowAction>();
    action->SearchId = Game.Get<products::IWarehouseManager>()->GetGoods().back()->ProductId;
    ui::OpenWindow(*Game.Get<core::IMessageBus>(), "WarehouseWindow", action);
    Wait(1.5);
    Look("warehouse_found");
    EXPECT_GT(At(kThings).GetBelow<engine::ScrollView>()->Offset(), 0);
    EXPECT_TRUE(engine::Pointers::Current().CanBeHit(CardOf(kThings, action->SearchId)));
}

TEST_F(ShopScreens, ThePurseLeadsToTheBankAndBack)
{
    Open("ShopWindow");
    Click(Purse("Points"));
    EXPECT_EQ(PopupTitle(), Loca::Get("feature_button_locked_tt_title"));
    Confirm();
    Unlock(UnlockableFeature::Bank);
    Click(Purse("Points"));
    EXPECT_EQ(TextAt("Body/Exchange/Sides/Get/Amount"), "5");
    Click("Body/Exchange/Sides/Give/Choice/Stepper/More");
    EXPECT_EQ(TextAt("Body/Exchange/Sides/Get/Amount"), "7");
    Look("bank");
    Click("Body/Exchange/Do");
    Confirm();
    EXPECT_EQ(Balance(Booster_point), 27);
    EXPECT_EQ(Balance(Premium), 7);
    EXPECT_EQ(TextAt("Body/Exchange/Sides/Get/Amount"), "0");
    EXPECT_FALSE(At("Body/Exchange/Do").Get<engine::Button>()->IsInteractable());

    Click("Body/Ways/Gems");
    EXPECT_EQ(List("Body/Cheques").Count(), 3);
    Look("cheques");
    Click("Body/Ways/Coins");
    EXPECT_EQ(TextAt("Body/Exchange/Sides/Get/Amount"), "1,000");
    Click("Header/Back");
    EXPECT_EQ(Window(), "ShopWindow");
    Game.ExpectSameOnServer();
}

TEST_F(ShopScreens, WhoLacksMoneyIsLedToItsTabOfTheBank)
{
    Unlock(UnlockableFeature::Bank);
    for (const auto& [missing, offered] : {std::pair{Default, "1,000"}, {Booster_point, "5"}}) {
        Open("ShopWindow");
        Game.Get<IPaymentManager>()->ShowFailMessage(PaymentFailure::Balance, VOPrice{missing, 3200});
        Settle();
        Confirm();
        EXPECT_EQ(TextAt("Body/Exchange/Sides/Get/Amount"), offered);
    }
}

TEST_F(ShopScreens, AFeatureThatClosesBeforeItsButtonsTurnHoldsUpNoPopup)
{
    Open("ShopWindow");
    const auto bus = Game.Get<core::IMessageBus>();
    bus->Publish(feedback::ShowTextMessage(this, "", "first", ""));
    Unlock(UnlockableFeature::Bank);
    Game.Arrange([](model::Club& club) { triggers::LockFeature(club, UnlockableFeature::Bank); });
    bus->Publish(feedback::ShowTextMessage(this, "", "second", ""));
    Confirm();
    EXPECT_EQ(PopupTitle(), "second");
}

TEST_F(ShopScreens, AnOfferIsBoughtAndAnotherRunsOut)
{
    Game.Arrange([](model::Club& club) {
        AddSpecialOffer(club, "offer_drinks");
        AddSpecialOffer(club, "offer_keys");
    });
    Settle();
    Click("Next");
    Look("offer");
    Click("Body/Collect");
    Confirm();
    EXPECT_EQ(Count("product_booster_key"), 15);
    EXPECT_FALSE(Popup());
    EXPECT_TRUE(At("Offers/Offer").IsActiveSelf());
    const engine::Animator& button = *At("Offers/Offer").Get<engine::Animator>();
    EXPECT_EQ(button.CurrentState(), "Still");
    Game.Arrange([](model::Club& club) { club.User->SpecialOffers.at(0)->IsNew = true; });
    Wait(1.2);
    EXPECT_EQ(button.CurrentState(), "ButtonScaleWiggle");

    Game.Clock.SetUnixSeconds(Game.Clock.UnixMilliseconds() / 1000 + 2 * 24 * 60 * 60);
    Game.Frames(30, 0.1);
    EXPECT_TRUE(Game.Club().User->SpecialOffers.empty());
    CloseAllPopups();
    EXPECT_FALSE(At("Offers/Offer").IsActiveSelf());
}

TEST_F(ShopScreens, TheOffersButtonLeadsToTheOfferThatItShows)
{
    Game.Arrange([](model::Club& club) {
        AddSpecialOffer(club, "offer_drinks");
        AddSpecialOffer(club, "offer_keys");
        club.User->SpecialOffers.front()->OfferExpirationTime.Add(-3600);
    });
    CloseAllPopups();
    EXPECT_EQ(
        At("Offers/Offer/Icon").Get<engine::Image>()->Sprite(), engine::Sprite::Load("icon_offer_keys"));
    Click("Offers/Offer");
    EXPECT_EQ(TextAt("Body/Title"), Loca::Get("offer_offer_keys_title"));
}

TEST_F(ShopScreens, AnOffersCardTurnsThePopupToItAndOnlySomeOffersHaveASign)
{
    Game.Arrange([](model::Club& club) {
        AddSpecialOffer(club, "offer_drinks");
        AddSpecialOffer(club, "offer_keys_big");
    });
    Settle();
    EXPECT_FALSE(Find("Sign") || Find("Upper") || Find("Lower"));
    const auto offer = Game.Club().User->SpecialOffers.back();
    const auto prefab =
        engine::Prefab::Parse("Card < styles/OfferPreview + Rect Anchors=\"bottom left\" Margin=8");
    engine::Object& card = engine::Instantiate(*prefab, At("."));
    card.Get<SpecialOfferPreviewViewModel>()->Show(
        offer, Game.Get<ISpecialOffersManager>()->GetTemplate(offer->Id));
    Settle();
    Click(card);
    Look("offer_sign");
    EXPECT_EQ(TextAt("Body/Title"), Loca::Get("offer_offer_keys_big_title"));
    EXPECT_TRUE(Find("Sign") && Find("Upper") && Find("Lower"));
    Click(*card.FindChild("Buy"));
    Confirm();
    EXPECT_EQ(Count("product_booster_key"), 35);

    Game.Arrange([](model::Club& club) {
        const auto package = engine::MakeRef<VOSpecialOffer>(club.User->SpecialOffers.front()->Clone());
        package->OfferType = PaymentItemCategory::package;
        club.User->SpecialOffers.push_back(package);
        RemoveOffersOfType(club, PaymentItemCategory::common);
    });
    ASSERT_EQ(Game.Club().User->SpecialOffers.size(), 1u);
    EXPECT_EQ(Game.Club().User->SpecialOffers.front()->OfferType, PaymentItemCategory::package);
    EXPECT_TRUE(FindBuyableOffer(Game.Club(), "offer_drinks"));
}

TEST_F(ShopScreens, APackageHasTheSignOfItsTexts)
{
    Game.Get<net::IChanges>()->Adopt([](model::Club& club) {
        engine::ReadJson(R"({"payment_packages": [{"package_id": "offer.offer.keys.big", "duration": 80}],
            "payment_configs": [{"package_name": "offer.offer.keys.big", "type": "package"}]})",
            *club.Templates->Payments);
        UnlockPaymentPackage(club, "offer.offer.keys.big");
    });
    Settle();
    Look("package_sign");
    EXPECT_TRUE(Find("Sign"));
    EXPECT_EQ(TextAt("Body/Badge/Sign/Text"), Loca::Get("offer_offer_keys_big_sign_text"));
}

TEST_F(ShopScreens, ATimedPackageShowsItselfAndEnds)
{
    Game.Get<net::IChanges>()->Adopt([](model::Club& club) {
        engine::ReadJson(
            R"({"payment_packages": [{"package_id": "starter", "duration": 8, "original_price": 20}],
            "payment_configs": [{"package_name": "starter", "type": "package"}]})",
            *club.Templates->Payments);
        UnlockPaymentPackage(club, "starter");
    });
    Settle();
    Click("Body/Collect");
    Click("Offers/Packages/#0");
    ASSERT_TRUE(Popup());
    EXPECT_FALSE(Find("Sign"));
    Look("package");
    Game.Frames(100, 0.1);
    EXPECT_FALSE(Popup());
    EXPECT_TRUE(Game.Club().User->UnlockedPaymentPackages.empty());
    EXPECT_TRUE(At("Offers/Packages").Get<ui::ListConfig>()->Rows<engine::Object>().empty());
}

}
}
