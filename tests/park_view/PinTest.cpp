#include "park_view/marks/Pin.h"
#include "park_view/marks/PinProvider.h"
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

struct Signpost final : PinProvider {
    void PinClicked(Pin&) override { }
    float GetOffsetX() const override { return 0; }
    float GetOffsetY() const override { return 12.7f; }

    static const engine::Table kTable;
};

const engine::Table Signpost::kTable = engine::Describe<Signpost, PinProvider>("Signpost");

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
    EXPECT_EQ(All().size(), 1u); // It takes half of its life to shrink.
    Game.Frames(10);
    EXPECT_EQ(SettledTypes(), "");

    Show(provider, "e");
    Game.Frames(1);
    All().at(0)->OnClick();
    EXPECT_EQ(provider.Clicks, 1);
    EXPECT_EQ(SettledTypes(), "");
}

TEST_F(Pins, ASceneObjectShowsPinsWithoutAnEntity)
{
    Signpost& post = Game.Add("Post at=\"0 0 20\"").AddComponent<Signpost>();
    const engine::Ref<PinConfig> pin = PinTemplate::PIN_FINISH();
    post.ShowPin(pin);
    EXPECT_TRUE(IsPinVisible(pin));
    EXPECT_EQ(SettledTypes(), "fertig");
    EXPECT_EQ(pin->OffsetY, 12);

    const engine::Ref<PinConfig> copy = pin->GetCopy();
    EXPECT_EQ(std::tuple(copy->Depth, copy->OffsetY, IsPinVisible(copy)), std::tuple(2, 0, false));
    post.HidePin(copy);
    EXPECT_TRUE(IsPinVisible(pin));
    post.HidePin(pin);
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
