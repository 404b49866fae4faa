#include "model/boosters/BoosterRoll.h"
#include "model/boosters/VOBoosterTemplate.h"
#include "model/club/PlayerGeneration.h"
#include "model/club/PlayerRules.h"
#include "model/products/WarehouseRules.h"
#include "support/Clubs.h"

// What the numbers in data/ must keep to, so that footballers from packs can grow and no pack is a source of
// coins.
namespace boosters {
namespace {

using economy::Currency;

double InCoins(Currency currency, int64_t amount)
{
    const std::map<Currency, double> coins{{Currency::Default, 1}, {Currency::Premium, 1000},
        {Currency::Booster_point, 400}, {Currency::Dust, 73}};
    return coins.at(currency) * static_cast<double>(amount);
}

double InCoins(const economy::Price& price) { return InCoins(price.First().Currency, price.First().Amount); }

double WorthOf(const model::Club& club, const VOBoosterItem& card)
{
    const products::VOProductTemplate& product = products::ProductOf(club, card.ProductId);
    if (card.Specialinfo)
        return club::GetSellPrice(*card.Specialinfo);
    if (product.BalanceInfo)
        return InCoins(product.BalanceInfo->Currency, product.BalanceInfo->Amount);
    if (product.ConvertibleInfo) {
        const auto star =
            club::CreateSpecialPlayer(club, products::ProductOf(club, product.ConvertibleInfo->Result));
        return club::GetSellPrice(*star) / 10.0;
    }
    // A look that the club has already pays booster points.
    return InCoins(
        product.IsLook() ? Currency::Booster_point : Currency::Default, product.ShopInfo->SellPrice);
}

int PointsOf(const club::VOPlayer& player)
{
    int points = 0;
    for (const auto& [stat, value] : player.Stats)
        points += value;
    return points;
}

TEST(FootballerCards, NobodyBeginsAtHisHighestLevel)
{
    model::Club club = test::NewClub();
    for (const auto& product : club.Templates->Products->Templates) {
        if (!product->PlayerInfo)
            continue;
        // The worst that the card can bring: the smallest limits and the highest first level.
        products::VOProductTemplate worst = *product;
        club::VOPlayerItemTemplate& recipe = *worst.PlayerInfo;
        recipe.MinLevel = std::max(recipe.MinLevel, recipe.MaxLevel - 1);
        for (club::VOGeneratablePlayerStatRange& range : recipe.StatLimits)
            range.MaxValue = range.MinValue;
        const engine::Ref<club::VOPlayer> player = club::CreatePlayer(club, worst);
        EXPECT_LT(player->Level, player->MaxLevel) << product->Id.Value();
    }
}

TEST(FootballerCards, TheFirstPacksBringFootballersWhoBeatTheFirstSix)
{
    model::Club club = test::NewClub();
    for (const char* pack : {"booster_tutorial", "booster_silver"}) {
        for (int roll = 0; roll < 20; ++roll) {
            std::vector<core::MongoId> ids;
            const auto cards = RollBoosterItems(club, 1, pack, ids);
            EXPECT_GE(PointsOf(*cards.front()->Specialinfo), 10) << pack;
        }
    }
}

class PackWorth : public testing::TestWithParam<int> { };

TEST_P(PackWorth, IsBelowThePriceOfThePackAndItsKeys)
{
    constexpr int kRolls = 400, kKeys = 5;
    model::Club club = test::NewClub();
    club.User->RandomSeed = 1;
    const double key = InCoins(products::ProductOf(club, "product_booster_key").ShopInfo->Price);
    for (const auto& pack : club.Templates->Boosters) {
        if (!pack->BasePrice)
            continue;
        double worth = 0;
        for (int roll = 0; roll < kRolls; ++roll) {
            std::vector<core::MongoId> ids;
            for (const auto& card : RollBoosterItems(club, GetParam(), pack->Id, ids))
                worth += WorthOf(club, *card);
        }
        EXPECT_LT(worth / kRolls, InCoins(pack->GetPrice()) + kKeys * key) << pack->Id.Value();
    }
}

INSTANTIATE_TEST_SUITE_P(ClubLevels, PackWorth, testing::Values(4, 14, 30));

}
}
