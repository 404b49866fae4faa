#include "boosters/BoosterCards.h"
#include "boosters/BoosterManager.h"
#include "core/Localization.h"
#include "feedback/popups/BaseNotification.h"
#include "feedback/sound/SoundManager.h"
#include "feedback/tooltips/ToolTipManager.h"
#include "model/boosters/BoosterChanges.h"
#include "model/boosters/VOBoosterTemplate.h"
#include "model/club/PlayerGeneration.h"
#include "model/products/WarehouseRules.h"
#include "net/BatchManager.h"
#include "net/Changes.h"
#include "products/ProductViews.h"
#include "support/Visitor.h"

#include <gtest/gtest.h>

#include <set>

namespace boosters {
namespace {

using economy::Currency;

constexpr const char* kTake = "Overview/Footer/Take";

struct Opener : test::Visitor {
    const model::Club& Club() const { return Game.Club(); }
    int Keys() const { return products::GetProductCount(Club(), PRODUCT_ID_BOOSTER_KEY); }
    static std::string Place(int index) { return "Table/Cards/#" + std::to_string(index); }

    // Nothing that the player does from now on reaches the server, so the end of this object is a kill.
    void CutTheLine()
    {
        Game.Save();
        Game.Get<net::IBatchManager>()->LazyBatch().Hold();
    }

    // Shows a pack that is open already and has this product on all of its cards.
    void DealEight(const core::MongoId& productId)
    {
        Game.Arrange([productId](model::Club& club) {
            VOBooster& pack = *club.User->Boosters.front();
            pack.TemplateId = "booster_gold";
            pack.Opened = true;
            const products::VOProductTemplate& product = products::ProductOf(club, productId);
            for (const char digit : std::string("12345678")) {
                const core::MongoId id = std::string(24, digit);
                pack.Items.push_back(engine::MakeRef<VOBoosterItem>(VOBoosterItem{.Id = id,
                    .ProductId = productId,
                    .Specialinfo = product.PlayerInfo ? club::CreatePlayer(club, product, id) : nullptr}));
            }
        });
        Game.Get<IBoosterManager>()->ShowOpenBooster();
        Wait(0.5);
        Deal();
    }

    // Opens the pack that waits, skips its dealing, and waits for the server.
    void Deal()
    {
        Click("Tap", 0.1);
        Click("Tap", 0.1);
        Game.RunUntil([this] { return At("Overview").IsActive(); });
        Wait(0.3);
    }

    // Turns a card, and skips its announcement if it has one. After the last free one it waits until
    // a click costs a key.
    void Turn(int index)
    {
        const int before = CountRevealed(*FindOpenBooster(Club()));
        Click(Place(index), Keys() > 0 && before >= 3 ? 1.3 : 0.1);
        for (int taps = 0; taps < 3 && !Popup() && At("Announcement").IsActive(); ++taps)
            Click("Announcement", 0.3);
        if (before == 2)
            Wait(0.8);
    }

    int HiddenPlace() const
    {
        int index = 0;
        while (At(Place(index)).Get<BoosterItemViewModel>()->Item())
            ++index;
        return index;
    }

    std::set<std::string> ShownCards() const
    {
        std::set<std::string> ids;
        for (const BoosterItemViewModel* place : At("Table").GetAllBelow<BoosterItemViewModel>()) {
            if (place->Item())
                ids.insert(place->Item()->Id.Value());
        }
        return ids;
    }
};

TEST(BoosterScreens, TheWelcomePackIsOpenedWithFreeCardsAndKeys)
{
    Opener player;
    const size_t squad = player.Club().User->Players.size();
    player.Open("BoosterWindow");
    player.Look("packs");
    player.Click("Offers/Header/HelpButton");
    player.Look("packs_help");
    player.Hand.Press(engine::Key::Back);
    EXPECT_FALSE(player.At("Help").IsActive());
    EXPECT_EQ(player.Window(), "BoosterWindow");
    player.Click("Offers/Body/Window/Packs/#0/Open", 0.7);
    player.Look("packs_flight");
    player.Wait(1.5);
    ASSERT_EQ(player.Window(), "BoosterGameWindow");
    player.Hand.Press(engine::Key::Back);
    EXPECT_FALSE(player.At("Chest/Hand").IsActive());
    player.Wait(4.5);
    EXPECT_TRUE(player.At("Chest/Hand").IsActive());
    EXPECT_EQ(player.Game.Get<feedback::IMusicManager>()->GetCurrentSoundLoop(), "lr_booster_loop");
    player.Look("opening_1_pack");

    player.Click("Tap", 0.65);
    player.Look("opening_2_burst");
    player.Wait(0.65);
    player.Look("opening_3_deal");
    player.Wait(1.8);
    player.Game.RunUntil([&] { return player.At("Overview").IsActive(); });
    player.Look("opening_4_cards");
    player.Click(Opener::Place(5), 0.25);
    player.Look("opening_5_turned");
    EXPECT_EQ(player.At(Opener::Place(5)).Get<BoosterItemViewModel>()->Item()->ProductId,
        "product_forward_welcome");
    player.Click(Opener::Place(5)); // A turned card does not turn again.
    player.Hand.Hover({5, 300});
    player.Hand.Hover(test::Hand::MiddleOf(player.At(Opener::Place(5))));
    player.Wait(0.8);
    EXPECT_TRUE(feedback::ToolTipManager::Instance().Current());
    player.Look("opening_6_tooltip");
    player.Turn(0);
    EXPECT_FALSE(player.At(kTake).IsActive());
    player.Click(Opener::Place(1), 0.1);
    player.Click(Opener::Place(2), 0.8); // One click too many.
    EXPECT_EQ(player.Keys(), 5);

    player.Click(Opener::Place(2), 0.4);
    player.Look("opening_7_key");
    player.Click(Opener::Place(3), 0.1); // Nothing else can be pressed while the key flies.
    player.Click(kTake, 1);
    EXPECT_EQ(player.Keys(), 4);
    EXPECT_EQ(player.ShownCards().size(), 4U);
    for (const int place : {3, 4, 6, 7})
        player.Turn(place);
    player.Wait(0.6);
    player.Look("opening_8_all");

    player.Click(kTake, 0.05);
    player.Click(kTake, 0.4);
    player.Look("opening_9_taken");
    player.Wait(2);
    EXPECT_EQ(player.Window(), "MainWindow");
    EXPECT_EQ(player.Game.Get<feedback::IMusicManager>()->GetCurrentSoundLoop(), "lr_menu_loop");
    EXPECT_EQ(player.Club().User->Players.size(), squad + 1);
    EXPECT_EQ(BalanceOf(player.Club(), Currency::Default), 1800);
    player.Game.ExpectSameOnServer();
}

TEST(BoosterScreens, TheTooltipOfAPackCoversNoButton)
{
    Opener player;
    player.Open("BoosterWindow");
    const auto boxOf = [](engine::Object& object) {
        const engine::Rect& rect = engine::Rect::Of(object);
        return engine::Box::At(rect.ToScreen({0, 1}), rect.ToScreen({1, 0}) - rect.ToScreen({0, 1}));
    };
    for (const float height : {130.f, 620.f}) {
        player.Hand.Hover({1000, height});
        player.Wait(1.5);
        player.Look("packs_tooltip");
        engine::Object& tooltip =
            engine::Handle(player.Game.Runtime.FindFirst<feedback::BaseToolTipView>())->GetObject();
        for (engine::Button* const button : player.At("Offers").GetAllBelow<engine::Button>())
            EXPECT_TRUE(boxOf(tooltip).Within(boxOf(button->GetObject())).IsEmpty())
                << button->GetObject().Path();
        player.Hand.Hover({5, 5});
    }
}

TEST(BoosterScreens, APackIsPaidOnceAndKeysAreBoughtAtTheTable)
{
    Opener player;
    player.Game.Arrange([](model::Club& club) {
        club.User->Boosters.clear();
        products::RemoveProduct(club, PRODUCT_ID_BOOSTER_KEY, 5);
    });
    player.Open("BoosterWindow");
    player.Click("Offers/Body/Window/Packs/#2/Buy"); // The gold pack is too dear.
    ASSERT_TRUE(player.Popup());
    player.Popup()->Close();
    player.Wait(0.6);
    player.Click("Offers/Body/Window/Packs/#1/Buy", 0.1);
    player.Click("Flight", 0.3);
    ASSERT_EQ(player.Window(), "BoosterGameWindow");
    EXPECT_EQ(BalanceOf(player.Club(), Currency::Booster_point), 0);
    player.Deal();
    for (const int place : {0, 1, 2, 3})
        player.Turn(place);
    player.Wait(0.5);
    ASSERT_TRUE(player.Popup());
    player.Look("opening_keys_popup");
    player.Click("Body/Panel/More/Do", 1.5);
    EXPECT_EQ(player.TextAt("Overview/Footer/Keys/Amount"), "1");
    player.Turn(3);
    EXPECT_EQ(player.ShownCards().size(), 4U);
    EXPECT_EQ(player.Keys(), 0);

    // At the shop's limit no further key is offered.
    player.Game.Arrange(
        [](model::Club& club) { products::GetProduct(club, PRODUCT_ID_BOOSTER_KEY)->BuyCount = 1'000'000; });
    player.Click("Overview/Footer/Keys");
    EXPECT_FALSE(player.At("Body/Panel/More/Do").IsActive());
    player.Click("Body/Panel/Close");

    // Whoever leaves without his cards finds them again behind the shop's door.
    const std::set<std::string> shown = player.ShownCards();
    player.Open("MainWindow");
    player.Open("BoosterWindow");
    ASSERT_EQ(player.Window(), "BoosterGameWindow");
    player.Deal();
    EXPECT_EQ(player.ShownCards(), shown);
    player.Click(kTake);
    player.Game.ExpectSameOnServer();
}

TEST(BoosterScreens, APackShowsWhatItBoostsAndIsKeptWhenItsDataIsFaulty)
{
    Opener player;
    const auto welcome = core::FindById(player.Club().Templates->Boosters, "booster_tutorial");
    welcome->Boosted = {{"product_star_part_09"}, {"withdrawn"}, {"product_money_800"}};
    player.Open("BoosterWindow");
    player.Click("Offers/Body/Window/Packs/#0/Boosted");
    player.Look("packs_boosted");
    EXPECT_EQ(player.At("Body").GetAllBelow<products::ProductCardView>().size(), 2U);
    player.Click("Body/Panel/Buttons/#0");

    player.Click("Offers/Body/Window/Packs/#0/Open", 2);
    EXPECT_EQ(player.Game.Popups.back(), core::Loca::Get("booster_cannot_open_text"));
    EXPECT_EQ(GetBoosterAmount(player.Club(), welcome->Id), 1);
    player.Click("Body/Panel/Buttons/#0");
    player.Hand.Press(engine::Key::Back);
    player.Wait(1);
    EXPECT_EQ(player.Window(), "MainWindow");
}

TEST(BoosterScreens, APackIsOpenedWithTheKeyboardAlone)
{
    Opener player;
    const auto press = [&](const std::string& path, double thenWait) {
        player.Hand.TabTo(player.At(path));
        player.Hand.Press(engine::Key::Return);
        player.Wait(thenWait);
    };
    player.Open("BoosterWindow");
    press("Offers/Body/Window/Packs/#0/Open", 0.1);
    for (int i = 0; i < 3; ++i) { // Return alone skips the flight, opens the pack and skips the deal.
        player.Hand.Press(engine::Key::Return);
        player.Wait(0.2);
    }
    player.Game.RunUntil([&] { return player.At("Overview").IsActive(); });
    EXPECT_EQ(player.Hand.Marked(), &player.At(Opener::Place(0)));
    for (const int place : {0, 1, 2})
        press(Opener::Place(place), 0.4);
    player.Look("opening_by_keys");
    press(kTake, 0.6);
    EXPECT_EQ(player.Window(), "MainWindow");
    EXPECT_TRUE(player.Club().User->Boosters.empty());
}

TEST(BoosterScreens, APopupOverAPackHasReturnUntilItIsClosed)
{
    Opener player;
    const auto tell = [&] {
        player.Game.Get<core::IMessageBus>()->Publish(
            feedback::ShowTextMessage(&player.Game, "You have opened a pack.", "A new cup!", ""));
    };
    const auto confirm = [&] {
        ASSERT_TRUE(player.Popup());
        player.Hand.Press(engine::Key::Return);
        player.Wait(1);
        EXPECT_FALSE(player.Popup());
    };
    player.Open("BoosterWindow");
    player.Click("Offers/Body/Window/Packs/#0/Open", 0.1);
    tell();
    player.WaitFor("BoosterGameWindow");
    player.Wait(1);
    player.Look("popup_over_a_pack");
    confirm();
    EXPECT_FALSE(player.At("Table").IsActive()) << "The pack is still closed.";

    player.Hand.Press(engine::Key::Return);
    EXPECT_TRUE(player.At("Table").IsActive());
    tell();
    player.WaitUntil([&] { return player.Game.Runtime.FindObject("Overview"); });
    confirm();
}

TEST(BoosterScreens, ALegendaryCardAnnouncesItself)
{
    Opener player;
    player.DealEight("product_star_part_09");
    player.Click(Opener::Place(0), 0.9);
    player.Look("rare_1_announced");
    EXPECT_FALSE(player.At("Announcement/Centre/Card/Word").IsActive());
    player.Wait(1);
    player.Look("rare_2_turned");
    EXPECT_TRUE(player.At("Announcement/Centre/Card/Word").IsActive());
    EXPECT_TRUE(player.ShownCards().empty());
    player.Wait(2.2);
    player.Look("rare_3_back");
    EXPECT_FALSE(player.At("Announcement").IsActive());
    EXPECT_EQ(player.ShownCards().size(), 1U);
}

TEST(BoosterScreens, OneTapTooManyAtTheEndOfAnAnnouncementTakesNoCardsAndCostsNoKey)
{
    Opener player;
    player.DealEight("product_star_part_09");
    for (const int place : {0, 1, 2})
        player.Turn(place);
    const int keys = player.Keys();
    player.Click(Opener::Place(3), 1.3);
    const glm::vec2 take = player.Hand.MiddleOf(player.At(kTake));
    for (bool isAnnounced = true; isAnnounced; player.Wait(0.1)) {
        isAnnounced = player.At("Announcement").IsActive();
        player.Hand.Down(take);
        player.Hand.Up();
    }
    player.Click(Opener::Place(4), 1.5);
    EXPECT_TRUE(FindOpenBooster(player.Club()));
    EXPECT_EQ(player.Keys(), keys - 1);
}

TEST(BoosterScreens, AGoldFootballerAnnouncesHimselfAndIsKeptWhenTheWindowGoesMeanwhile)
{
    Opener player;
    player.DealEight("product_forward_gold");
    player.Hand.TabTo(player.At(Opener::Place(2)));
    for (int i = 0; i < 3; ++i) { // Return turns the card, skips its trembling and sends it back.
        EXPECT_EQ(player.At("Announcement").IsActive(), i > 0);
        player.Look("gold_" + std::to_string(i));
        player.Hand.Press(engine::Key::Return);
        player.Wait(0.6);
    }
    EXPECT_EQ(player.Hand.Marked(), &player.At(Opener::Place(2)));

    player.Click(Opener::Place(0), 0.4);
    player.Open("MainWindow");
    player.Open("BoosterWindow");
    player.Deal();
    EXPECT_EQ(player.ShownCards().size(), 2U);
    player.Turn(player.HiddenPlace());
    player.Wait(0.5);
    player.Look("gold_3");
    EXPECT_EQ(player.ShownCards().size(), 3U);
}

TEST(BoosterScreens, WhoeverFetchesMoneyForAKeyComesBackToHisCards)
{
    Opener player;
    player.Game.Arrange([](model::Club& club) {
        economy::ChangeBalance(club, Currency::Default, -1000);
        economy::ChangeBalance(club, Currency::Premium, -10);
    });
    player.DealEight("product_dust_40");
    for (const int place : {0, 1, 2})
        player.Turn(place);
    const std::set<std::string> shown = player.ShownCards();
    player.Click("Overview/Footer/Keys");
    player.Click("Body/Panel/More/Do");
    player.Click("Body/Panel/Buttons/#0");
    ASSERT_NE(player.Window(), "BoosterGameWindow");
    player.Hand.Press(engine::Key::Back);
    player.Wait(1);
    ASSERT_EQ(player.Window(), "BoosterGameWindow");
    player.Deal();
    EXPECT_EQ(player.ShownCards(), shown);
    player.Look("opening_dust");
    player.Click(kTake);
    EXPECT_EQ(player.Window(), "MainWindow");
    EXPECT_EQ(BalanceOf(player.Club(), Currency::Dust), 120);
}

TEST(BoosterScreens, AnOpeningThatTheServerRefusesLeavesNobodyWaiting)
{
    Opener player;
    player.Game.Get<net::IChanges>()->Adopt([](model::Club& club) { AddBooster(club, "booster_gold"); });
    player.Game.Get<IBoosterManager>()->OpenBooster("booster_gold");
    player.Game.RunUntil([&] { return player.Popup() != nullptr; });
    EXPECT_EQ(player.Popup()->PopupType(), "ErrorNotification");
}

TEST(BoosterScreens, AKillBeforeTheServerKnowsTheCardsCostsNothingAndRollsNoOthers)
{
    const auto open = [](Opener& player) {
        EXPECT_TRUE(player.Game.Get<IBoosterManager>()->OpenBooster("booster_silver"));
        EXPECT_FALSE(player.Game.Get<IBoosterManager>()->OpenBooster("booster_tutorial"));
        std::string cards;
        for (const auto& card : FindOpenBooster(player.Club())->Items)
            cards += card->ProductId.Value() + (card->Specialinfo ? card->Specialinfo->Name : "") + " ";
        return cards;
    };
    const BuyBoosterRequest purchase{.TemplateId = "booster_silver"};
    std::string cards;
    {
        Opener player;
        player.CutTheLine();
        player.Game.Get<net::IChanges>()->Make(purchase);
        cards = open(player);
    }
    {
        Opener player;
        EXPECT_EQ(BalanceOf(player.Club(), Currency::Booster_point), 20);
        player.Game.Get<net::IChanges>()->Make(purchase);
        player.CutTheLine();
        EXPECT_EQ(open(player), cards);
        player.Wait(0.3);
        player.Click("Tap", 0.1);
        player.Click("Tap", 0.5);
        player.Click(Opener::Place(0)); // No card turns that the server has not rolled too.
        player.Look("opening_waiting");
        EXPECT_TRUE(player.At("Waiting").IsActive());
        EXPECT_TRUE(player.ShownCards().empty());
    }
    Opener player;
    EXPECT_EQ(player.Window(), "MainWindow");
    EXPECT_EQ(BalanceOf(player.Club(), Currency::Booster_point), 0);
    EXPECT_EQ(open(player), cards);
    player.Game.ExpectSameOnServer();
}

TEST(BoosterScreens, AKillWhileTurningOrTakingShowsTheSameCardsAgain)
{
    const auto possessions = [](const Opener& player) {
        const app::GetUserResponse& user = *player.Club().User;
        return engine::ToJson(user.Players) + engine::ToJson(user.Warehouse);
    };
    std::set<std::string> shown;
    size_t squad = 0;
    {
        // The welcome pack turns its cards in their order, and its club has no experience yet.
        Opener player;
        squad = player.Club().User->Players.size();
        player.Game.Arrange(
            [](model::Club& club) { products::RemoveProduct(club, PRODUCT_ID_BOOSTER_KEY, 4); });
        player.Game.Get<IBoosterManager>()->OpenBooster("booster_tutorial");
        player.Wait(0.3);
        player.Deal();
        player.Turn(0);
        player.CutTheLine();
        for (const int place : {1, 2, 3})
            player.Turn(place);
        shown = player.ShownCards();
        player.Click("Overview/Footer/Keys"); // The server never hears of this key, so its card is not kept.
        player.Click("Body/Panel/More/Do");
        player.Turn(4);
        ASSERT_EQ(player.ShownCards().size(), 5U);
    }
    {
        Opener player;
        ASSERT_EQ(player.Window(), "BoosterGameWindow");
        player.Deal();
        EXPECT_EQ(player.ShownCards(), shown);
        EXPECT_EQ(player.Keys(), 0);
        EXPECT_EQ(BalanceOf(player.Club(), Currency::Default), 1000);
        player.CutTheLine();
        player.Click(kTake);
        EXPECT_EQ(player.Club().User->Players.size(), squad + 1);
    }
    std::string taken;
    {
        Opener player;
        player.Deal();
        EXPECT_EQ(player.ShownCards(), shown);
        player.Click(kTake);
        player.Game.ExpectSameOnServer();
        taken = possessions(player);
    }
    Opener player;
    EXPECT_EQ(player.Window(), "MainWindow");
    EXPECT_EQ(player.Club().User->Players.size(), squad + 1);
    EXPECT_EQ(possessions(player), taken);
}

}
}
