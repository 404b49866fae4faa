#include "feedback/PriceDisplayConfig.h"

#include "model/economy/BalanceRules.h"
#include "net/Changes.h"
#include "support/Game.h"

#include <gtest/gtest.h>

namespace feedback {
namespace {

TEST(PriceDisplayConfig, RedWhileItCannotBePaid)
{
    const struct {
        const char* name;
        const char* fields;
        bool isRedWhenPoor;
    } cases[] = {
        {"something to buy", "", true},
        {"something to sell", "Type=Sell", false},
        {"without a look at the balance", "CheckForSufficentBalance=false", false},
    };
    test::LocalGame program;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        auto& display =
            *program
                 .Add(std::string("Canvas + Canvas\n    Price < styles/Price + PriceDisplayConfig ")
                     + c.fields)
                 .GetBelow<PriceDisplayConfig>();
        const auto& label = *display.GetObject().GetBelow<engine::Label>();
        const engine::Colour own = label.Colour();
        const auto pay = [&](int64_t owned) {
            program.Get<net::IChanges>()->Adopt([&](model::Club& club) {
                const economy::Currency coins = economy::Currency::Default;
                economy::ChangeBalance(club, coins, owned - economy::BalanceOf(club, coins));
            });
            return label.Colour() != own;
        };
        display.SetPrice(economy::VOPrice{economy::Currency::Default, 12345});
        EXPECT_EQ(label.Colour() != own, c.isRedWhenPoor);
        const std::string text = label.Text();
        EXPECT_GT(text.size(), 5U); // with a separator
        EXPECT_FALSE(pay(12345));
        EXPECT_EQ(pay(12344), c.isRedWhenPoor);
        EXPECT_EQ(label.Text(), text);
    }
}

}
}
