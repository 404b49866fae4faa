#include "app/LanguageHelper.h"
#include "app/ServiceConfig.h"
#include "app/settings/AccountNotifications.h"
#include "app/settings/PublisherPages.h"
#include "app/settings/SettingsManager.h"
#include "core/Logger.h"
#include "feedback/popups/BaseNotification.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/sound/SoundManager.h"
#include "model/app/LevelChanges.h"
#include "net/Changes.h"
#include "support/Visitor.h"
#include "ui/Navigator.h"
#include "ui/lists/SwipeList.h"

namespace app {
namespace {

using engine::Key;

TEST(SettingsWindows, WhatIsSetIsHeardAtOnceAndSurvivesARestart)
{
    {
        test::Visitor visitor;
        visitor.Game.Arrange(
            [](model::Club& club) { club.User->CurrentXp = 1; }); // New clubs forget volumes.
        visitor.Hand.Click(*visitor.Game.Runtime.FindObject("Settings"));
        visitor.Wait(0.6);
        EXPECT_EQ(visitor.TextAt("Body/Content/Sound/Volume/SoundPercent"), "100%");
        EXPECT_EQ(visitor.TextAt("Body/Content/Music/Volume/MusicPercent"), "43%");
        visitor.Click("Body/Content/Music/Volume/MusicSlider");
        EXPECT_NEAR(visitor.Game.Get<feedback::IMusicManager>()->MusicVolume(), -8.94, 0.05);
        visitor.Click("Body/Content/Sound/Top/SoundSwitch");
        EXPECT_EQ(visitor.Game.Get<feedback::ISoundManager>()->SFXVolume(), -80);

        visitor.Hand.TabTo(visitor.At("Body/Menu/Reminders"));
        visitor.Hand.Press(Key::Return);
        EXPECT_EQ(visitor.Hand.Marked(), &visitor.At("Body/Menu/Reminders"));
        visitor.Click("Body/Content/Stamina/Switch");
        visitor.Hand.Press(Key::Back);
        visitor.Wait(0.6);
        EXPECT_EQ(visitor.Window(), "MainWindow");
        visitor.Game.ExpectSameOnServer();
    }
    test::Visitor visitor;
    const Settings& settings = *visitor.Game.Club().User->Settings;
    EXPECT_FALSE(settings.SoundEnabled || settings.NotificationStaminaFullEnabled);
    EXPECT_TRUE(settings.MusicEnabled && settings.NotificationIncomeFullEnabled);
    EXPECT_EQ(visitor.Game.Get<feedback::ISoundManager>()->SFXVolume(), -80);
    EXPECT_NEAR(visitor.Game.Get<ISettingsManager>()->MusicVolume(), -8.94, 0.05);
}

TEST(SettingsWindows, TheGameSettingsPopupIsSavedWithTheWindow)
{
    test::Visitor visitor;
    visitor.Open("SettingsWindow");
    const engine::Handle<ui::BaseWindow> window =
        visitor.Game.Get<ui::INavigator>()->CurrentNavigate()->WindowInstance;
    const auto data = engine::MakeRef<GameSettingsNotificationData>();
    data->Title = "Game";
    data->Settings = *visitor.Game.Club().User->Settings;
    const feedback::NotificationButton save{
        "Save", [&](feedback::INotification& popup) {
            window->GetObject().Send(
                "OnSaveSettings", engine::Handle(dynamic_cast<GameSettingsNotification*>(&popup)));
        }};
    visitor.Game.Get<core::IMessageBus>()->Publish(
        feedback::ShowPopupMessage(&visitor, {"GameSettingsNotification", {save}, data}));
    visitor.Wait(1);
    visitor.Click("Body/Panel/More/Visitors/None", 0.1);
    visitor.Click("Body/Panel/More/Effects", 0.1);
    visitor.Click("Body/Panel/More/Animations", 0.1);
    visitor.Click("Body/Panel/More/BlockVisitors", 0.1);
    visitor.Look("game_settings");
    visitor.Answer(0);
    visitor.Hand.Press(Key::Back);
    visitor.Wait(0.6);
    visitor.Game.ExpectSameOnServer();
    const Settings& settings = *visitor.Game.Club().User->Settings;
    EXPECT_TRUE(settings.AnimationsDisabled);
    EXPECT_EQ(settings.PopupNotificationFilterLevel, NotificationFilter::NewVisitor);
    EXPECT_TRUE(settings.AllowFriendRequests);
}

TEST(SettingsWindows, ReturnDoesNotDeleteTheClubButDeleteDoes)
{
    const engine::Subscription log = core::WriteLogToConsole();
    core::MongoId former;
    {
        test::Visitor visitor;
        former = visitor.Game.Club().User->Id;
        visitor.Open("SettingsWindow");
        visitor.Click("Body/Content/Delete/Button");
        visitor.Hand.Press(Key::Return);
        visitor.Wait(0.6);
        EXPECT_EQ(visitor.Window(), "SettingsWindow");
        visitor.Click("Body/Content/Delete/Button");
        visitor.Look("delete");
        const size_t popups = visitor.Game.Popups.size();
        visitor.Click("Body/Panel/Buttons/#0");
        visitor.Game.RunUntil([&] { return visitor.Game.Popups.size() > popups; });
        visitor.Wait(1);
        EXPECT_EQ(visitor.Popup()->GetData()->Title, "Your club is gone");
        visitor.Hand.Press(Key::Return);
        visitor.Game.RunUntil([&] { return visitor.Game.Runtime.IsQuitting(); });
        EXPECT_EQ(visitor.Game.Runtime.Run(), 0) << "nothing of a deleted club is lost";
    }
    EXPECT_NE(test::LocalGame().Club().User->Id, former);
}

TEST(SettingsWindows, NewLevelsSurviveARestartAndStandInTheDiaryNewestFirst)
{
    {
        test::LocalGame game;
        game.Arrange(
            [](model::Club& club) { club.User->CurrentXp = GetLevelTemplateByLevel(club, 3)->NeededXp; });
        game.Get<net::IChanges>()->Make(LevelUpCommand());
        game.ExpectSameOnServer();
    }
    test::Visitor visitor;
    EXPECT_EQ(visitor.Game.Club().User->CurrentLevel, 3);
    visitor.Open("SystemlogWindow");
    visitor.Look("diary");
    const ui::SwipeListConfig& list = *visitor.At("Body/Content/Entries").Get<ui::SwipeListConfig>();
    EXPECT_EQ(visitor.TextAt("Body/Content/Entries/Window/Content/#0/Message"), "Reached level 3");
    visitor.Click("Body/Content/Filters/#0");
    EXPECT_EQ(list.Count(), 0);
    visitor.Click("Body/Menu/Credits");
    visitor.Click("Body/Menu/Diary");
    EXPECT_EQ(list.Count(), 2);
}

TEST(PublisherPages, ValuesAreEscapedInTheAddressAndHashedAsTheyAre)
{
    PublisherPages pages;
    GetUserResponse user;
    user.SupportId = "a&b c";
    user.CurrentLevel = 7;
    EXPECT_FALSE(pages.SupportPage(user) || pages.LegalPage("/terms"));
    pages.Configure(ServiceConfig(R"(<config><maxRetries>3</maxRetries><timeout>20</timeout>
        <maxTimeout>30</maxTimeout><publisher><domain>example.org</domain><gameid>12</gameid>
        <support>https://example.org/help?</support></publisher></config>)"));
    EXPECT_EQ(pages.LegalPage("/terms"), "https://en.example.org/terms");
    EXPECT_EQ(pages.SupportPage(user),
        "https://example.org/help?lang=&user=a%26b%20c&game=12&server=&userlevel=7&hash="
            + CryptoHelper::CreateMD5("a&b c12") + "&isApp=1");
}

}
}
