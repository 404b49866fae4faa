#include "park_view/marks/Pin.h"
#include "support/Game.h"

#include <gtest/gtest.h>

#include <deque>

namespace park_view {
namespace {

struct Provider final : engine::Living, IPinProvider {
    void PinClicked(Pin&) override { ++Clicks; }
    float GetOffsetX() const override { return 0; }
    float GetOffsetY() const override { return 0; }
    glm::vec3 GetPinPosition() override { return {0, 0, 20}; }
    void HidePin(const engine::Ref<PinConfig>&) override { }

    int Clicks = 0;
};

class Pins : public testing::Test {
protected:
    engine::Ref<PinConfig> Show(Provider& provider, const std::string& type, int depth = 1)
    {
        const auto config = engine::MakeRef<PinConfig>(type, PinBaseType::StandardPin);
        config->PinProvider = &provider;
        config->Depth = depth;
        config->IsBurstPin = false;
        Bus->Publish(ShowPinMessage{this, config});
        return config;
    }

    std::vector<Pin*> All() { return Game.Runtime.Root().GetAllBelow<Pin>(engine::Inactive::Include); }

    std::string SettledTypes()
    {
        Game.Frames(15);
        std::string types;
        for (const Pin* const pin : All())
            types += pin->Config()->PinType;
        return types;
    }

    test::LocalGame Game;
    core::Service<core::IMessageBus> Bus = Game.Get<core::IMessageBus>();
};

TEST_F(Pins, AProviderShowsOnlyItsDeepestAndLatestPin)
{
    Provider provider;
    Show(provider, "a");
    EXPECT_EQ(SettledTypes(), "a");
    Show(provider, "b", 2);
    Show(provider, "c");
    EXPECT_EQ(SettledTypes(), "b");
    Show(provider, "d", 2)->LifeTime = 1;
    EXPECT_EQ(SettledTypes(), "d");
    Game.Frames(40);
    EXPECT_EQ(SettledTypes(), "");

    Show(provider, "e");
    Game.Frames(1);
    All().at(0)->OnClick();
    EXPECT_EQ(provider.Clicks, 1);
    EXPECT_EQ(SettledTypes(), "");
}

TEST_F(Pins, TenComeInAFrameAndNoneForAProviderThatIsGone)
{
    std::deque<Provider> providers(25);
    for (Provider& provider : providers)
        Show(provider, "x");
    Game.Frames(1);
    EXPECT_EQ(All().size(), 10u);

    providers.pop_front(); // Its pin is shown.
    providers.pop_back(); // Its pin waits.
    Bus->Publish(PinProviderRemovedMessage{this, &providers.back()});
    EXPECT_EQ(SettledTypes().size(), 22u);
}

}
}
