#include "core/Activation.h"
#include "core/InitializableService.h"
#include "core/Logger.h"
#include "core/Updater.h"
#include "support/Container.h"
#include "support/Program.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace core {
namespace {

std::vector<std::string> trace;

struct NoConfig : IConfig {
    std::optional<std::string> GetValue(std::string_view) const override { return "yes"; }
};

// A service that is ready so many frames after it was started.
class Slow : public IService, public InitializableService, public IUpdatable, public IConfigurable {
public:
    Slow(std::string name, int phase, int frames)
        : _name(std::move(name))
        , _phase(phase)
        , _frames(frames)
    {
    }

    void Configure(const IConfig& config) override { EXPECT_EQ(config.GetValue("any"), "yes"); }
    void SetUpdater(Service<IUpdater> updater) override { _updater = updater; }
    int PriorityNum() const override { return _phase; }
    std::vector<Service<IService>> Dependencies() override { return Needs; }
    bool OnFixedUpdate(float) override { return true; }
    bool TimedUpdate(float) override
    {
        IsInitializedSelf = --_left <= 0;
        return !IsInitializedSelf;
    }

    std::vector<Service<IService>> Needs;

private:
    void InitializeSelf() override
    {
        trace.push_back("start " + _name);
        _left = _frames;
        IsInitializedSelf = _frames == 0;
        if (_frames > 0)
            _updater->AddUpdatable(*this);
    }
    void DeInitializeSelf() override { trace.push_back("stop " + _name); }

    std::string _name;
    int _phase;
    int _frames;
    int _left = 0;
    Service<IUpdater> _updater;
};

struct Keeper final : Slow {
    using Slow::Slow;
};
struct Striker final : Slow {
    using Slow::Slow;
};
struct Mascot final : Slow {
    using Slow::Slow;
};
std::unique_ptr<Keeper> MakeKeeper() { return std::make_unique<Keeper>("keeper", 0, 3); }
std::unique_ptr<Striker> MakeStriker() { return std::make_unique<Striker>("striker", 2, 0); }
std::unique_ptr<Mascot> MakeMascot() { return std::make_unique<Mascot>("mascot", 1, 0); }

struct StartTest : testing::Test {
    StartTest()
        : activation(ActivateRoles(services, config))
    {
        trace.clear();
        services.RegisterSingleton(MakeApplicationInitializer);
        services.RegisterSingleton(MakeApplicationUpdater);
    }

    void Load()
    {
        services.LoadServices();
        log = Logger::LoggingMessage().Subscribe([](const std::string& text, LogLevel) {
            if (text.starts_with("[Initialize Next] phase"))
                trace.push_back(text.substr(18));
        });
        all = services.GetService<IMessageBus>()->Subscribe<AllInitializedMessage>(
            [](auto&) { trace.push_back("all ready"); });
    }
    // What happens in each frame until nothing does any more.
    std::vector<std::string> Frames()
    {
        trace.push_back("|");
        const Service<IInitializer> initializer = services.GetService<IInitializer>();
        for (int frame = 0; frame < 20 && !initializer->AllInitialized(); ++frame) {
            services.GetService<IUpdater>()->Update(0.02f);
            trace.push_back("|");
        }
        services.GetService<IUpdater>()->Update(0.02f);
        return std::exchange(trace, {});
    }

    NoConfig config;
    test::Container services;
    engine::Subscription activation, log, all;
};

using Trace = std::vector<std::string>;

TEST_F(StartTest, ServicesStartPhaseByPhaseAndAgainAfterAStop)
{
    services.RegisterSingleton(MakeStriker);
    services.RegisterSingleton(MakeKeeper);
    Load();
    const Service<IInitializer> initializer = services.GetService<IInitializer>();
    initializer->InitializeAll();
    initializer->InitializeAll();
    const Trace whole{"|", "phase: 0", "|", "start keeper", "|", "|", "|", "phase: 1", "|", "phase: 2", "|",
        "start striker", "all ready", "|"};
    EXPECT_EQ(Frames(), whole);

    services.RegisterSingleton(MakeMascot);
    services.GetService<Mascot>();
    EXPECT_EQ(Frames(),
        (Trace{"|", "phase: 0", "|", "phase: 1", "|", "start mascot", "phase: 2", "all ready", "|"}));

    services.GetService<IMessageBus>()->Publish(DeInitializeApplicationMessage{this});
    EXPECT_FALSE(services.GetService<Keeper>()->IsInitialized());
    EXPECT_EQ(std::exchange(trace, {}), (Trace{"stop striker", "stop keeper", "stop mascot"}));
    initializer->InitializeAll();
    EXPECT_EQ(Frames().size(), whole.size() + 1);
}

// The first waits for the second, and a third for the first: each is told of, also one that is ready at once.
TEST_F(StartTest, ServiceThatWaitsForNobodyIsNamed)
{
    Striker striker("striker", 0, 0);
    striker.Needs = {Service<IService>()};
    try {
        striker.Initialize();
        ADD_FAILURE() << "it has started";
    } catch (const engine::NullReference& error) {
        EXPECT_NE(std::string(error.what()).find("Striker"), std::string::npos) << error.what();
    }
}

TEST_F(StartTest, ServicesWaitForThoseTheyNeed)
{
    Keeper first("first", 0, 0), second("second", 0, 2), third("third", 0, 0);
    Load();
    const Service<IInitializer> initializer = services.GetService<IInitializer>();
    for (Keeper* keeper : {&third, &first, &second}) {
        keeper->SetUpdater(services.GetService<IUpdater>());
        initializer->RegisterInitializable(*keeper);
    }
    first.Needs = {second};
    third.Needs = {first};
    initializer->InitializeAll();
    EXPECT_EQ(Frames(),
        (Trace{
            "|", "phase: 0", "|", "start second", "|", "|", "start first", "start third", "all ready", "|"}));

    services.GetService<IMessageBus>()->Publish(DeInitializeApplicationMessage{this});
    trace.clear();
    first.Initialize();
    first.DeInitialize(); // while it waits: it must not start later
    second.DeInitialize();
    services.GetService<IMessageBus>()->Publish(InitializedMessage{this, second});
    EXPECT_EQ(trace, (Trace{"start second", "stop first", "stop second"}));
}

TEST_F(StartTest, FatalErrorOfOneServiceKeepsTheRestFromStarting)
{
    struct Faulty final : InitializableService {
        void InitializeSelf() override
        {
            if (std::exchange(IsFaulty, false))
                ServiceLocator::Instance()->GetService<IMessageBus>()->Publish(
                    DeInitializeApplicationMessage{this});
            else
                IsInitializedSelf = true;
        }
        bool IsFaulty = true;
    } faulty;
    Keeper next("next", 0, 0);
    Load();
    const Service<IInitializer> initializer = services.GetService<IInitializer>();
    initializer->RegisterInitializable(faulty);
    initializer->RegisterInitializable(next);
    initializer->InitializeAll();
    Frames();
    EXPECT_FALSE(next.IsInitialized());
    initializer->InitializeAll();
    EXPECT_EQ(Frames(), (Trace{"|", "phase: 0", "|", "start next", "all ready", "|"}));
}

struct Counter : IUpdatable {
    void SetUpdater(Service<IUpdater>) override { }
    bool OnFixedUpdate(float) override { return true; }
    bool TimedUpdate(float) override
    {
        ++calls;
        return act();
    }
    int calls = 0;
    std::function<bool()> act = [] { return true; };
};

TEST_F(StartTest, UpdatablesComeAndGoDuringAPass)
{
    const std::unique_ptr<IUpdater> updater = MakeApplicationUpdater();
    Counter leaving, staying, added, removed;
    auto dying = std::make_unique<Counter>();
    leaving.act = [&] {
        updater->AddUpdatable(added);
        updater->RemoveUpdatable(removed);
        updater->RemoveUpdatable(leaving); // and says so once more: its neighbour stays all the same
        dying.reset();
        return false;
    };
    for (Counter* counter : {&leaving, &staying, &removed, dying.get()})
        updater->AddUpdatable(*counter);
    updater->Update(1);
    updater->Update(1);
    EXPECT_EQ(leaving.calls, 1);
    EXPECT_EQ(staying.calls, 2);
    EXPECT_EQ(added.calls, 2);
    EXPECT_EQ(removed.calls, 0);

    // One that ends after it has removed an earlier one ends all the same.
    Counter last;
    last.act = [&] {
        updater->RemoveUpdatable(staying);
        return false;
    };
    updater->AddUpdatable(last);
    updater->Update(1);
    updater->Update(1);
    EXPECT_EQ(last.calls, 1);
}

TEST_F(StartTest, AnUpdatableThatThrowsStopsNoOther)
{
    test::LogWatch watch;
    const std::unique_ptr<IUpdater> updater = MakeApplicationUpdater();
    Counter clumsy, behind;
    clumsy.act = []() -> bool { throw engine::Error("own goal"); };
    updater->AddUpdatable(clumsy);
    updater->AddUpdatable(behind);
    updater->Update(1);
    updater->Update(1);
    EXPECT_EQ(behind.calls, 2);
    EXPECT_EQ(watch.TakeErrors().size(), 2U);
}

TEST_F(StartTest, BeginsAnewFromWithinItsOwnStep)
{
    services.RegisterSingleton(MakeKeeper);
    services.RegisterSingleton(MakeStriker);
    Load();
    const auto bus = services.GetService<IMessageBus>();
    const auto initializer = services.GetService<IInitializer>();
    engine::Subscription once = bus->Subscribe<InitializedMessage>([&](auto&) {
        once.End();
        bus->Publish(DeInitializeApplicationMessage{this});
        initializer->InitializeAll();
    });
    initializer->InitializeAll();
    const Trace frames = Frames();
    EXPECT_EQ(std::ranges::count(frames, "start keeper"), 2);
    EXPECT_EQ(std::ranges::count(frames, "all ready"), 1);
}

TEST_F(StartTest, NoServiceIsHandedOutHalfSetUp)
{
    services.RegisterSingleton(MakeKeeper);
    const auto failing = services.Activated.Subscribe([](IService& built) {
        if (dynamic_cast<Keeper*>(&built))
            throw engine::Error("no gloves");
    });
    EXPECT_THROW(services.GetService<Keeper>(), engine::Error);
    EXPECT_THROW(services.GetService<Keeper>(), engine::Error);
}

}
}
