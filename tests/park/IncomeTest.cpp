/*
 * Checks the income that a club gathers over time, from the bare rules up to the screen. The first
 * test sets rate and elapsed time directly, the second sends commands to a club, and the third
 * plays through a visitor, ends the game and starts it again. They share the same model: money
 * grows from the time of the last collection and stops at a cap.
 */
#include "engine/canvas/Control.h"
#include "feedback/popups/PopupMessages.h"
#include "model/app/LevelChanges.h"
#include "model/club/LeagueRules.h"
#include "model/park/IncomeRules.h"
#include "model/park/VOIncome.h"
#include "support/Clubs.h"
#include "support/Visitor.h"

namespace park {
namespace {

using economy::Currency;

TEST(Income, GathersByWholeMinutesUpToTheCap)
{
    // With a cap of 600, a rate of 2.5 needs 240 minutes or 14,400 seconds, so 14,341 remain after
    // 59. A rate of 7 needs 86 whole minutes: 85 give 595, and the 602 of the next are cut to 600.
    // A rate of zero never fills, hence the empty optional.
    const struct {
        float Rate;
        int64_t Seconds;
        int Money;
        std::optional<int64_t> UntilFull;
    } cases[] = {
        {2.5f, 59, 0, 14'341},
        {2.5f, 60, 2, 14'340},
        {2.5f, 120, 5, 14'280},
        {2.5f, -600, 0, 15'000},
        {7, 5'159, 595, 1},
        {7, 5'160, 600, 0},
        {1e6f, 3'000'000'000, 600, 0},
        {0, 9'000, 0, {}},
    };
    for (const auto& one : cases) {
        model::Club club = test::NewClub();
        // The rate is set in a new Templates object, which then replaces the club's own.
        const auto templates = engine::MakeRef<model::Templates>(*club.Templates);
        templates->Constants["income_per_minute"] = one.Rate;
        club.Templates = templates;
        // Negative seconds put the last collection into the future: nothing is gathered, and the
        // 600 seconds are added to the wait.
        club.User->Income->LastCollectedTimestamp = core::EpochTime(club.Now.ToLong() - one.Seconds);
        EXPECT_EQ(GetCurrentMoney(club), one.Money) << one.Rate << " " << one.Seconds;
        EXPECT_EQ(SecondsUntilFull(club), one.UntilFull) << one.Rate << " " << one.Seconds;
    }
}

TEST(Income, FollowsTheLeagueAndIsNeverWhatTheGameClaims)
{
    model::Club club = test::NewClub();
    club.User->LeagueInfo->CurrentLeague = core::MongoId("league_11");
    club.User->Income->LastCollectedTimestamp = club.Now;
    test::Wait(club, 3600);
    const int64_t before = economy::BalanceOf(club, Currency::Default);
    // The hour pays 375, whatever sum the command names.
    test::Make(club, CollectIncomeCommand{.CollectedMoney = 99'999});
    EXPECT_EQ(economy::BalanceOf(club, Currency::Default), before + 375);
    // Refused although it names the sum that was right a moment ago, because the collection has
    // just been made.
    test::ExpectRefused(club, CollectIncomeCommand{.CollectedMoney = 375});
    test::ExpectRefused(club, UpgradeIncomeRequest()); // The first one needs level 2.
}

TEST(Income, IsCollectedAndEnlargedFromTheMainScreenAndSurvivesARestart)
{
    {
        // The inner block ends this visitor before the next one is made, so the second can know
        // the progress only from what was stored.
        test::Visitor visitor;
        visitor.Game.Arrange([](model::Club& club) {
            club.User->CurrentLevel = 2;
            club.User->CurrentXp = app::GetLevelTemplateByLevel(club, 2)->NeededXp;
        });
        EXPECT_EQ(visitor.TextAt("Club/Income/Amount/Text"), "300");
        visitor.Look("home");
        visitor.Click("Club/Income");
        EXPECT_EQ(visitor.TextAt("Body/Panel/More/League/NextLeague"),
            "You earn 150 coins an hour. In League 14 it will be 206.");
        visitor.Look("income");
        visitor.Click("Body/Panel/More/Upgrade/Buy");
        visitor.Look("income_upgrade");
        visitor.Hand.Press(engine::Key::Return);
        visitor.Wait(0.6);
        EXPECT_FALSE(visitor.At("Club/Income").Get<engine::Button>()->IsUsable());
        visitor.Game.ExpectSameOnServer();
        // One frame lasts a whole day. At 150 an hour that would be 3,600 coins, far more than the
        // 800 that are shown as full after the restart.
        visitor.Game.Frames(1, 24 * 3600);
    }
    test::Visitor visitor;
    visitor.Game.Get<core::IMessageBus>()->Publish(
        feedback::CloseCurrentPopupMessage{this, true}); // the calendar
    visitor.Wait(0.6);
    // The waiting 800 are not part of the balance until they are collected.
    EXPECT_EQ(economy::BalanceOf(visitor.Game.Club(), Currency::Default), 300);
    EXPECT_EQ(visitor.TextAt("Club/Income/Amount/Text"), "800");
    EXPECT_EQ(visitor.TextAt("Club/Income/Time"), "Full");
    visitor.Look("home_full");
    visitor.Click("Club/Income");
    EXPECT_EQ(visitor.TextAt("Body/Panel/More/Upgrade/Lock/Level"), "4");
    visitor.Look("income_locked");
}

}
}
