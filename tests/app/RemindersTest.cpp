/*
 * Follows reminders from the club's state to the stored file, the plates in the game, the desktop
 * and its timer. The first two tests run a whole game and compare due times with the rules for
 * income and stamina. The last one builds only the manager, with a desktop that notes what it is
 * told, and moves the clock by hand. There the focus of the window decides between plate and
 * desktop, and destroying the manager hands what is left to the timer.
 */
#include "app/account/UserManager.h"
#include "app/reminders/PushNotificationsManager.h"
#include "app/settings/SettingsManager.h"
#include "core/Updater.h"
#include "engine/base/Files.h"
#include "engine/desktop/Desktop.h"
#include "engine/desktop/LocalNotifications.h"
#include "engine/input/Input.h"
#include "model/app/Settings.h"
#include "model/club/PlayerRules.h"
#include "model/club/TeamRules.h"
#include "model/park/IncomeRules.h"
#include "net/Changes.h"
#include "support/Visitor.h"
#include "ui/text/FadingText.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace app {
namespace {

using Type = PushNotificationType;
using Texts = std::vector<std::string>;

// Returns when that reminder is due by the file, or 0.
int64_t DueTime(Type type, const core::MongoId& uniqueId = {})
{
    // The file is read anew on each call, so the result shows what was really stored and not what
    // the manager remembers.
    const engine::LocalNotifications stored(engine::DataFolder());
    for (const engine::LocalNotification& waiting : stored.Waiting()) {
        if (waiting.Id == GetNotificationId(type, uniqueId))
            return waiting.Due;
    }
    return 0;
}

void WishAndTire(model::Club& club)
{
    // Both reminders need their switch on, and the tired player gives the stamina reminder
    // something to wait for.
    club.User->Settings->NotificationIncomeFullEnabled = club.User->Settings->NotificationStaminaFullEnabled =
        true;
    club.User->Players.front()->CurrentStamina = 0;
}

TEST(Reminders, ThePlatesTellOnceOfTheRestedTeamAndTheFullCashBox)
{
    test::Visitor visitor;
    visitor.Game.Arrange(WishAndTire);
    Texts told;
    // Only the first line of a plate is kept for the comparison.
    const engine::Subscription listening =
        visitor.Game.Get<core::IMessageBus>()->Subscribe<ui::ShowFadingTextMessage>(
            [&](auto& message) { told.push_back(message.Text.substr(0, message.Text.find('\n'))); });
    visitor.Game.Frames(40, 0.2);
    EXPECT_EQ(told, Texts());
    // A single frame of a whole day makes both reminders due at the same moment.
    visitor.Game.Frames(1, 24 * 3600);
    visitor.Game.Frames(10, 0.2);
    visitor.Look("reminder");
    EXPECT_EQ(told.size(), 1u) << "one plate covers the other";
    visitor.Game.Frames(60, 0.2);
    // Which of the two plates comes first is left open.
    std::ranges::sort(told);
    EXPECT_EQ(told, (Texts{"The cash box is full", "Your team has rested"}))
        << "the sponsors wait for the office";
}

TEST(Reminders, FollowTheClubAndItsSwitches)
{
    test::LocalGame game;
    game.Arrange(WishAndTire);
    const int64_t full = DueTime(Type::IncomeFull), rested = DueTime(Type::StaminaFull);
    EXPECT_EQ(full, game.Club().Now.ToLong() + *park::SecondsUntilFull(game.Club()));
    const club::VOPlayer& tired = *game.Club().User->Players.front();
    // The reminder is due in the very first second of full stamina: one second earlier some is
    // still lacking.
    EXPECT_EQ(StaminaAt(game.Club(), tired, core::EpochTime(rested)).Current, MaxStaminaOf(tired));
    EXPECT_LT(StaminaAt(game.Club(), tired, core::EpochTime(rested - 1)).Current, MaxStaminaOf(tired));

    game.Get<net::IChanges>()->Make(park::CollectIncomeCommand());
    EXPECT_GT(DueTime(Type::IncomeFull), full);
    // With the player refilled there is nothing to wait for, so the reminder is withdrawn.
    game.Arrange([](model::Club& club) { club::RefillStamina(club, *club.User->Players.front(), 1000); });
    EXPECT_EQ(DueTime(Type::StaminaFull), 0);

    const auto push = game.Get<IPushNotificationsManager>();
    Settings settings = *game.Club().User->Settings;
    settings.NotificationTaskExpiredEnabled = true;
    game.Get<ISettingsManager>()->SaveSettings(settings);
    // The last argument tells reminders of one type apart, so that one can be cancelled without
    // the other.
    for (const char* task : {"first", "second"})
        push->SendNotification(
            Type::TaskExpired, "Hurry", "", core::EpochTime::FromDelta(99).DateTime(), task);
    push->CancelNotification(Type::TaskExpired, "first");
    EXPECT_EQ(DueTime(Type::TaskExpired, "first"), 0);
    EXPECT_NE(DueTime(Type::TaskExpired, "second"), 0);
    settings.NotificationTaskExpiredEnabled = false;
    game.Get<ISettingsManager>()->SaveSettings(settings);
    // Switching a type off also withdraws what already waits, but only for that type.
    EXPECT_EQ(DueTime(Type::TaskExpired, "second"), 0);
    EXPECT_NE(DueTime(Type::IncomeFull), 0);

    game.Save();
    game.Get<IUserManager>()->DeleteUser();
    game.RunUntil([] { return engine::LocalNotifications(engine::DataFolder()).Waiting().empty(); });
}

// Stands in for the desktop and keeps what it was told. An empty Timer means that none is running.
struct NotingDesktop final : engine::IDesktop {
    void Show(const engine::LocalNotification& notification) override { Shown.push_back(notification.Title); }
    void StartTimer(const std::vector<int64_t>& times) override { Timer = times; }
    void StopTimer() override { Timer.clear(); }
    void Update() override { }
    void AwaitAnswers(double) override { }

    Texts Shown;
    std::vector<int64_t> Timer;
};

TEST(Reminders, GoToTheDesktopWithoutTheFocusAndToItsTimerAtTheEnd)
{
    test::Program program;
    const auto desktop = std::make_shared<NotingDesktop>();
    // The manager is made after this, so that it finds the noting desktop.
    Launch::Current.Desktop = desktop;
    const auto bus = core::MakeMessageBus();
    Texts plates;
    const auto listening =
        bus->Subscribe<ReminderDueMessage>([&](auto& due) { plates.push_back(due.Title); });
    core::EpochTime::UpdateNow();
    const int64_t start = core::EpochTime::NOW().ToLong();
    auto push = MakePushNotificationsManager(*bus);
    const auto remind = [&](const std::string& title, int64_t seconds) {
        // The title is also the unique id, so a second reminder with the same title replaces the
        // first.
        push->SendNotification(
            Type::DebugTest, title, "", core::EpochTime(start + seconds).DateTime(), title);
    };
    const auto pass = [&](double seconds) {
        program.Clock.Advance(seconds);
        core::EpochTime::UpdateNow();
        // The step is 0 because the reminders go by the epoch time updated just before.
        dynamic_cast<core::IUpdatable&>(*push).TimedUpdate(0);
    };

    remind("past", -5);
    remind("seen", 5);
    remind("seen", 10);
    remind("away", 20);
    remind("closed", 30);
    remind("closed too", 30);
    remind("later", 40);
    pass(9);
    // After nine seconds nothing has shown: "past" was already over when it was sent, and "seen"
    // has moved from second 5 to 10.
    EXPECT_EQ(plates, Texts());
    pass(1);
    engine::WindowNotices::Current().Focused(false);
    pass(10);
    EXPECT_EQ(plates, Texts{"seen"});
    EXPECT_EQ(desktop->Shown, Texts{"away"});
    push.reset();
    // Two reminders share second 30, but the timer gets each time once.
    EXPECT_EQ(desktop->Timer, (std::vector{start + 30, start + 40}));

    // The clock now stands at second 35. Both reminders of second 30 fell due without a manager,
    // and only "later", at 40, is still ahead.
    program.Clock.Advance(15);
    push = MakePushNotificationsManager(*bus);
    EXPECT_TRUE(desktop->Timer.empty());
    pass(10);
    EXPECT_EQ(plates, (Texts{"seen", "later"})) << "what was due at the start is dropped";
    // The launch settings are global, so they are put back for the tests that follow.
    Launch::Current = {};
}

}
}
