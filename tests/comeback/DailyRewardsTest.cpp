/*
 * Plays the daily calendar and the reward for returning through the real popups, with a clock that
 * the tests move. StayAway lets days pass in a running game, while replacing the Visitor stands
 * for a game that was killed and started anew. What the visitor gets is compared with the reward
 * templates, and ExpectSameOnServer checks at the end of a test that game and server agree. Much
 * depends on whether the tick of a new day has been answered, which Save brings about.
 */
#include "comeback/LoginRewardManager.h"
#include "comeback/calendar/RewardCalendarManager.h"
#include "core/ApplicationMessages.h"
#include "engine/base/Calendar.h"
#include "engine/base/Files.h"
#include "engine/canvas/Control.h"
#include "engine/desktop/LocalNotifications.h"
#include "feedback/popups/BaseNotification.h"
#include "model/comeback/LoginReward.h"
#include "model/products/VOUserProduct.h"
#include "model/triggers/RewardActions.h"
#include "net/Changes.h"
#include "support/Visitor.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

namespace comeback {
namespace {

constexpr int kDay = 86400; // seconds
constexpr const char* kCalendar = "RewardCalendarNotification";
constexpr const char* kLoginReward = "LoginRewardNotification";
// Days are found by their index from 0, so day 11 is "#10".
const std::string kDays = "Body/Panel/More/Days/", kPresent = "Body/Panel/More/Present/";

// The next frame sends a tick, which is unanswered when this returns.
void StayAway(test::Visitor& visitor, int days)
{
    // Saving first settles what was still open, so that the tick of the return is the one thing
    // unanswered.
    visitor.Game.Save();
    visitor.Game.Clock.Advance(days * kDay);
    visitor.Game.Get<core::IMessageBus>()->Publish(core::GameResumedMessage{&visitor});
    visitor.Game.Frames(1);
}

const IRewardCalendarData& CalendarOf(test::Visitor& visitor)
{
    return *visitor.Game.Club().User->RewardCalendar;
}

int64_t Coins(test::Visitor& visitor) { return BalanceOf(visitor.Game.Club(), economy::Currency::Default); }

void OpenOnDay(test::Visitor& visitor, int day)
{
    // Sets the day and makes its reward collectible without waiting for a tick.
    visitor.Game.Arrange([day](model::Club& club) { *club.User->RewardCalendar = {day, 1, true}; });
    visitor.Hand.Click(
        *visitor.Game.Runtime.FindObject("Sidebar")->FindChild("Buttons")->FindChild("Calendar"));
    visitor.Wait(0.6);
    // A failed ASSERT leaves this helper but not the test that called it.
    ASSERT_EQ(visitor.PopupType(), kCalendar);
}

TEST(RewardCalendar, CollectChecksTheDayAndClosesAfterAMoment)
{
    test::Visitor visitor;
    const int64_t coins = Coins(visitor);
    OpenOnDay(visitor, 11);
    visitor.Look("calendar");
    // On day 11 the tenth day is already ticked off and the eleventh is marked as today, not yet
    // collected.
    EXPECT_TRUE(visitor.At(kDays + "#9/Collected").IsActive());
    EXPECT_FALSE(visitor.At(kDays + "#10/Collected").IsActive());
    EXPECT_TRUE(visitor.At(kDays + "#10/Today").IsActive());
    EXPECT_EQ(visitor.TextAt(kDays + "#10/Amount"), "600");

    visitor.Click(kPresent + "Redeem", 1);
    visitor.Look("calendar_collected");
    EXPECT_EQ(Coins(visitor), coins + 600);
    EXPECT_TRUE(visitor.At(kDays + "#10/Collected").IsActive());
    EXPECT_FALSE(visitor.Find("Today"));
    EXPECT_TRUE(visitor.Find("Ok"));
    visitor.Wait(1.2);
    EXPECT_EQ(visitor.PopupType(), "");
    // The popup is gone, but the command could still be made. It has to fail for a day that is
    // already collected.
    EXPECT_THROW(visitor.Game.Get<net::IChanges>()->Make(CollectCalendarRewardCommand()), engine::Error);
    visitor.Game.ExpectSameOnServer();
}

TEST(RewardCalendar, EscapeTakesTheUsualRewardAfterDay25AndLeavesTheNextPopupAlone)
{
    test::Visitor visitor;
    const int64_t coins = Coins(visitor);
    OpenOnDay(visitor, 28);
    // The grid has no field for day 28, so none is marked as today. The usual reward of 300 is
    // paid instead.
    EXPECT_FALSE(visitor.Find("Today"));
    // Waits behind the calendar. The delayed closing after the collection must hit the calendar
    // and not this popup, which may have taken its place by then.
    visitor.Game.Get<core::IMessageBus>()->Publish(feedback::ShowTextMessage(&visitor, "Next", "Next", ""));
    visitor.Hand.Press(engine::Key::Back);
    visitor.Wait(3);
    EXPECT_EQ(visitor.PopupType(), "StandardNotification");
    EXPECT_EQ(Coins(visitor), coins + 300);
    EXPECT_FALSE(GetReward(visitor.Game.Club(), 0));
    visitor.Game.ExpectSameOnServer();
}

TEST(RewardCalendar, APressDuringTheTickOfANewDayCollectsNothingAndShowsThatDay)
{
    test::Visitor visitor;
    const int64_t coins = Coins(visitor);
    OpenOnDay(visitor, 5);
    // The popup still shows the old day while the tick for the new one is under way. Day 6 is
    // tried with the button and day 7 by closing, as both collect. The answer brings another day,
    // so the press is dropped and the calendar comes back with the new one.
    for (const int day : {6, 7}) {
        StayAway(visitor, 1);
        if (day == 6)
            visitor.At(kPresent + "Redeem").Get<engine::Button>()->Click();
        else
            visitor.Popup()->Close();
        visitor.Game.Save();
        visitor.Wait(2.5);
        ASSERT_EQ(visitor.PopupType(), kCalendar);
        EXPECT_EQ(visitor.TextAt(kPresent + "Caption"), "Day " + std::to_string(day));
        EXPECT_TRUE(CalendarOf(visitor).RewardCollectible);
        EXPECT_EQ(Coins(visitor), coins);
    }

    visitor.Game.Clock.Advance(60); // This tick brings the same day.
    StayAway(visitor, 0);
    // The press is held back while the tick is open, so the reward is still collectible in the
    // next line. As the answer names the same day, the press is then carried out.
    visitor.At(kPresent + "Redeem").Get<engine::Button>()->Click();
    EXPECT_TRUE(CalendarOf(visitor).RewardCollectible);
    visitor.Game.Save();
    EXPECT_FALSE(CalendarOf(visitor).RewardCollectible);
    visitor.Game.ExpectSameOnServer();
}

using Goods = std::map<std::string, int>;

Goods GoodsOf(const model::Club& club)
{
    Goods goods;
    // Adds up, since the warehouse may hold several entries of one product.
    for (const auto& product : club.User->Warehouse)
        goods[product->ProductId] += product->Count;
    return goods;
}

void Add(Goods& goods, const triggers::Actions& rewards)
{
    for (const auto& reward : rewards) {
        // Rewards of other kinds do not go into the warehouse count and are passed over.
        if (const auto product = engine::RefCast<triggers::AddProductAction>(reward))
            goods[product->ProductId] += product->Amount;
    }
}

// Returns the classes of the popups that it has closed.
std::multiset<std::string> CloseAllPopups(test::Visitor& visitor)
{
    // A multiset, so that a popup shown twice is noticed as two.
    std::multiset<std::string> closed;
    visitor.Game.Save();
    // The frames between two closings give the next popup time to open; without them the loop
    // would end too early. Closing also collects, so this takes the rewards as well.
    for (visitor.Game.Frames(2, 0.2); visitor.Popup(); visitor.Game.Frames(3, 0.2)) {
        closed.insert(visitor.PopupType());
        visitor.Popup()->Close();
    }
    return closed;
}

TEST(DailyRewards, EachComesOnceThroughMonthsOfVisitsAbsencesAndKilledGames)
{
    // GoesOn keeps the game running, Anew starts it again, and the last two start it and kill it
    // once more while the named popup is open.
    enum Start { GoesOn, Anew, KilledAtCalendar, KilledAtLoginReward };
    struct Visit {
        int DaysLater;
        Start How;
        int LoginReward = 0; // the template that welcomes him
    };
    std::vector<Visit> visits(13, {1, GoesOn});
    // Two days away earn no login reward, three earn template 1 and thirty earn template 4. The
    // seven days pass in a running game, so their template 2 is shown only at the next start, one
    // day later.
    visits.insert(visits.end(),
        {{2, Anew}, {3, KilledAtLoginReward, 1}, {1, KilledAtCalendar}, {7, GoesOn}, {1, Anew, 2},
            {30, Anew, 4}});
    visits.insert(visits.end(), 20, {1, GoesOn});

    std::optional<test::Visitor> visitor(std::in_place);
    // Held outside the visitor, so the templates outlive each replaced game.
    const auto templates = visitor->Game.Club().Templates;
    Goods expected = GoodsOf(visitor->Game.Club());
    // The first game counts as day 1 of January, so the first visit in the list is day 2.
    int month = 1, day = 1;
    for (const Visit& visit : visits) {
        if (visit.How == GoesOn) {
            StayAway(*visitor, visit.DaysLater);
        } else {
            visitor->Game.Save();
            visitor->Game.Clock.Advance(visit.DaysLater * kDay);
            visitor.emplace();
        }
        const int today = engine::ToUtc(visitor->Game.Clock.UnixMilliseconds()).Month;
        // The exchange stores the new month and returns the old one. Days count visits and not
        // dates: within a month, seven days away add one, and the first visit of another month
        // starts again at 1.
        day = std::exchange(month, today) == today ? day + 1 : 1;
        SCOPED_TRACE(testing::Message() << "day " << day << " of month " << month);
        if (visit.How == KilledAtLoginReward) {
            ASSERT_EQ(visitor->PopupType(), kCalendar);
            visitor->Click(kPresent + "Redeem", 2.5); // The server never hears of this.
        }
        if (visit.How == KilledAtCalendar || visit.How == KilledAtLoginReward) {
            // The calendar comes before the login reward. After the kill both must be offered
            // again, and the count of goods below shows that they are paid once.
            ASSERT_EQ(visitor->PopupType(), visit.How == KilledAtCalendar ? kCalendar : kLoginReward);
            visitor.emplace();
        }
        const std::multiset<std::string> closed = CloseAllPopups(*visitor);
        EXPECT_EQ(closed.count(kLoginReward), visit.LoginReward ? 1u : 0u);
        EXPECT_EQ(CalendarOf(*visitor).LoginDays, day);
        Add(expected, {templates->RewardCalendar->Templates.at(month - 1)->Rewards.at(day - 1)});
        if (visit.LoginReward)
            Add(expected, templates->LoginRewards->Templates.at(visit.LoginReward - 1)->Rewards);
        // An ASSERT, because each later visit builds on this sum.
        ASSERT_EQ(GoodsOf(visitor->Game.Club()), expected);
    }
    visitor->Game.ExpectSameOnServer();
}

TEST(LoginReward, WaitsUntilAHigherOneReplacesItAndIsAnnouncedByReminders)
{
    std::optional<test::Visitor> visitor(std::in_place);
    visitor->Game.Arrange([](model::Club& club) {
        // Eight days offer template 2, and the lower offer for three days does not push it out.
        // The unknown 99 must do no harm, neither here nor when the offer for 45 days replaces the
        // others.
        OfferLoginReward(club, 8);
        OfferLoginReward(club, 3);
        club.User->LoginReward->TemplateIds.push_back(99);
    });
    EXPECT_EQ(visitor->Game.Get<ILoginRewardManager>()->LoginRewardData()->TemplateIds, (std::vector{2, 99}));
    EXPECT_EQ(WaitingLoginRewards(visitor->Game.Club()).size(), 2u);
    visitor->Game.Arrange([](model::Club& club) { OfferLoginReward(club, 45); });
    const int64_t coins = Coins(*visitor);

    // The offer has to survive a new start, and showing it pays nothing yet.
    visitor.emplace();
    ASSERT_EQ(visitor->PopupType(), kLoginReward);
    visitor->Look("login_reward");
    EXPECT_EQ(Coins(*visitor), coins);
    visitor->Click("Body/Collect");
    // Fetching again after the collection must not pay a second time.
    visitor->Game.Get<ILoginRewardManager>()->Fetch();
    EXPECT_EQ(Coins(*visitor), coins + 2000);

    // Ten minutes in one frame. The exact multiples of a day below then show that reminders count
    // from the club's present time and not from the start of the game.
    visitor->Game.Frames(1, 600);
    engine::WindowNotices::Current().Minimised(true);
    // Opened after minimising, so it reads what the game has just planned.
    const engine::LocalNotifications reminders(engine::DataFolder());
    std::vector<int64_t> seconds;
    for (const engine::LocalNotification& reminder : reminders.Waiting()) {
        if (reminder.Title == "Your club misses you")
            seconds.push_back(reminder.Due - visitor->Game.Club().Now.ToLong());
    }
    EXPECT_EQ(seconds, (std::vector<int64_t>{3 * kDay, 7 * kDay, 14 * kDay, 30 * kDay}));
    // The window state is shared, so it is put back for what runs afterwards.
    engine::WindowNotices::Current().Minimised(false);
    visitor->Game.ExpectSameOnServer();
}

}
}
