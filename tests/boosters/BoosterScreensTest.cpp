#include "boosters/BoosterCards.h"
#include "boosters/BoosterManager.h"
#include "engine/base/Settings.h"
#include "feedback/BaseNotification.h"
#include "feedback/SoundManager.h"
#include "feedback/ToolTipManager.h"
#include "model/boosters/BoosterChanges.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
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

    // Opens the pack that waits, skips its dealing, and waits for the server.
    void Deal()
    {
        Click("Tap", 0.1);
        Click("Tap", 0.1);
        Game.RunUntil([this] { return At("Overview").IsActive(); });
        Wait(0.3);
    }

    // Turns a card, and skips its announcement if it has one.
    void Turn(int index)
    {
        const int before = CountRevealed(*FindOpenBooster(Club()));
        Click(Place(index), Keys() > 0 && before >= 3 ? 1.3 : 0.1);
        for (int taps = 0; taps < 3 && !Popup() && At("Announcement").IsActive(); ++taps)
            Click("Announcement", 0.3);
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
    player.Click("Help");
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
    EXPECT_EQ(
        player.At(Opener::Place(5)).Get<BoosterItemViewModel>()->Item()->ProductId, "product_forward_bronze");
    player.Click(Opener::Place(5)); // A turned card does not turn again.
    player.Hand.Hover({5, 300});
    player.Hand.Hover(test::Hand::MiddleOf(player.At(Opener::Place(5))));
    player.Wait(0.8);
    EXPECT_TRUE(feedback::ToolTipManager::Instance().Current());
    player.Look("opening_6_tooltip");
    player.Turn(0);
    EXPECT_FALSE(player.At(kTake).IsActive());
    player.Turn(1);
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

TEST(BoosterScreens, APackIsOpenedWithTheKeyboardAlone)
{
    Opener player;
    const auto press = [&](const std::string& path, double thenWait) {
        player.Hand.TabTo(player.At(path));
        player.Hand.Press(engine::Key::Return);
        player.Wait(thenWait);
    };
    player.Open("BoosterWindow");
    press("Offers/Body/Window/Packs/#0/Open", 1.6);
    press("Tap", 2.4);
    player.Game.RunUntil([&] { return player.At("Overview").IsActive(); });
    for (const int place : {0, 1, 2})
        press(Opener::Place(place), 0.4);
    player.Look("opening_by_keys");
    press(kTake, 0.6);
    EXPECT_EQ(player.Window(), "MainWindow");
    EXPECT_TRUE(player.Club().User->Boosters.empty());
}

TEST(BoosterScreens, ALegendaryCardAnnouncesItself)
{
    Opener player;
    player.Game.Arrange([](model::Club& club) {
        VOBooster& pack = *club.User->Boosters.front();
        pack.TemplateId = "booster_gold";
        pack.Opened = true;
        for (const char digit : std::string("12345678")) {
            pack.Items.push_back(engine::MakeRef<VOBoosterItem>(
                VOBoosterItem{.Id = std::string(24, digit), .ProductId = "product_star_part_09"}));
        }
    });
    player.Game.Get<IBoosterManager>()->ShowOpenBooster();
    player.Wait(0.5);
    player.Deal();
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

TEST(BoosterScreens, AnOpeningThatTheServerRefusesLeavesNobodyWaiting)
{
    Opener player;
    player.Game.Get<net::IChanges>()->Adopt([](model::Club& club) { AddBooster(club, "booster_gold"); });
    player.Game.Get<IBoosterManager>()->OpenBooster("booster_gold");
    player.Game.RunUntil([&] { return player.Popup() != nullptr; });
    EXPECT_EQ(player.Popup()->PopupType(), "ErrorNotification");
}

TEST(BoosterScreens, ClosingTheGameAtAnyStepShowsTheSameCardsAgain)
{
    std::string cards;
    std::set<std::string> shown;
    {
        Opener player;
        // The device forgets what it knows about a club without any experience.
        player.Game.Arrange([](model::Club& club) { club.User->CurrentXp = 1; });
        player.Game.Get<net::IChanges>()->Make(BuyBoosterRequest{.TemplateId = "booster_silver"});
        player.Game.Save();
    }
    {
        Opener player;
        ASSERT_TRUE(player.Game.Get<IBoosterManager>()->OpenBooster("booster_silver"));
        EXPECT_FALSE(player.Game.Get<IBoosterManager>()->OpenBooster("booster_tutorial"));
        cards = engine::ToJson(FindOpenBooster(player.Club()));
        player.Game.Save();
    }
    {
        Opener player;
        ASSERT_EQ(player.Window(), "BoosterGameWindow");
        const engine::Ref<VOBooster> pack = FindOpenBooster(player.Club());
        EXPECT_EQ(engine::ToJson(pack), cards);
        player.Deal();
        player.Turn(0);
        player.Turn(1);
        player.Game.Save();
        player.Game.Arrange(
            [](model::Club& club) { products::RemoveProduct(club, PRODUCT_ID_BOOSTER_KEY, 4); });
        player.Game.Save();

        // The server never heard of three more cards, and the key is enough for only two of them.
        shown = player.ShownCards();
        std::string stored = engine::Settings::Stored().GetText("revealed_booster_items");
        for (const auto& card : pack->Items) {
            if (!card->Opened && stored.size() < 5 * 24)
                stored += "," + card->Id.Value();
            if (!card->Opened && shown.size() < 4)
                shown.insert(card->Id.Value());
        }
        engine::Settings::Stored().SetText("revealed_booster_items", stored);
    }
    std::string taken;
    {
        Opener player;
        player.Deal();
        EXPECT_EQ(player.ShownCards(), shown);
        EXPECT_EQ(player.Keys(), 0);
        player.Click(kTake);
        player.Game.ExpectSameOnServer();
        taken = engine::ToJson(player.Club().User->Players) + engine::ToJson(player.Club().User->Warehouse);
    }
    Opener player;
    EXPECT_EQ(player.Window(), "MainWindow");
    EXPECT_EQ(
        engine::ToJson(player.Club().User->Players) + engine::ToJson(player.Club().User->Warehouse), taken);
}

}
}
