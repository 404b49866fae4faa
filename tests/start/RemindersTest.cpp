/*
 * Checks that a reminder comes once, and just for the wish that is switched on. RemindersOfADay
 * arranges a club, listens for fading texts on the bus, jumps a day ahead and returns what was
 * told, which each test compares as a whole list.
 */
#include "model/app/Settings.h"
#include "model/club/VOPlayer.h"
#include "support/Visitor.h"
#include "ui/text/FadingText.h"

#include <gtest/gtest.h>

namespace start {
namespace {

// Returns the first lines of what the player is told in a day away from a tired squad and a half-full cash
// box.
std::vector<std::string> RemindersOfADay(bool wantsIncome, bool wantsStamina)
{
    test::Visitor visitor;
    visitor.Game.Arrange([=](model::Club& club) {
        club.User->Settings->NotificationIncomeFullEnabled = wantsIncome;
        club.User->Settings->NotificationStaminaFullEnabled = wantsStamina;
        club.User->Players.front()->CurrentStamina = 0;
    });
    std::vector<std::string> told;
    const engine::Subscription listening =
        visitor.Game.Get<core::IMessageBus>()->Subscribe<ui::ShowFadingTextMessage>(
            [&](auto& message) { told.push_back(message.Text.substr(0, message.Text.find('\n'))); });
    // Nothing may be told in the first 8 seconds. One frame then jumps 86400 seconds, and the 56
    // frames after it give 11.2 seconds in which a second reminder would show up.
    visitor.Game.Frames(40, 0.2);
    EXPECT_TRUE(told.empty());
    visitor.Game.Frames(1, 24 * 3600);
    visitor.Game.Frames(16, 0.2);
    visitor.Look("reminder");
    visitor.Game.Frames(40, 0.2);
    return told;
}

TEST(Reminders, TellOnceOfTheFullCashBox)
{
    EXPECT_EQ(RemindersOfADay(true, false), std::vector<std::string>{"The cash box is full"});
}

TEST(Reminders, TellOnceOfTheRestedTeam)
{
    EXPECT_EQ(RemindersOfADay(false, true), std::vector<std::string>{"Your team has rested"});
}

}
}
