#include "economy/PaymentManager.h"

#include "core/Localization.h"
#include "core/StringUtils.h"
#include "economy/BalanceWidget.h"
#include "engine/canvas/Label.h"
#include "model/economy/ExchangeChanges.h"
#include "model/economy/ShopChanges.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/UnlockRules.h"
#include "model/triggers/VOAction.h"
#include "net/BatchManager.h"
#include "support/Game.h"
#include "support/Weather.h"

#include <array>
#include <random>

namespace economy {
namespace {

using test::Weather;

// Runs one of a few lists of rewards, as a task or a match would.
struct TestGrant {
    size_t Kind = 0;
    triggers::ActionParams ActionParams;

    void Apply(model::Club& club)
    {
        static constexpr std::array kLists{
            R"([{"type":"GrantBalanceAction","amount":4000,"currency":"Default"},{"type":"GrantXpAction","amount":1}])",
            R"([{"type":"GrantBalanceAction","amount":3,"currency":"Premium"}])",
            R"([{"type":"AddRandomProductOfCategoryAction","category":"special","amount":2}])",
            R"([{"type":"AddRandomProductOfCategoryAction","category":"balance","amount":1}])",
        };
        triggers::RunActions(club, engine::FromJson<triggers::Actions>(kLists.at(Kind)), ActionParams);
    }
    static const engine::Table kTable;
};

const engine::Table TestGrant::kTable = model::DescribeChange<TestGrant>(
    "testGrant", {{"kind", &TestGrant::Kind}, {"action_params", &TestGrant::ActionParams}});

struct TestLottery : Paid {
    economy::Price Price(const model::Club&) const { return {Currency::Premium, 50}; }
    void Apply(model::Club& club) { ChangeBalance(club, Currency::Dust, 1 + club.Draw(100)); }
    static const engine::Table kTable;
};

const engine::Table TestLottery::kTable = model::DescribeChange<TestLottery, Paid>("testLottery");

std::string WalletAndWarehouse(const model::Club& club)
{
    return engine::ToJson(club.User->Balance) + engine::ToJson(club.User->Warehouse);
}

// Returns false when what was tried is refused.
bool DoSomething(test::LocalGame& game, std::mt19937& random)
{
    const auto upTo = [&](size_t count) { return static_cast<int>(random() % count); };
    const auto payments = game.Get<IPaymentManager>();
    const auto& products = game.Club().Templates->Products->Templates;
    const int amount = upTo(8) - 1;
    // Sales are rare, because each one clears a mark, which is written to the disk.
    switch (upTo(50) == 0 ? 7 : upTo(7)) {
    case 0:
        return payments->ExecuteRequest(ExchangeDiamondsRequest{.DiamondAmount = amount}).has_value();
    case 1:
        return payments->ExecuteRequest(ExchangeBoosterPointsRequest{.DiamondAmount = amount}).has_value();
    case 2:
    case 3:
        game.Get<net::IChanges>()->Make(TestGrant{.Kind = static_cast<size_t>(upTo(4))});
        return true;
    case 7: {
        const auto& warehouse = game.Club().User->Warehouse;
        const auto entry = warehouse.at(upTo(warehouse.size()));
        if (entry->Count < 1)
            return false;
        game.Get<net::IChanges>()->Make(
            SellItemCommand{.Id = entry->ProductId, .Amount = 1 + upTo(entry->Count)});
        return true;
    }
    default:
        const core::MongoId id = products.at(upTo(upTo(2) == 0 ? products.size() : 30))->Id;
        return payments->ExecuteRequest(BuyItemCommand{.Id = id, .Amount = amount}).has_value();
    }
}

TEST(Purchases, TenThousandEndAlikeOnBothSidesDespiteLostAnswersAndRestarts)
{
    std::mt19937 random(20);
    std::string kept;
    int made = 0, confirmed = 0;
    for (int start = 0; start < 4; ++start) {
        test::LocalGame game(test::MakeWeather);
        if (start > 0) {
            ASSERT_EQ(WalletAndWarehouse(game.Club()), kept);
        }
        game.Arrange([](model::Club& club) {
            triggers::UnlockFeature(club, triggers::UnlockableFeature::Bank);
            triggers::UnlockFeature(club, triggers::UnlockableFeature::SellItems);
        });
        const auto counting =
            game.Get<core::IMessageBus>()->Subscribe<PaymentSuccessMessage>([&](auto&) { ++confirmed; });
        for (int batch = 0; batch < 10; ++batch) {
            for (int i = 0; i < 250; ++i)
                made += DoSomething(game, random);
            if (batch % 2 == 0) {
                const int lost = Weather::LostReplies;
                Weather::Now = Weather::Kind::LosesReplies;
                game.Get<net::IBatchManager>()->ExecuteLazyBatchNow();
                game.RunUntil([&] { return Weather::LostReplies > lost; });
                Weather::Now = Weather::Kind::Fair;
            }
            game.Save();
        }
        game.ExpectSameOnServer();
        kept = WalletAndWarehouse(game.Club());
    }
    EXPECT_GT(confirmed, 1000);
    EXPECT_GT(10'000 - made, 1000) << "refusals";
}

TEST(Purchases, AFaultOfTheServerIsShownAndItsRandomNumbersKeepInStep)
{
    test::LocalGame game;
    const auto payments = game.Get<IPaymentManager>();
    const std::string missing = core::Loca::Get("purchase_error_balance_premium_text");
    game.Popups.clear();
    EXPECT_FALSE(payments->ExecuteRequest(TestLottery()));
    EXPECT_EQ(game.Popups, std::vector{missing});

    // The game believes in gems that the server does not know of.
    game.Get<net::IChanges>()->Adopt([](model::Club& club) { ChangeBalance(club, Currency::Premium, 50); });
    std::optional<PaymentResponse> verdict;
    EXPECT_TRUE(payments->ExecuteRequest(
        TestLottery(), IPaymentManager::Send::Now, [&](auto& response) { verdict = response; }));
    game.RunUntil([&] { return verdict.has_value(); });
    EXPECT_EQ(verdict->ErrorReason, PaymentFailure::BalancePremium);
    EXPECT_EQ(game.Popups, std::vector(2, missing));
    EXPECT_GT(BalanceOf(game.Club(), Currency::Dust), 0);

    game.Get<net::IChanges>()->Adopt([](model::Club& club) { ChangeBalance(club, Currency::Dust, -1000); });
    game.ExpectSameOnServer();
}

TEST(BalanceBar, StandsStillUntilTheMoneyHasLanded)
{
    test::LocalGame game;
    const engine::Object& canvas = game.Add("UI + Canvas\n    Bar < Prefabs/UI/Balance\n");
    const engine::Label& coins = *canvas.FindChild("Bar/Purse/Coins/Amount")->Get<engine::Label>();
    const std::string before = coins.Text();
    game.Get<net::IChanges>()->Adopt([](model::Club& club) { ChangeBalance(club, Currency::Default, 59); });
    WithholdMoney(Currency::Default, 59);
    for (int frame = 0; frame < 60; ++frame) {
        game.Frames(1);
        EXPECT_EQ(coins.Text(), before);
    }
    WithholdMoney(Currency::Default, -59);
    game.Frames(60);
    EXPECT_EQ(coins.Text(), core::StringUtils::FormatNumber(BalanceOf(game.Club(), Currency::Default)));
}

}
}
