#include "net/AbstractCommand.h"

#include "app/ApplicationMessages.h"
#include "core/Initializer.h"
#include "net/BatchManager.h"
#include "support/Network.h"
#include "support/Services.h"

#include <gtest/gtest.h>

namespace net {
namespace {

std::vector<std::string> heard;

// Base is AbstractCommand or HousekeepingCommand.
template <class Base>
class Kick : public Base {
public:
    explicit Kick(std::string name, AbstractCommand::BatchType type = AbstractCommand::BatchType::Lazy,
        std::function<void()> effect = {})
        : Base(type)
        , _name(std::move(name))
        , _effect(std::move(effect))
    {
    }
    std::string CommandName() const override { return _name; }

private:
    void ExecuteCommand() override
    {
        if (_effect)
            _effect();
    }
    void AddTransferData(net::TransferData& data) override { data.Add("power", 3); }
    void ActionDone(const ExecutionBatchResult& result) override
    {
        heard.push_back(_name + " done " + result.data.Text);
    }

    std::string _name;
    std::function<void()> _effect;
};

struct CommandTest : testing::Test {
    CommandTest()
    {
        heard.clear();
        network.Services.RegisterSingleton(MakeBatchService);
        network.Services.RegisterSingleton(MakeBatchManager);
        manager = network.Services.GetService<IBatchManager>();
    }

    template <class... Arguments>
    static void Execute(Arguments&&... arguments)
    {
        engine::MakeRef<Kick<AbstractCommand>>(std::forward<Arguments>(arguments)...)->Execute();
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
            EXPECT_EQ(entry.size(), 2U) << "incomplete: " << envelope.params[0].Text;
            names += " " + entry.Find("command_name")->Text;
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
    const AbstractCommand::BatchType Instant = AbstractCommand::BatchType::Instant;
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
        R"({"source":"commands","method":"executeBatch","params":[[{"command_name":"kickoff","power":3},)"
        R"({"command_name":"pass","power":3}],"batch_lazy"],"id":1,"resend":false})");

    Execute("shot", Instant);
    EXPECT_EQ(Sent(), R"(1 "kickoff" "pass")") << "one batch at a time";
    Answer(R"([{"success":true,"data":{"goal":1}},{"success":"1"}])");
    EXPECT_EQ(heard, (std::vector<std::string>{R"(kickoff done {"goal":1})", "pass done "}));
    network.Bus->Publish(app::GamePausedMessage{this});
    EXPECT_EQ(Sent(), R"(2 "shot")");
}

TEST_F(CommandTest, NestedOnesAreSentCompleteAndInOrder)
{
    test::Start(*manager);
    Execute("pass", AbstractCommand::BatchType::Lazy, [&] {
        Execute("header", Instant);
        manager->ExecuteLazyBatchNow();
        EXPECT_EQ(Sent(), "0");
    });
    EXPECT_EQ(Sent(), R"(1 "pass" "header")");
}

TEST_F(CommandTest, OneThatFailsHereIsNotSent)
{
    test::Start(*manager);
    EXPECT_THROW(Execute("foul", Instant,
                     [&] {
                         Execute("whistle", Instant);
                         throw engine::Error("red card");
                     }),
        engine::Error);
    EXPECT_EQ(Sent(), R"(1 "whistle")");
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
            "[Commands]Command 'pass' failed"},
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
    class Stumble final : public Kick<AbstractCommand> {
        using Kick::Kick;
        void ActionDone(const ExecutionBatchResult&) override { throw engine::NullReference(); }
    };
    engine::MakeRef<Stumble>("stumble")->Execute();
    Execute("pass", Instant);
    Answer(R"([{"success":true},{"success":true}])");
    EXPECT_EQ(heard, std::vector<std::string>{"pass done "});
    EXPECT_FALSE(manager->BatchIsCurrentlyExecuting());
    EXPECT_EQ(network.Log.TakeErrors().size(), 1U);
}

TEST_F(CommandTest, HousekeepingMayBeRefused)
{
    test::Start(*manager);
    engine::MakeRef<Kick<HousekeepingCommand>>("mow", Instant)->Execute();
    network.TakeMessages();
    Answer(R"([{"success":false}])");
    EXPECT_EQ(network.TakeMessages(), std::vector<std::string>{"connected"});
    EXPECT_FALSE(manager->BatchIsCurrentlyExecuting());
}

TEST_F(CommandTest, NothingIsLostWhenTheProgramEnds)
{
    test::Start(*manager);
    Execute("pass", Instant);
    Execute("shot");
    const auto starter = network.Services.GetService<app::ICoroutineStarter>();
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

}
}
