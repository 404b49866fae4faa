#include "economy/SpecialOffersManager.h"

#include "core/DateUtils.h"
#include "core/Localization.h"
#include "economy/PaymentManager.h"
#include "feedback/popups/BaseNotification.h"
#include "model/app/LevelChanges.h"
#include "model/app/StatisticRules.h"
#include "model/club/VOUserLeagueInfo.h"
#include "model/economy/PaymentChanges.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "park/ParkSimulator.h"
#include "support/Clubs.h"
#include "support/Visitor.h"

#include <algorithm>

namespace economy {
namespace {

constexpr int kDay = 24 * 60 * 60;
constexpr int kXpForLevel4 = 96; // Its trigger opens the first offer.
constexpr const char* kOfferPopup = "SpecialOffersNotification";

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

TEST(Offers, TheTemplateSaysHowOftenOneCanBeBought)
{
    const struct {
        const char* fields;
        int purchases; // of five that are tried
        bool isOver;
    } cases[] = {
        {R"("max_buy_count": 2)", 2, false},
        {R"("max_buy_count": 0)", 5, false},
        {R"("type": "deprecated")", 0, true},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.fields);
        model::Club club = test::NewClub();
        const auto templates = engine::MakeRef<model::Templates>(*club.Templates);
        templates->SpecialOffers = {engine::FromJson<engine::Ref<VOSpecialOfferTemplate>>(
            R"({"_id": "o", "duration": 60, )" + std::string(one.fields) + "}")};
        club.Templates = templates;
        AddSpecialOffer(club, "o");
        EXPECT_EQ(IsOver(club, *club.User->SpecialOffers.at(0), club.Now), one.isOver);
        int purchases = 0;
        for (; purchases < 5 && FindBuyableOffer(club, "o"); ++purchases)
            test::Make(club, BuySpecialOfferRequest{.Id = "o"});
        EXPECT_EQ(purchases, one.purchases);
        EXPECT_EQ(club.User->SpecialOffers.empty(), purchases == 2);
    }
}

TEST(Offers, CommonOnesGiveWayToOtherKinds)
{
    test::LocalGame game;
    game.Arrange([](model::Club& club) {
        AddSpecialOffer(club, "offer_keys");
        AddSpecialOffer(club, "offer_drinks");
    });
    const auto offers = game.Get<ISpecialOffersManager>();
    EXPECT_EQ(offers->GetFeaturedOffers().size(), 2U);
    game.Arrange(
        [](model::Club& club) { club.User->SpecialOffers[1]->OfferType = PaymentItemCategory::package; });
    EXPECT_EQ(offers->GetFeaturedOffers(), SpecialOffers{game.Club().User->SpecialOffers[1]});
}

TEST(Payments, OneThatIsFetchedRemovesItsPackage)
{
    model::Club club = test::NewClub();
    for (const char* id : {"other", "paid"})
        club.User->UnlockedPaymentPackages.push_back(engine::MakeRef<VOPaymentPackage>(VOPaymentPackage{id}));
    club.User->PendingPayments.push_back(
        engine::MakeRef<VOUserPayment>(VOUserPayment{.Id = "p", .PackageId = "paid"}));
    test::Make(club, FetchPaymentCommand{"p"});
    ASSERT_EQ(club.User->UnlockedPaymentPackages.size(), 1U);
    EXPECT_EQ(club.User->UnlockedPaymentPackages[0]->Id, "other");
}

// Closes other popups for some seconds, and returns whether that of the offers has come.
bool SeesOffer(test::Visitor& player)
{
    for (int i = 0; i < 12; ++i) {
        player.Game.Frames(3, 0.2);
        if (player.PopupType() == kOfferPopup)
            return true;
        if (player.Popup())
            player.Popup()->Close();
    }
    return false;
}

std::string TimeLeft(double seconds)
{
    return core::Loca::Get("special_offer_time_text", {{"time", core::DateUtils::timeSpanString(seconds)}});
}

TEST(Offers, ALevelOpensOneWhichWaitsOverARestartAndIsGoneOnceBought)
{
    {
        test::Visitor player;
        player.Game.Arrange([](model::Club& club) { app::GrantXp(club, kXpForLevel4); });
        ASSERT_TRUE(SeesOffer(player));
        player.Wait(1);
        EXPECT_EQ(player.TextAt("Body/Facts/Time/Text"), TimeLeft(2 * kDay - 60));
        player.Click("Close");
        player.Look("offer_button");
        player.Click("Offers/Offer");
        EXPECT_EQ(player.PopupType(), kOfferPopup);
        player.Game.ExpectSameOnServer();
        player.Game.Clock.Advance(kDay / 4);
    }
    {
        test::Visitor player;
        ASSERT_TRUE(SeesOffer(player));
        player.Wait(1);
        EXPECT_EQ(player.TextAt("Body/Facts/Time/Text"), TimeLeft(2 * kDay - kDay / 4 - 60));
        EXPECT_EQ(player.Hand.Marked(), &player.At("Close"));
        player.Look("offer");
        player.Click("Body/Collect");
        player.Look("offer_question");
        player.Click("Body/Panel/Buttons/#0");
        EXPECT_FALSE(SeesOffer(player));
        EXPECT_FALSE(player.At("Offers/Offer").IsActiveSelf());
        player.Game.ExpectSameOnServer();
    }
    test::LocalGame game;
    EXPECT_TRUE(game.Club().User->SpecialOffers.empty());
    EXPECT_EQ(products::GetProductCount(game.Club(), "product_booster_key"), 5 + 2 + 10);
}

TEST(Offers, OneThatRunsOutBetweenTwoStartsIsNotShownAgain)
{
    {
        test::LocalGame game;
        game.Arrange([](model::Club& club) { app::GrantXp(club, kXpForLevel4); });
        EXPECT_EQ(game.Club().User->SpecialOffers.size(), 1U);
        game.Save();
        game.Clock.Advance(2 * kDay + 5);
    }
    test::Visitor player;
    EXPECT_FALSE(SeesOffer(player));
    EXPECT_TRUE(player.Game.Club().User->SpecialOffers.empty());
    player.Game.ExpectSameOnServer();
}

// The game believes in an offer of keys, but the server has one of drinks.
struct DifferentOffers : testing::Test {
    DifferentOffers()
    {
        Game.Arrange([](model::Club& club) {
            AddSpecialOffer(club, club.IsRepeating ? "offer_drinks" : "offer_keys");
        });
        Game.Popups.clear();
    }

    test::LocalGame Game;
};

TEST_F(DifferentOffers, APurchaseFailsAndBringsTheListOfTheServer)
{
    int successes = 0;
    const auto counting =
        Game.Get<core::IMessageBus>()->Subscribe<PaymentSuccessMessage>([&](auto&) { ++successes; });
    const auto payments = Game.Get<IPaymentManager>();
    EXPECT_TRUE(payments->ExecuteRequest(BuySpecialOfferRequest{.Id = "offer_keys"}));
    Game.Save();
    EXPECT_EQ(successes, 0);
    EXPECT_EQ(std::ranges::count(Game.Popups, core::Loca::Get("purchase_fail_unknown")), 1);
    EXPECT_TRUE(payments->ExecuteRequest(BuySpecialOfferRequest{.Id = "offer_drinks"}));
    Game.Save();
    EXPECT_EQ(successes, 1);
}

TEST_F(DifferentOffers, AnExpiryBringsTheListOfTheServer)
{
    Game.Get<net::IChanges>()->Adopt(
        [](model::Club& club) { club.User->SpecialOffers.at(0)->OfferExpirationTime = club.Now; });
    Game.Get<ISpecialOffersManager>()->ExpireOffers();
    Game.ExpectSameOnServer();
    EXPECT_TRUE(FindBuyableOffer(Game.Club(), "offer_drinks"));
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
