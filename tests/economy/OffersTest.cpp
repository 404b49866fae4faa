#include "economy/SpecialOffersManager.h"

#include "core/Localization.h"
#include "model/app/StatisticRules.h"
#include "model/club/VOUserLeagueInfo.h"
#include "model/economy/PaymentChanges.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "park/ParkSimulator.h"
#include "support/Clubs.h"
#include "support/Game.h"

namespace economy {
namespace {

constexpr int kDay = 24 * 60 * 60;

TEST(Offers, CanBeBoughtOnlyWhileTheyAreOpenAndOnlyOnce)
{
    model::Club club = test::NewClub();
    const BuySpecialOfferRequest keys{.Id = "offer_keys"};
    test::ExpectRefused(club, keys);
    AddSpecialOffer(club, "offer_of_nobody");
    AddSpecialOffer(club, "offer_keys");
    AddSpecialOffer(club, "offer_drinks");
    test::Wait(club, 2 * kDay - 1);
    test::Make(club, keys);
    test::ExpectRefused(club, keys);
    EXPECT_EQ(products::GetProductCount(club, "product_booster_key"), 15);
    EXPECT_EQ(BalanceOf(club, Currency::Premium), 9);
    EXPECT_EQ(club.User->SpecialOffers.size(), 1U);
    test::Wait(club, 1);
    test::ExpectRefused(club, BuySpecialOfferRequest{.Id = "offer_drinks"});
}

TEST(Offers, ComeAgainAfterARestartUntilTheirTimeIsUp)
{
    const auto shown = [](test::LocalGame& game) { return std::ranges::count(game.Popups, "offer_drinks"); };
    {
        test::LocalGame game;
        game.Arrange([](model::Club& club) { AddSpecialOffer(club, "offer_drinks"); });
        EXPECT_EQ(shown(game), 1);
        game.Save();
        game.Clock.Advance(kDay);
    }
    {
        test::LocalGame game;
        EXPECT_EQ(shown(game), 1);
        EXPECT_NEAR(
            game.Club().User->SpecialOffers.at(0)->OfferExpirationTime.GetRemainingSeconds(), kDay, 5);
        game.Save();
        game.Clock.Advance(kDay + 5);
    }
    test::LocalGame game;
    EXPECT_EQ(shown(game), 0);
    EXPECT_TRUE(game.Club().User->SpecialOffers.empty());
    game.ExpectSameOnServer();
}

TEST(Sponsors, PayOnTheSeventhDayAndEachChequeCountsOnce)
{
    const auto gems = [](test::LocalGame& game) { return BalanceOf(game.Club(), Currency::Premium); };
    const auto onDay = [](int day, const char* league) {
        return [=](model::Club& club) {
            app::SetStat(club, app::StatisticTypes::TYPE_DAYS_PLAYED, static_cast<float>(day));
            club.User->LeagueInfo->CurrentLeague = league;
        };
    };
    {
        test::LocalGame game; // Midnight comes while he plays, and the tick brings the cheque.
        std::optional<park::ParkSimulationResponse> report;
        const auto bus = game.Get<core::IMessageBus>();
        const auto listening = bus->Subscribe<park::ParkBackendSimulationMessage>([&](auto& message) {
            if (message.Simulation.DayChanged)
                report = message.Simulation;
        });
        game.Arrange(onDay(6, "league_15"));
        game.Clock.SetUnixSeconds(game.Clock.UnixMilliseconds() / 1000 + kDay);
        game.Frames(260, 0.25);
        game.Save();
        ASSERT_TRUE(report);
        EXPECT_EQ(gems(game), 20);
        bus->Publish(park::ParkBackendSimulationMessage{&game, *report});
        EXPECT_EQ(gems(game), 20);
        game.Arrange(onDay(13, "league_5"));
        game.Clock.Advance(kDay);
    }
    {
        test::LocalGame game; // The login brings the next one.
        EXPECT_EQ(gems(game), 45);
        EXPECT_EQ(std::ranges::count(game.Popups, core::Loca::Get("popup_payment_successful_content")), 1);
        game.ExpectSameOnServer();
        game.Clock.Advance(kDay);
    }
    test::LocalGame game;
    EXPECT_EQ(gems(game), 45);
}

TEST(Catalogue, TheFirstRuleThatAppliesGivesTheRewards)
{
    const auto catalogue = engine::FromJson<GetPaymentPrototypesResponse>(R"({
        "payment_configs": [{"package_name": "plain", "coins": 100}, {"package_name": "small", "coins": 10},
            {"package_name": "timed", "coins": 100}],
        "payment_packages": [{"package_id": "timed"}],
        "payment_items": [{"_id": "wrong"}, {"_id": "right"}],
        "payment_item_configs": [{"threshold": 500, "start": 1000, "payment_item": "wrong"},
            {"threshold": 50, "start": 4000000000, "payment_item": "wrong"},
            {"threshold": 50, "start": 1000, "payment_item": "right"},
            {"threshold": 100, "start": 1000, "payment_item": "wrong"}]})");
    const auto rewardsOf = [&](size_t i) {
        return &catalogue.RewardsOf(*catalogue.PaymentConfigs[i], core::EpochTime(1'000'000'000));
    };
    EXPECT_EQ(rewardsOf(0), &catalogue.PaymentItems[1]->Actions);
    EXPECT_EQ(rewardsOf(1), &catalogue.PaymentConfigs[1]->Actions);
    EXPECT_EQ(rewardsOf(2), &catalogue.PaymentConfigs[2]->Actions);
}

}
}
