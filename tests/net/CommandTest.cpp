#include "net/Changes.h"

#include "app/account/UserMessages.h"
#include "core/ApplicationMessages.h"
#include "core/Initializer.h"
#include "net/BatchManager.h"
#include "net/TemplateManager.h"
#include "support/Network.h"
#include "support/Services.h"

#include <gtest/gtest.h>

namespace net {
namespace {

std::vector<std::string> heard;

struct Kicked : core::MessageBase { };

struct Kick {
    std::string Name;
    bool IsFoul = false;
    int Draws = 0;

    void Apply(model::Club& club)
    {
        club.User->RandomSeed += Draws;
        club.Tell(Kicked{&club});
        if (IsFoul)
            throw engine::Error("red card");
    }
    static const engine::Table kTable;
};
const engine::Table Kick::kTable = model::DescribeChange<Kick>("testKick", {{"name", &Kick::Name}});

struct CommandTest : testing::Test {
    CommandTest()
    {
        heard.clear();
        core::EpochTime::UpdateNow();
        network.Services.RegisterSingleton(net::MakeService<BatchService>);
        network.Services.RegisterSingleton(MakeBatchManager);
        manager = network.Services.GetService<IBatchManager>();
        changes = network.Services.BuildInstance(MakeChanges);
        network.Bus->Publish(app::UserDataReceivedMessage{this, engine::MakeRef<app::GetUserResponse>()});
    }

    void Execute(const std::string& name, IChanges::Send send = IChanges::Send::WithTheOthers)
    {
        changes->Make(
            Kick{name}, send, [name](auto& result) { heard.push_back(name + " done " + result.data.Text); });
    }

    // The names in the newest batch, and how many batches there were.
    std::string Sent() const
    {
        std::string names = std::to_string(network.Transport->Requests.size());
        if (network.Transport->Requests.empty())
            return names;
        const auto envelope = engine::FromJson<WebMessagePostData>(network.Transport->Newest().bytes);
        for (const TransferData& entry :
            engine::FromJson<std::vector<TransferData>>(envelope.params.at(0).Text)) {
            names += " " + entry.Find("name")->Text;
        }
        return names;
    }

    void Answer(const std::string& results)
    {
        network.Transport->Reply(R"({"result":{"batch_id":"batch_lazy","batch":)" + results + "}}");
        network.Frames(2);
    }

    test::Network network;
    core::Service<IBatchManager> manager;
    core::Service<IChanges> changes;
    const IChanges::Send Instant = IChanges::Send::Now;
};

TEST_F(CommandTest, GoTogetherEveryFifteenSeconds)
{
    test::Start(*manager);
    Execute("kickoff");
    Execute("pass");
    network.Frames(119, 0.125);
    EXPECT_EQ(Sent(), "0");
    network.Frames(1, 0.125);
    EXPECT_EQ(Sent(), R"(1 "kickoff" "pass")");
    EXPECT_EQ(network.Transport->Newest().bytes,
        R"({"source":"commands","method":"executeBatch","params":[[{"command_name":"testKick","name":"kickoff","time":1800000000},)"
        R"({"command_name":"testKick","name":"pass","time":1800000000}],"batch_lazy"],"id":1,"resend":false})");

    Execute("shot", Instant);
    EXPECT_EQ(Sent(), R"(1 "kickoff" "pass")") << "one batch at a time";
    Answer(R"([{"success":true,"data":{"goal":1}},{"success":"1"}])");
    EXPECT_EQ(heard, (std::vector<std::string>{R"(kickoff done {"goal":1})", "pass done "}));
    EXPECT_EQ(Sent(), R"(2 "shot")") << "what is urgent follows at once";
    Answer(R"([{"success":true}])");
    Execute("rebound");
    network.Bus->Publish(core::GamePausedMessage{this});
    EXPECT_EQ(Sent(), R"(3 "rebound")");
}

TEST_F(CommandTest, ALongQueueGoesAsSeveralBatchesInOrder)
{
    test::Start(*manager);
    std::vector<std::string> names;
    for (int i = 0; i < 450; ++i) {
        names.push_back(std::to_string(i) + std::string(i >= 440 ? 50'000 : 0, 'x'));
        changes->Make(Kick{names.back()});
    }
    manager->ExecuteLazyBatchNow();
    std::vector<std::string> sent;
    while (manager->BatchIsCurrentlyExecuting()) {
        const std::string& request = network.Transport->Newest().bytes;
        const auto entries = engine::FromJson<std::vector<TransferData>>(
            engine::FromJson<WebMessagePostData>(request).params.at(0).Text);
        EXPECT_LE(entries.size(), 200U);
        EXPECT_LE(request.size(), 256U << 10);
        for (const TransferData& entry : entries)
            sent.push_back(entry.Get<std::string>("name"));
        Answer(engine::ToJson(std::vector(entries.size(), ExecutionBatchResult{.success = true})));
    }
    EXPECT_TRUE(sent == names);
}

TEST_F(CommandTest, ThoseOfListenersFollowTheOneTheyHeardOf)
{
    test::Start(*manager);
    engine::Subscription listening = network.Bus->Subscribe<Kicked>([&](auto&) {
        listening.End();
        Execute("header", Instant);
    });
    Execute("pass");
    EXPECT_EQ(Sent(), R"(1 "pass" "header")");
}

TEST_F(CommandTest, OneThatFailsHereLeavesNoTrace)
{
    test::Start(*manager);
    int told = 0;
    const auto listening = network.Bus->Subscribe<Kicked>([&](auto&) { ++told; });
    EXPECT_THROW(changes->Make(Kick{.Name = "foul", .IsFoul = true, .Draws = 1}, Instant), engine::Error);
    Execute("whistle", Instant);
    EXPECT_EQ(Sent(), R"(1 "whistle")");
    EXPECT_EQ(told, 1);
    EXPECT_EQ(changes->Club().User->RandomSeed, 0);
}

TEST_F(CommandTest, WaitUntilSomebodyHearsTheAnswer)
{
    Execute("kickoff", Instant);
    network.Frames(200, 0.1);
    EXPECT_EQ(Sent(), "0");
    test::Start(*manager);
    EXPECT_EQ(Sent(), R"(1 "kickoff")");
}

TEST_F(CommandTest, AnswersThatDoNotFitEndTheGame)
{
    const struct {
        const char* name;
        const char* reply;
        const char* error;
    } cases[] = {
        {"refused", R"({"batch_id":"batch_lazy","batch":[{"success":0}]})",
            "[Commands]Command 'testKick' failed"},
        {"another batch", R"({"batch_id":"other","batch":[{"success":1}]})",
            "the server answered the batch other"},
        {"too few", R"({"batch_id":"batch_lazy","batch":[]})", "the server answered 0 of 1"},
        {"too many", R"({"batch_id":"batch_lazy","batch":[{"success":1},{"success":1}]})",
            "the server answered 2 of 1"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        test::Start(*manager);
        Execute("pass", Instant);
        network.TakeMessages();
        network.Transport->Reply(std::string(R"({"result":)") + c.reply + "}");
        network.Frames(2);
        const std::vector<std::string> messages = network.TakeMessages();
        ASSERT_EQ(messages.size(), 3U);
        EXPECT_NE(messages[1].find(c.error), std::string::npos) << messages[1];
        EXPECT_TRUE(messages[2].starts_with("UncaughtException")) << messages[2];
        EXPECT_TRUE(manager->BatchIsCurrentlyExecuting());
        dynamic_cast<core::IInitializable&>(*manager).DeInitialize();
    }
}

TEST_F(CommandTest, OneThatFailsWithItsAnswerDoesNotStopTheOthers)
{
    test::Start(*manager);
    changes->Make(
        Kick{"stumble"}, IChanges::Send::WithTheOthers, [](auto&) { throw engine::NullReference(); });
    Execute("pass", Instant);
    Answer(R"([{"success":true},{"success":true}])");
    EXPECT_EQ(heard, std::vector<std::string>{"pass done "});
    EXPECT_FALSE(manager->BatchIsCurrentlyExecuting());
    EXPECT_EQ(network.Log.TakeErrors().size(), 1U);
}

TEST_F(CommandTest, HousekeepingMayBeRefused)
{
    test::Start(*manager);
    changes->Make(Kick{"mow"}, Instant, {}, LogRefusal);
    network.TakeMessages();
    Answer(R"([{"success":false}])");
    EXPECT_EQ(network.TakeMessages(), std::vector<std::string>{"connected"});
    EXPECT_FALSE(manager->BatchIsCurrentlyExecuting());

    changes->Make(Kick{.Name = "toss", .Draws = 1}, Instant, {}, LogRefusal);
    Answer(R"([{"success":false}])");
    EXPECT_EQ(network.TakeMessages().back(), "ForceRestart") << "the next random numbers would differ";
}

TEST_F(CommandTest, NothingIsLostWhenTheProgramEnds)
{
    test::Start(*manager);
    Execute("pass", Instant);
    Execute("shot");
    const auto starter = network.Services.GetService<core::ICoroutineStarter>();
    engine::RoutineHandle saving = starter->StartCoroutine(manager->SaveBeforeQuit());
    Answer(R"([{"success":true}])");
    EXPECT_EQ(Sent(), R"(2 "shot")") << "what waited goes as soon as it can";
    EXPECT_TRUE(saving.IsRunning());
    Answer(R"([{"success":true}])");
    EXPECT_FALSE(saving.IsRunning());

    network.Transport->Broken = true;
    Execute("corner", Instant);
    network.Frames(10);
    EXPECT_EQ(Sent(), R"(5 "corner")") << "given up after three tries";
    network.Transport->Broken = false;
    saving = starter->StartCoroutine(manager->SaveBeforeQuit());
    network.Frames(1);
    EXPECT_EQ(Sent(), R"(6 "corner")");
    Answer(R"([{"success":true}])");
    EXPECT_FALSE(saving.IsRunning());

    Execute("late");
    saving = starter->StartCoroutine(manager->SaveBeforeQuit());
    network.Frames(2, 1.4);
    EXPECT_TRUE(saving.IsRunning());
    network.Frames(1, 1.4);
    EXPECT_FALSE(saving.IsRunning()) << "a silent server does not keep the player";
}

TEST_F(CommandTest, WhoHasOnlySeenAHintLosesNothing)
{
    test::Start(*manager);
    changes->Make(Kick{"tip"}, Instant, {}, {}, IChanges::Kind::Hint);
    changes->Make(Kick{"tip"}, IChanges::Send::WithTheOthers, {}, {}, IChanges::Kind::Hint);
    EXPECT_FALSE(manager->HasUnsentChanges());
    Execute("pass");
    EXPECT_TRUE(manager->HasUnsentChanges());
    dynamic_cast<core::IInitializable&>(*manager).DeInitialize();
    EXPECT_TRUE(manager->HasUnsentChanges()) << "it was dropped";
}

}
}
