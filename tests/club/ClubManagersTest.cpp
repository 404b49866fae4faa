#include "app/settings/SettingsManager.h"
#include "club/LookManagers.h"
#include "club/PlayerManager.h"
#include "club/TeamManager.h"
#include "core/Localization.h"
#include "engine/base/Files.h"
#include "engine/base/Settings.h"
#include "feedback/popups/PopupMessages.h"
#include "model/app/LevelChanges.h"
#include "model/club/PlayerRules.h"
#include "model/park/EmployeeRules.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "products/ConsumablesManager.h"
#include "support/Clubs.h"
#include "support/Game.h"
#include "support/OpenPopup.h"

#include <algorithm>

namespace club {
namespace {

using Popup = ITeamManager::Popup;
using test::Footballer;

class ClubManagers : public testing::Test, public test::LocalGame {
protected:
    // Presses a button of the popup that was asked for last.
    void Press(size_t button)
    {
        test::OpenPopup popup;
        const feedback::NotificationDelegate onClick = Asked.back().Buttons.at(button).OnClick;
        onClick(popup);
    }

    bool IsBlocked()
    {
        return Get<ITeamManager>()->ValidateTeamForMatch(Popup::Show, [this] { ++Starts; });
    }

    std::vector<feedback::NotificationConfig> Asked;
    int Starts = 0;

private:
    engine::Subscription _asking = Get<core::IMessageBus>()->Subscribe<feedback::ShowPopupMessage>(
        [this](auto& message) { Asked.push_back(message.Config); });
};

TEST_F(ClubManagers, AMatchStartsOnlyWhenEveryObstacleIsGone)
{
    EXPECT_FALSE(IsBlocked());
    Arrange([](model::Club& club) {
        Footballer(club, 0).CurrentStamina = Footballer(club, 4).CurrentStamina = 0;
        Footballer(club, 2).MatchesPlayed = Footballer(club, 2).CurrentContractTime;
        Footballer(club, 5).CurrentStamina = 1;
    });
    EXPECT_TRUE(Get<ITeamManager>()->ValidateTeamForMatch(Popup::None));
    EXPECT_TRUE(Asked.empty());

    EXPECT_TRUE(IsBlocked());
    EXPECT_EQ(Asked.back().Type, "RefillStaminaNotification");
    Press(0);
    EXPECT_EQ(products::GetProductCount(Club(), "product_drink_bronze"), 10);
    EXPECT_EQ(Starts, 0) << "a contract is still missing";
    Press(1);
    EXPECT_EQ(economy::BalanceOf(Club(), economy::Currency::Default), 800);
    EXPECT_EQ(Starts, 1);
    ExpectSameOnServer();
}

TEST_F(ClubManagers, TooFewDrinksAreNotTouchedAndTheRetiredGetNoContract)
{
    Arrange([](model::Club& club) {
        for (const size_t tired : {0, 1, 2})
            Footballer(club, tired).CurrentStamina = 0;
        products::RemoveProduct(club, "product_drink_bronze", 10);
        Footballer(club, 3).MatchesPlayed = Footballer(club, 3).MaxContractTime;
    });
    EXPECT_TRUE(IsBlocked());
    Press(0);
    EXPECT_EQ(products::GetProductCount(Club(), "product_drink_bronze"), 2);

    Clock.SetUnixSeconds(Club().Now.ToLong() + 31 * 60); // Rest helps too, and nothing is written for it.
    core::EpochTime::UpdateNow();
    EXPECT_TRUE(IsBlocked());
    EXPECT_EQ(Asked.back().Type, "PlayerRetiredNotification");
    EXPECT_EQ(Starts, 0);
    EXPECT_EQ(Get<IPlayerManager>()->GetStamina(Footballer(Club(), 0)), 1);
    EXPECT_EQ(Footballer(Club(), 0).CurrentStamina, 0);
}

TEST_F(ClubManagers, WhoCannotPayForTheWholeLineupPaysNothing)
{
    using economy::Currency;
    for (const Currency currency : {Currency::Premium, Currency::Default}) {
        const bool isStamina = currency == Currency::Premium;
        const int64_t money = isStamina ? 2 : 500; // It is enough for two of three.
        Arrange([=](model::Club& club) {
            economy::ChangeBalance(club, currency, money - economy::BalanceOf(club, currency));
            for (const size_t index : {0, 1, 2}) {
                VOPlayer& player = Footballer(club, index);
                player.CurrentStamina = isStamina ? 0 : 1;
                player.MatchesPlayed = isStamina ? 0 : player.CurrentContractTime;
            }
        });
        EXPECT_TRUE(IsBlocked());
        Press(1);
        EXPECT_EQ(economy::BalanceOf(Club(), currency), money);
    }
    EXPECT_EQ(Starts, 0);
    ExpectSameOnServer();
}

TEST_F(ClubManagers, ATrainingRaisesTheLevelAndEachFootballerIsCelebrated)
{
    for (const size_t index : {6, 7}) {
        Arrange([index](model::Club& club) {
            VOPlayer& player = Footballer(club, index);
            player.Xp = GetPlayerLevelTemplateByLevel(*club.Templates, player.Level + 1)->NeededXp - 1;
        });
        EXPECT_TRUE(Get<products::IConsumablesManager>()->Consume(
            "product_training_bronze", Footballer(Club(), index)));
        EXPECT_EQ(Footballer(Club(), index).AvailableStatPoints, 1);
    }
    ASSERT_EQ(Asked.size(), 2U);
    EXPECT_FALSE(Asked[0].Data->Equals(*Asked[1].Data));
    ExpectSameOnServer();
}

TEST_F(ClubManagers, NewThingsAreMarkedUntilTheyWereSeen)
{
    Arrange([](model::Club& club) {
        products::AddProduct(club, "product_forward_gold", 2, "5a0b00000000000000000001");
        products::AddProduct(club, "product_emblem_colour_09", 1, "look");
    });
    const auto players = Get<IPlayerManager>();
    const auto colours = Get<IColourManager>();
    players->SellPlayer(*players->GetNewUserPlayers().at(0));
    EXPECT_EQ(players->GetNewUserPlayers(), std::vector{Club().User->Players.back()});
    EXPECT_EQ(colours->GetNewColours(ColourCategory::Emblem).size(), 1U);
    EXPECT_TRUE(colours->GetNewColours(ColourCategory::Avatar).empty());
    players->ResetNewPlayers();
    colours->ResetNewColours(ColourCategory::Emblem);
    EXPECT_TRUE(players->GetNewUserPlayers().empty());
    EXPECT_TRUE(colours->GetNewColours(ColourCategory::Emblem).empty());
}

TEST_F(ClubManagers, EveryPartOfAFigureIsInTheManifest)
{
    const auto avatars = Get<IAvatarManager>();
    for (const auto& part : Club().Templates->Avatars->EquipmentTemplates) {
        EXPECT_NO_THROW(avatars->GetEquipmentDefinition(part->Id));
        EXPECT_NO_THROW(avatars->GetDefinitionOrFallback("unknown", part->Type));
        EXPECT_NO_THROW(avatars->GetRandomEquipment(part->Type));
    }
}

TEST_F(ClubManagers, AnEmployeeLeavesByHimselfAndSettingsReachTheServer)
{
    Arrange([](model::Club& club) { economy::ChangeBalance(club, economy::Currency::Default, 1000); });
    Get<net::IChanges>()->Make(park::BuyEmployeeRequest{.TemplateId = "trainer_1"});
    Get<app::ISettingsManager>()->ChangeFriendFeatureEnabled(false);
    Arrange([](model::Club& club) { club.User->Employees.at(0)->ExpirationTime = club.Now; });
    Frames(100, 0.1);
    EXPECT_TRUE(Club().User->Employees.empty());
    EXPECT_FALSE(Club().User->Settings->AllowFriendRequests);
    ExpectSameOnServer();
}

TEST(SettingsManager, TheVolumesAndOneHintOfLowMemoryOutlastARestart)
{
    const auto start = [](const std::function<void(test::LocalGame&, app::ISettingsManager&)>& play) {
        engine::Settings::Stored() = engine::Settings(engine::DataFolder() / "settings.json");
        test::LocalGame game;
        play(game, *game.Get<app::ISettingsManager>());
        game.Save();
    };
    start([](test::LocalGame& game, app::ISettingsManager& settings) {
        EXPECT_EQ(settings.MusicVolume(), -12);
        settings.SetMusicVolume(-30);
        settings.SetSFXVolume(-6);
        game.Arrange([](model::Club& club) { app::GrantXp(club, 1); });
        game.Get<core::IMessageBus>()->Publish(app::MemoryWarningReceivedMessage{&game});
    });
    for (const int hints : {1, 0}) {
        start([hints](test::LocalGame& game, app::ISettingsManager& settings) {
            EXPECT_EQ(settings.MusicVolume(), -30);
            EXPECT_EQ(settings.SFXVolume(), -6);
            EXPECT_TRUE(settings.Settings()->LowMemoryActive);
            EXPECT_EQ(std::ranges::count(game.Popups, core::Loca::Get("low_memory_active_hint_text")), hints);
        });
    }
}

}
}
