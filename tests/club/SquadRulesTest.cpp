/*
 * Checks the rules for a club's footballers: stamina, sale, line-up, levels, contracts, items,
 * creation and looks. Tests with the fixture start from a fresh club with money in both
 * currencies, change it directly where a special state is needed, and then run commands through
 * Make or expect their refusal through ExpectRefused. Footballers are addressed by their index in
 * the club's list, which shifts when one is removed. Lineup turns the team into a short text of
 * such indices, so a whole line-up can be compared at once.
 */
#include "model/app/StatisticRules.h"
#include "model/club/LookChanges.h"
#include "model/club/PlayerGeneration.h"
#include "model/club/PlayerRules.h"
#include "model/club/SquadChanges.h"
#include "model/club/TeamRules.h"
#include "model/park/EmployeeRules.h"
#include "model/products/ConsumeProductCommand.h"
#include "model/products/WarehouseRules.h"
#include "support/Clubs.h"

#include <algorithm>

namespace club {
namespace {

using economy::Currency;
using test::ExpectRefused;
using test::Footballer;
using test::Make;

constexpr int64_t kMinute = 60;

class Squad : public testing::Test {
protected:
    // The money is there so that a purchase or a hiring does not fail for lack of it, which would
    // hide the rule under test.
    Squad()
    {
        economy::ChangeBalance(Club, Currency::Default, 100'000);
        economy::ChangeBalance(Club, Currency::Premium, 1000);
    }

    void Hire(const char* employee) { Make(Club, park::BuyEmployeeRequest{.TemplateId = employee}); }

    // Returns for each place the index of its footballer, or '-'.
    std::string Lineup() const
    {
        // A fresh club gives "012345". An id that is no longer in the list would print the number
        // of footballers, so a sold man left in his place is noticed. The texts stay one character
        // a place as long as the indices are below ten.
        std::string places;
        for (const auto& slot : Club.User->Teams.at(0)->Players) {
            const auto found =
                std::ranges::find(Club.User->Players, slot->Id, [](auto& player) { return player->Id; });
            places += slot->Id ? std::to_string(found - Club.User->Players.begin()) : "-";
        }
        return places;
    }

    model::Club Club = test::NewClub();
    // Declared after Club because it refers into it. It follows the man and not the index: once
    // footballer 0 is gone, Tom is number 0.
    VOPlayer& Tom = Footballer(Club, 1);
};

TEST_F(Squad, StaminaComesBackInWholePeriodsAndIsNotSavedUp)
{
    Hire("physio_2"); // 24 minutes a point
    Tom.Stats[PlayerStat::Stamina] = 5;
    // 50.5 minutes hold two periods of 24, so 2 becomes 4 and 150 seconds stay on the clock. At
    // the maximum of 5 the clock runs on just the same, so no period is saved up. 23 minutes give
    // nothing and are kept. 1000 minutes are 41 periods with 16 minutes over, of which five points
    // count.
    const struct {
        int Before;
        int64_t Passed;
        int After;
        int64_t Run;
    } cases[] = {{2, 50 * kMinute + 30, 4, 150}, {5, 50 * kMinute + 30, 5, 150},
        {2, 23 * kMinute, 2, 23 * kMinute}, {0, 1000 * kMinute, 5, 16 * kMinute}};
    for (const auto& [before, passed, after, run] : cases) {
        Tom.CurrentStamina = before;
        const core::EpochTime then(Club.Now.ToLong() + passed);
        const Stamina stamina = StaminaAt(Club, Tom, then);
        EXPECT_EQ(stamina.Current, after) << passed;
        EXPECT_EQ(then.ToLong() - stamina.LastRefill.ToLong(), run) << passed;
    }
}

TEST_F(Squad, APhysioWorksFromHisFirstToHisLastSecondOnly)
{
    // A maximum far out of reach, so that the cap cannot hide a wrong number of points.
    Tom.Stats[PlayerStat::Stamina] = 10'000;
    Tom.CurrentStamina = 0;
    test::Wait(Club, 90 * kMinute);
    Hire("physio_3"); // 18 minutes a point, for a week
    // Hiring settles what was earned until then: 90 minutes at 30 a point make 3. Without that,
    // the faster pace of the physio would count for the time before him as well.
    EXPECT_EQ(Tom.CurrentStamina, 3);
    const core::MongoId physio = Club.User->Employees.at(0)->Id;
    ExpectRefused(Club, park::EmployeeExpiredCommand{physio});

    // A week and one hour. The week gives 10080 / 18 = 560 points and the hour after it 60 / 30 =
    // 2, although the expiry has not been reported yet. The command then stores the same sum, so a
    // late report costs or gains nothing.
    test::Wait(Club, (168 * 60 + 60) * kMinute);
    EXPECT_EQ(StaminaAt(Club, Tom, Club.Now).Current, 3 + 560 + 2);
    Make(Club, park::EmployeeExpiredCommand{physio});
    EXPECT_EQ(Tom.CurrentStamina, 3 + 560 + 2);
}

TEST(SellPrice, GrowsWithStrengthTalentAndCareerAndIsNeverNegative)
{
    // One stat stands for the sum of all. No matches played are given, so the whole career still
    // lies ahead.
    const auto price = [](int sum, int limits, int matchesLeft) {
        return GetSellPrice({.MaxContractTime = matchesLeft,
            .Stats = {{PlayerStat::Pace, sum}},
            .StatLimits = {{PlayerStat::Pace, limits}}});
    };
    EXPECT_EQ(price(10, 30, 100), 1650);
    EXPECT_EQ(price(0, 0, 0), 0);
    EXPECT_EQ(price(0, 40, 50), 100); // 2.5 steps go to the even neighbour.
    // Strength far above the limits would pull the price below zero, where it is cut off.
    EXPECT_EQ(price(40, 0, 100), 0);
}

TEST_F(Squad, SellingEmptiesThePlaceAndKeepsAWholeLineupPossible)
{
    // The price has to be taken before the sale, as the footballer is gone from the list
    // afterwards.
    const int64_t expected = economy::BalanceOf(Club, Currency::Default) + GetSellPrice(Footballer(Club, 0));
    Make(Club, SellPlayerCommand{Footballer(Club, 0).Id});
    EXPECT_EQ(Lineup(), "-01234");
    EXPECT_EQ(economy::BalanceOf(Club, Currency::Default), expected);
    ExpectRefused(Club, SellPlayerCommand{Footballer(Club, 5).Id}); // the last goalkeeper
    // Eight men are left after the first sale, and the higher index goes first so that the lower
    // one stays valid. Six remain, one goalkeeper and five others, which is just a full line-up,
    // so Tom cannot go.
    Make(Club, SellPlayerCommand{Footballer(Club, 7).Id});
    Make(Club, SellPlayerCommand{Footballer(Club, 6).Id});
    ExpectRefused(Club, SellPlayerCommand{Tom.Id});
}

TEST_F(Squad, AFootballerTakesAPlaceAndWhoHadItTakesHis)
{
    Club.User->Teams.at(0)->Players.at(4)->Id = Club.User->Teams.at(0)->Players.at(5)->Id = {};
    // The moves build on each other, starting from "0123--". Footballer 7 fills a gap, and 8 comes
    // from outside and sends 1 out. Then 2 goes to the empty place 5 and leaves his own empty, and
    // 8 and 3 swap. The last move puts 8 where he already is.
    const struct {
        int Slot, Player;
        const char* After;
    } moves[] = {{4, 7, "01237-"}, {1, 8, "08237-"}, {5, 2, "08-372"}, {3, 8, "03-872"}, {3, 8, "03-872"}};
    for (const auto& [slot, player, after] : moves) {
        Make(Club, UpdateTeamSlotCommand{slot, Footballer(Club, player).Id});
        EXPECT_EQ(Lineup(), after);
    }
    // The move that altered nothing counts too.
    EXPECT_EQ(app::GetStatValue(Club, "team_changed"), 5);
}

TEST_F(Squad, AStarMayChangeHisPlaceButHisTwinStaysOut)
{
    const auto& all = Club.Templates->Products->Templates;
    // A goalkeeper would not do here, because the places 1 to 3 used below are for the others.
    const auto star = *std::ranges::find_if(all, [](const auto& product) {
        return product->SpecialPlayerInfo && product->SpecialPlayerInfo->PlayerType == PlayerType::Player;
    });
    const core::MongoId first = products::AddProduct(Club, star->Id, 1)->Id;
    const core::MongoId twin = products::AddProduct(Club, star->Id, 1)->Id;
    Make(Club, UpdateTeamSlotCommand{1, first});
    // His own presence in the team does not count as a twin when he moves.
    Make(Club, UpdateTeamSlotCommand{2, first});
    ExpectRefused(Club, UpdateTeamSlotCommand{3, twin});
    // Tom lost his place to the star in the first move, so he comes from outside and sends the
    // star out of the team. That makes room for the twin.
    Make(Club, UpdateTeamSlotCommand{2, Tom.Id});
    Make(Club, UpdateTeamSlotCommand{3, twin});
}

TEST_F(Squad, ExperienceGivesLevelsUpToHisHighestAndEachOnlyOnce)
{
    // Two levels of room and more than enough experience, so the highest level is what stops him.
    // One command may take both levels at once and then counts as two, for the stat points as for
    // the statistic.
    Tom.MaxLevel = Tom.Level + 2;
    GrantPlayerXp(Club, Tom, 10'000);
    ExpectRefused(Club, PlayerLevelUpCommand{Tom.Id, Tom.MaxLevel + 1});
    Make(Club, PlayerLevelUpCommand{Tom.Id, Tom.MaxLevel});
    EXPECT_EQ(Tom.AvailableStatPoints, 2);
    EXPECT_EQ(app::GetStatValue(Club, "player_level_up"), 2);
    ExpectRefused(Club, PlayerLevelUpCommand{Tom.Id, Tom.MaxLevel});
}

TEST_F(Squad, ContractsEndWithTheCareerWhichIsDearerEachTime)
{
    Hire("manager_2"); // five matches more
    Tom.MaxContractTime = 40;
    Tom.CurrentContractTime = 20;
    // An extension gives 10 matches and 5 more through the manager: 20 becomes 35, and the next
    // would make 50 but ends at the career's 40. After that nothing is left to extend.
    for (const int expected : {35, 40}) {
        Make(Club, IncreaseContractTimeRequest{.PlayerId = Tom.Id});
        EXPECT_EQ(Tom.CurrentContractTime, expected);
    }
    EXPECT_NE(IncreaseContractTimeRequest{.PlayerId = Tom.Id}.Check(Club), economy::PaymentFailure::None);
    // The price climbs over four purchases and then stays at the last one. Five times 15 matches
    // take the career from 40 to 115, and the contract is carried along to the new end.
    for (const char* price : {"5", "8", "12", "20", "20"})
        EXPECT_EQ(Make(Club, IncreaseMaxContractTimeRequest{.PlayerId = Tom.Id}).PricePayed.Text, price);
    EXPECT_EQ(Tom.MaxContractTime, 115);
    EXPECT_EQ(Tom.CurrentContractTime, 115);
}

TEST_F(Squad, ATalentReplacesARetiredFootballerWithOrWithoutAPlace)
{
    // Footballer 8 has no place, so his successor gets none and is again number 8. When 0 goes,
    // the others move down by one and the goalkeeper who follows him is added as number 8 in place
    // 0, which gives "801234".
    for (const size_t index : {8, 0}) {
        VOPlayer& old = Footballer(Club, index);
        old.MatchesPlayed = old.MaxContractTime;
        Make(Club, ExchangeWithTalentCommand{old.Id});
    }
    EXPECT_EQ(Lineup(), "801234");
    EXPECT_EQ(Footballer(Club, 8).PlayerType, PlayerType::Goalkeeper);
}

TEST_F(Squad, WhatTheRulesForbidChangesNothing)
{
    Tom.AvailableStatPoints = 50;
    // A negative raise would take from one stat to feed another. The cases after it are one point
    // beyond the limit, a goalkeeper's stat for Tom, and a footballer without points to spend.
    ExpectRefused(Club, RaisePlayerStatCommand{Tom.Id, PlayerStat::Pace, -1});
    ExpectRefused(
        Club, RaisePlayerStatCommand{Tom.Id, PlayerStat::Pace, RoomToGrow(Tom, PlayerStat::Pace) + 1});
    ExpectRefused(Club, RaisePlayerStatCommand{Tom.Id, PlayerStat::Diving, 1});
    ExpectRefused(Club, RaisePlayerStatCommand{Footballer(Club, 2).Id, PlayerStat::Pace, 1});
    ExpectRefused(Club, ExchangeWithTalentCommand{Tom.Id});
    // Place 0 is for a goalkeeper and the others are not, and 6 lies behind the last place.
    ExpectRefused(Club, UpdateTeamSlotCommand{0, Tom.Id});
    ExpectRefused(Club, UpdateTeamSlotCommand{1, Footballer(Club, 6).Id});
    ExpectRefused(Club, UpdateTeamSlotCommand{6, Tom.Id});
    ExpectRefused(Club, UpdateTeamSlotCommand{1, {}});
    ExpectRefused(Club, RefillStaminaRequest{.PlayerId = "nobody"});

    // Both are put in stock first, so that their refusal cannot come from an empty warehouse.
    products::AddProduct(Club, "product_training_gold", 1);
    products::AddProduct(Club, "product_skill_diving_bronze", 1);
    for (const char* item : {"product_training_gold", "product_skill_diving_bronze", "product_drink_bronze",
             "product_skill_pace_bronze", "product_booster_key", "nothing"})
        ExpectRefused(Club, products::ConsumeProductCommand{Tom.Id, item});
}

TEST_F(Squad, ASkillItemIsRefusedAtTheLimitOfItsStat)
{
    const products::ConsumeProductCommand use{Tom.Id, "product_skill_tackling_bronze"};
    // Two items, so the second refusal is due to the limit and not to the stock. The refused use
    // must not be counted either.
    products::AddProduct(Club, use.ProductId, 2);
    Tom.StatLimits[PlayerStat::Tackling] = Tom.Stats[PlayerStat::Tackling] + 1;
    Make(Club, use);
    ExpectRefused(Club, use);
    EXPECT_EQ(app::GetStatValue(Club, "product_skill_tackling_bronze_used"), 1);
}

TEST_F(Squad, TrainingAndContractsAreRefusedWhereTheyWouldBeLost)
{
    const products::ConsumeProductCommand train{Tom.Id, "product_training_bronze"};
    const products::ConsumeProductCommand extend{Tom.Id, "product_contract_bronze"};
    for (const auto& use : {train, extend})
        products::AddProduct(Club, use.ProductId, 3);
    // At the highest level the experience would have nowhere to go. The old level is kept to be
    // put back for the training that is accepted.
    const int level = std::exchange(Tom.Level, Tom.MaxLevel);
    ExpectRefused(Club, train);
    Tom.Level = level;
    Make(Club, train);
    // One match of room is enough for the whole contract item to be accepted, though most of it is
    // cut off.
    Tom.CurrentContractTime = Tom.MaxContractTime - 1;
    Make(Club, extend);
    ExpectRefused(Club, extend);
}

TEST_F(Squad, AFootballerIsDrawnInTheAgreedOrder)
{
    products::VOProductTemplate card{.Id = "card"};
    card.PlayerInfo =
        VOPlayerItemTemplate{.MinLevel = 1, .MaxLevel = 1, .StatLimits = {{PlayerStat::Stamina, 4, 9}}};
    for (int round = 0; round < 20; ++round) {
        // The draws are repeated here by hand, in the order in which CreatePlayer must make them
        // from the same seed. One draw more, less or elsewhere would shift what follows, and the
        // seed compared at the end of the round catches even a draw whose value is not used.
        core::SynchronisedRandom random = Club.Generator();
        const VOPlayerNames& names = *Club.Templates->PlayerNames;
        std::string name = names.FirstNames[random.GetNextInt(static_cast<int>(names.FirstNames.size()))];
        name += " " + names.LastNames[random.GetNextInt(static_cast<int>(names.LastNames.size()))];
        // The upper bound is exclusive, so a career has 100 to 110 matches.
        const int career = 100 + random.GetNextInt(11);
        // With one possible outcome the value says nothing; the calls are there to move the
        // generator on.
        for (int part = 0; part < 10; ++part)
            random.GetNextInt(1);
        // A draw from 0 to 8 is raised to at least 4, so 0 to 4 all give 4 and 9 is not reached.
        const int limit = std::max(4, random.GetNextInt(9));
        random.GetNextInt(1);

        const engine::Ref<VOPlayer> player = CreatePlayer(Club, card);
        EXPECT_EQ(player->Name, name);
        EXPECT_EQ(player->MaxContractTime, career);
        EXPECT_EQ(player->StatLimits[PlayerStat::Stamina], limit);
        EXPECT_EQ(Club.User->RandomSeed, random.Base);
    }
    card.PlayerInfo->MinLevel = 30; // more points than the limits have room for
    const engine::Ref<VOPlayer> full = CreatePlayer(Club, card);
    // Points that find no room are dropped, and the handing out has to end when each stat is full.
    EXPECT_EQ(full->Stats, full->StatLimits);
}

TEST_F(Squad, EveryFootballerThatCanBeHadKeepsTheRules)
{
    for (const auto& product : Club.Templates->Products->Templates) {
        if (!product->IsPlayer())
            continue;
        const core::MongoId id = products::AddProduct(Club, product->Id, 1)->Id;
        const VOPlayer& player = *PlayerOf(Club, id);
        // The strength of a team of one leaves stamina out, so both together are the sum of his
        // stats, which has to equal his level.
        EXPECT_EQ(CalcTeamElo({PlayerOf(Club, id)}) + MaxStaminaOf(player), player.Level)
            << product->Id.Value();
        EXPECT_EQ(LevelEarnedBy(*Club.Templates, player), player.Level) << product->Id.Value();
        EXPECT_EQ(player.CurrentStamina, MaxStaminaOf(player));
        for (const auto& [stat, value] : player.Stats)
            EXPECT_GE(RoomToGrow(player, stat), 0);
    }
    // Adding a product does not stop at the limit, so the loop has filled the club up to it or
    // beyond.
    EXPECT_TRUE(PlayerLimitReached(Club));
}

TEST_F(Squad, ItemsAreChosenForAllOrForNobody)
{
    const Players three{Club.User->Players.begin(), Club.User->Players.begin() + 3};
    EXPECT_EQ(ChooseDrinks(Club, three).size(), 3U);
    // Two drinks for three men give an empty choice and not a partial one.
    products::GetProduct(Club, "product_drink_bronze")->Count = 2;
    EXPECT_TRUE(ChooseDrinks(Club, three).empty());
    // Items must fit the quality of the man, so a missing silver contract for Tom alone leaves the
    // other two without theirs.
    Tom.PlayerQuality = PlayerQuality::Silver;
    EXPECT_TRUE(ChooseContracts(Club, three).empty());
    products::AddProduct(Club, "product_contract_silver", 1);
    EXPECT_EQ(ChooseContracts(Club, three).size(), 3U);
}

TEST_F(Squad, ALookIsWornOnceItIsUnlockedAndPaysPointsTheSecondTime)
{
    const auto kit = engine::DeepClone(Club.User->Avatar);
    // The command shares its parts with the kit, so the changes to the kit below change the
    // command as well.
    const ChangeAvatarCommand dress{kit->Socks, kit->Shirt, kit->Trousers};
    const ColourInfo& pair = *products::ProductOf(Club, "product_kit_colour_09").Colour;
    // Swapped on purpose: an unlocked pair may be worn either way round.
    kit->Shirt->PrimaryColour = pair.SecondaryColour;
    kit->Shirt->SecondaryColour = pair.PrimaryColour;
    ExpectRefused(Club, dress);
    products::AddProduct(Club, "product_kit_colour_09", 1);
    Make(Club, dress);
    EXPECT_EQ(engine::ToJson(Club.User->Avatar), engine::ToJson(kit));
    // A texture of another garment is refused even though the colours are in order.
    kit->Socks->TextureName = "shirt_02";
    ExpectRefused(Club, dress);

    const auto emblem = engine::DeepClone(Club.User->Emblem);
    emblem->EmblemBase->EmblemId = "product_emblem_icon_02"; // unlocked, but of another layer
    ExpectRefused(Club, ChangeEmblemCommand{emblem->EmblemBase, emblem->EmblemIcon, emblem->EmblemOverlay});

    // A colour that is already unlocked is turned into booster points instead of being listed
    // twice.
    const int64_t points = economy::BalanceOf(Club, Currency::Booster_point);
    const size_t unlocked = Club.User->UnlockedColours.size();
    products::AddProduct(Club, "product_kit_colour_09", 1);
    EXPECT_GT(economy::BalanceOf(Club, Currency::Booster_point), points);
    EXPECT_EQ(Club.User->UnlockedColours.size(), unlocked);
}

}
}
