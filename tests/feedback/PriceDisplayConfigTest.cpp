#include "feedback/PriceDisplayConfig.h"

#include "core/Localization.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace feedback {
namespace {

struct Price final : economy::IBasePrice {
    uint32_t Amount() const override { return 12345; }
    engine::Ref<engine::Sprite> GetIcon() const override
    {
        return engine::Sprite::Load("icon_currency_default");
    }
};

struct Balance final : economy::IBalanceProvider {
    economy::PaymentFailure HasSufficientBalance(const economy::IBasePrice& price, uint32_t amount) override
    {
        return price.Amount() * amount <= Owned ? economy::PaymentFailure::None
                                                : economy::PaymentFailure::Balance;
    }

    uint32_t Owned = 0;
};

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
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        test::Program program;
        core::ServiceManager services;
        core::ServiceLocator::SetInstance(services);
        services.RegisterSingleton(core::MakeMessageBus);
        Balance balance;
        services.RegisterInstance<economy::IBalanceProvider>(balance);
        auto& display =
            *program
                 .Add(std::string("Canvas + Canvas\n    Price < styles/Price + PriceDisplayConfig ")
                     + c.fields)
                 .GetBelow<PriceDisplayConfig>();
        const auto& label = *display.GetObject().GetBelow<engine::Label>();
        const engine::Colour own = label.Colour();
        const auto pay = [&](uint32_t owned) {
            balance.Owned = owned;
            services.GetService<core::IMessageBus>()->Publish(economy::BalanceChanged{&balance});
            return label.Colour() != own;
        };
        display.SetPrice(engine::MakeRef<Price>());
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
