#include "core/Services.h"

#include <gtest/gtest.h>

namespace core {
namespace {

std::vector<std::string> trace;

struct Part : IService {
    explicit Part(std::string name)
        : Name(std::move(name))
    {
        trace.push_back("+" + Name);
    }
    ~Part() override { trace.push_back("-" + Name); }
    std::string Name;
};
struct IBoots : Part {
    using Part::Part;
};
struct IBall : Part {
    using Part::Part;
};
struct IPitch : Part {
    using Part::Part;
    Service<IBoots> Boots;
    Service<IBall> Ball;
};
struct IGround : Part {
    using Part::Part;
};
struct IGrass {
    virtual ~IGrass() = default;
};
struct Lawn final : IBall, IGrass {
    Lawn()
        : IBall("lawn")
    {
    }
};

std::unique_ptr<IBoots> MakeBoots() { return std::make_unique<IBoots>("boots"); }
std::unique_ptr<IBall> MakeBall() { return std::make_unique<IBall>("ball"); }
std::unique_ptr<IBall> MakeLawn() { return std::make_unique<Lawn>(); }
std::unique_ptr<IPitch> MakePitch(Service<IBoots> boots, Service<IBall> ball)
{
    auto pitch = std::make_unique<IPitch>("pitch");
    pitch->Boots = boots;
    pitch->Ball = ball;
    return pitch;
}
std::unique_ptr<IBoots> MakeBootsForPitch(Service<IPitch>) { return MakeBoots(); }

struct ServicesTest : testing::Test {
    ServicesTest() { trace.clear(); }
};

TEST_F(ServicesTest, AreBuiltAfterWhatTheyNeedAndGoInReverse)
{
    {
        ServiceManager services;
        const auto told = services.Activated.Subscribe(
            [](IService& built) { trace.push_back("!" + static_cast<Part&>(built).Name); });
        IGround ground("ground");
        trace.clear();
        services.RegisterInstance(ground);
        services.RegisterSingleton(MakePitch);
        services.RegisterSingleton(MakeBall);
        services.RegisterSingleton(MakeBoots);

        services.LoadServices();

        EXPECT_EQ(services.GetService<IPitch>()->Boots, services.GetService<IBoots>());
        EXPECT_EQ(services.GetService<IGround>().Get(), &ground);
        trace.push_back("end");
    }
    EXPECT_EQ(trace,
        (std::vector<std::string>{"+boots", "!boots", "+ball", "!ball", "+pitch", "!pitch", "end", "-ground",
            "-pitch", "-ball", "-boots"}));
}

TEST_F(ServicesTest, WhatNobodyRegisteredIsEmptyAndThrowsWhenUsed)
{
    ServiceManager services;
    services.RegisterSingleton(MakePitch);
    const Service<IPitch> pitch = services.GetService<IPitch>();
    EXPECT_FALSE(pitch->Ball);
    EXPECT_THROW(pitch->Ball->Name.clear(), engine::NullReference);
    EXPECT_FALSE(services.GetService<IGround>());
}

TEST_F(ServicesTest, AreFoundByTypeAndKey)
{
    ServiceManager services;
    services.RegisterSingleton(MakeBall, "WebMessageQueue");
    EXPECT_TRUE(services.HasService<IBall>());
    EXPECT_FALSE(services.HasService<IBall>("another"));

    services.RegisterSingleton(MakeLawn); // takes over the keyed entry
    EXPECT_EQ(services.GetService<IBall>("WebMessageQueue")->Name, "lawn");

    services.RegisterAlias<IGrass, IBall>();
    EXPECT_TRUE(services.GetService<IGrass>());
    services.RegisterSingleton(MakeBall);
    EXPECT_THROW(services.GetService<IGrass>(), engine::InvalidCast); // it follows its target

    services.RegisterPerRequest(MakeBoots);
    EXPECT_FALSE(services.GetService<IBoots>() == services.GetService<IBoots>());
}

TEST_F(ServicesTest, CircleIsNamedAndLeavesTheContainerUsable)
{
    ServiceManager services;
    services.RegisterSingleton(MakePitch);
    services.RegisterSingleton(MakeBootsForPitch);
    for (int attempt = 0; attempt < 2; ++attempt) {
        try {
            services.LoadServices();
            FAIL() << "the circle went unnoticed";
        } catch (const engine::Error& error) {
            EXPECT_TRUE(std::string(error.what()).find("IBoots -> ") != std::string::npos) << error.what();
        }
    }
    services.RegisterSingleton(MakeBoots);
    EXPECT_TRUE(services.GetService<IPitch>()->Boots);
}

TEST_F(ServicesTest, LocatorTakesOneContainerAtATime)
{
    const EnsuredService<IBall> ball;
    EXPECT_FALSE(ball.Ensured());
    {
        ServiceManager services, second;
        services.RegisterSingleton(MakeBall);
        ServiceLocator::SetInstance(services);
        EXPECT_THROW(ServiceLocator::SetInstance(second), engine::Error);
        EXPECT_EQ(ball->Name, "ball");
    }
    EXPECT_FALSE(ServiceLocator::Instance());
}

}
}
