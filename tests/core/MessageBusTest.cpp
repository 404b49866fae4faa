/*
 * Pins down how the message bus delivers: in order of subscription, on the publisher's thread or
 * another one, and by the type named when publishing. The fixture's Listen adds named listeners,
 * and Blow publishes one Whistle and returns the names in the order they heard it. The remaining
 * tests cover what may go wrong around a delivery: listeners that come and go, handlers that
 * throw, tokens, handlers or filters whose lifetime ends early, and threads. A subscription lasts
 * as long as its token, so each test keeps its tokens in a variable or in the fixture.
 */
#include "core/MessageBus.h"

#include "core/Logger.h"
#include "model/core/CancellableGenericMessage.h"

#include <gtest/gtest.h>

#include <atomic>
#include <future>
#include <thread>

namespace core {
namespace {

struct Whistle : MessageBase { };
struct Card : MessageBase {
    int Minute;
};
// Channel fixes the type under which a message travels. ShowWarning inherits it and so reaches the
// listeners of ShowPopup.
struct ShowPopup : MessageBase {
    using Channel = ShowPopup;
    std::string Text;
};
struct ShowWarning : ShowPopup { };

struct MessageBusTest : testing::Test {
    // A listener that writes down its name and then does something.
    void Listen(
        const std::string& name, std::function<void()> act = [] {})
    {
        tokens.push_back(bus.Subscribe<Whistle>([this, name, act](auto&) {
            heard += name;
            act();
        }));
    }
    // If Publish throws, nothing is returned, but heard still holds the names up to that point.
    std::string Blow()
    {
        heard.clear();
        bus.Publish(Whistle{this});
        return heard;
    }

    MessageBus bus;
    std::vector<engine::Subscription> tokens;
    std::string heard;
};

TEST_F(MessageBusTest, ListenersMayChangeTheListWhileItIsWalked)
{
    Listen("a", [&] {
        // The new "d" joins after the round has begun and is first heard in the next one. "b" is
        // ended before its turn and is skipped at once, so the rounds give "ac" and "cd".
        if (tokens.size() < 4)
            Listen("d");
        tokens[0].End(); // itself
        tokens[1].End(); // one to come
    });
    Listen("b");
    Listen("c");
    EXPECT_EQ(Blow(), "ac");
    EXPECT_EQ(Blow(), "cd");
    // Destroying the tokens ends their subscriptions.
    tokens.clear();
    EXPECT_EQ(Blow(), "");
}

TEST_F(MessageBusTest, NestedMessageIsDeliveredFirst)
{
    const auto card = bus.Subscribe<Card>([&](auto& message) { heard += std::to_string(message.Minute); });
    // The nested Publish returns only after its own listeners have run, so 90 stands between a and
    // b.
    Listen("a", [&] { bus.Publish(Card{this, 90}); });
    Listen("b");
    EXPECT_EQ(Blow(), "a90b");
}

TEST_F(MessageBusTest, OnlyAnEmptyReferenceStopsTheDelivery)
{
    std::string logged;
    const auto log = Logger::LoggingMessage().Subscribe([&](const std::string& text, LogLevel level) {
        logged = text;
        EXPECT_EQ(level, LogLevel::Error);
    });
    // An ordinary exception is logged and the round goes on to "b".
    Listen("a", [] { throw std::runtime_error("torn net"); });
    Listen("b");
    EXPECT_EQ(Blow(), "ab");
    EXPECT_TRUE(logged.starts_with("[Exception:r]Exception in MessageBus.PublishInternal: ")) << logged;
    EXPECT_TRUE(logged.find("torn net") != std::string::npos) << logged;

    const Service<IMessageBus> nobody;
    // Using an empty service throws NullReference, which passes through Publish to the caller, so
    // "d" is not reached. "a" throws again in this round and is logged as before.
    Listen("c", [&] { nobody->Publish(Whistle{this}); });
    Listen("d");
    EXPECT_THROW(Blow(), engine::NullReference);
    EXPECT_EQ(heard, "abc");
}

TEST_F(MessageBusTest, DeliversByTheTypeNamedWhenPublishing)
{
    const auto popup = bus.Subscribe<ShowPopup>([&](auto& message) { heard += message.Text; });
    const auto plain = bus.Subscribe<MessageBase>([&](auto&) { heard += "base"; });
    const auto late =
        bus.Subscribe<Card>([&](auto&) { heard += "late"; }, [](auto& card) { return card.Minute > 80; });
    // The card of minute 12 is turned down by the filter of "late". The listener of MessageBase
    // hears neither message, as a base type does not collect its derived ones.
    bus.Publish(ShowWarning{{this, "warning"}});
    bus.Publish(Card{this, 12});
    EXPECT_EQ(heard, "warning");
    // Naming the type in the call overrides the type of the argument, so this card reaches the
    // listeners of MessageBase and not those of Card.
    bus.Publish<MessageBase>(Card{this, 12});
    EXPECT_EQ(heard, "warningbase");
}

TEST_F(MessageBusTest, SenderIsKnownByAnyOfItsInterfaces)
{
    struct ICoach {
        virtual ~ICoach() = default;
        int age = 50;
    };
    struct Club : IService, ICoach {
    } club, rival;
    // As a second base, ICoach may lie at another address inside the object than the club itself,
    // so IsFrom cannot simply compare the pointers as given.
    const ICoach& coach = club;
    const Whistle message{&coach};
    EXPECT_TRUE(message.IsFrom(club));
    EXPECT_FALSE(message.IsFrom(rival));
    EXPECT_THROW(Whistle{static_cast<Club*>(nullptr)}, engine::ArgumentError);
}

TEST_F(MessageBusTest, TokenMayOutliveTheBus)
{
    engine::Subscription token;
    {
        MessageBus brief;
        token = brief.Subscribe<Whistle>([](auto&) {});
    }
    // The bus is already gone here, so End must not reach into it.
    token.End();
}

TEST_F(MessageBusTest, AWeakSubscriptionEndsWithItsHandlerOrItsFilter)
{
    struct Referee : ISubscriber<Card> {
        void Invoke(const Card& card) override { *Book += std::to_string(card.Minute) + " "; }
        std::string* Book = nullptr;
    };
    auto referee = std::make_shared<Referee>();
    referee->Book = &heard;
    auto isLate =
        std::make_shared<std::function<bool(const Card&)>>([](auto& card) { return card.Minute > 80; });
    // The bus must not own the referee or the filter. If it did, the resets below would end
    // nothing.
    const auto all = bus.Subscribe<Card>(std::weak_ptr(referee));
    const auto late = bus.Subscribe<Card>(std::weak_ptr(referee), std::weak_ptr(isLate));
    bus.Publish(Card{this, 12});
    bus.Publish(Card{this, 85});
    // Minute 12 passes only the unfiltered subscription, minute 85 passes both.
    EXPECT_EQ(heard, "12 85 85 ");
    // Losing the filter ends the subscription; it does not turn into one that accepts everything.
    // So 86 is written once.
    isLate.reset();
    bus.Publish(Card{this, 86});
    referee.reset();
    bus.Publish(Card{this, 87});
    EXPECT_EQ(heard, "12 85 85 86 ");
}

TEST_F(MessageBusTest, AProxyDecidesWhatAHandlerGets)
{
    struct HalfTime : IMessageProxy {
        // The proxy gets the message in place of the handler, which hears it only if the proxy
        // passes it on.
        void Deliver(const MessageBase& message, IMessageSubscription& subscription) override
        {
            if (IsOver)
                subscription.Deliver(message);
        }
        bool IsOver = false;
    };
    const auto halfTime = std::make_shared<HalfTime>();
    const auto card = bus.Subscribe<Card>(
        [&](auto& message) { heard += std::to_string(message.Minute); }, AcceptsAll{}, halfTime);
    bus.Publish(Card{this, 45});
    halfTime->IsOver = true;
    // The card of minute 45 was dropped, not stored: opening the proxy does not bring it back.
    bus.Publish(Card{this, 46});
    EXPECT_EQ(heard, "46");
}

TEST_F(MessageBusTest, PublishesOnAnotherThreadAndHandsOverWhatWasThrown)
{
    std::thread::id thread;
    // A promise can be set only once, so each call has its own.
    std::promise<std::exception_ptr> first, second;
    tokens.push_back(bus.Subscribe<Card>([&](auto& card) {
        thread = std::this_thread::get_id();
        if (card.Minute > 90)
            throw engine::NullReference();
    }));
    bus.PublishAsync(Card{this, 90}, [&](const std::exception_ptr& failure) { first.set_value(failure); });
    // Waiting here also makes it safe to read thread, which the other thread wrote before the
    // promise was set.
    EXPECT_EQ(first.get_future().get(), nullptr);
    EXPECT_NE(thread, std::this_thread::get_id());
    // NullReference would leave a plain Publish. Here there is no caller to catch it, so it
    // arrives as the argument of the callback.
    bus.PublishAsync(Card{this, 91}, [&](const std::exception_ptr& failure) { second.set_value(failure); });
    EXPECT_THROW(std::rethrow_exception(second.get_future().get()), engine::NullReference);
}

TEST_F(MessageBusTest, TwoThreadsMayPublishOnOthersAtOnce)
{
    // Atomic, because handlers may run on several threads at the same time.
    std::atomic<int> delivered = 0;
    {
        MessageBus busy; // It waits for its threads at the end.
        tokens.push_back(busy.Subscribe<Card>([&](auto&) { ++delivered; }));
        const auto publish = [&] {
            for (int minute = 0; minute < 200; ++minute)
                busy.PublishAsync(Card{this, minute});
        };
        std::thread other(publish);
        publish();
        // The helper thread uses busy and must be finished before the bus is destroyed.
        other.join();
    }
    // Two publishers with 200 cards each. The count is final only because the scope above has
    // ended.
    EXPECT_EQ(delivered, 400);
}

TEST_F(MessageBusTest, AnAbsentHandlerOrFilterIsRefusedAtOnce)
{
    using Handler = std::function<void(const Card&)>;
    using Filter = std::function<bool(const Card&)>;
    // Returns the text of the refusal, which names the bad argument, or "none". No message is
    // published, so the refusal has to come from Subscribe itself.
    const auto refusal = [&](const auto& handler, const auto& filter) -> std::string {
        try {
            tokens.push_back(bus.Subscribe<Card>(handler, filter));
        } catch (const engine::ArgumentError& error) {
            return error.what();
        }
        return "none";
    };
    const Handler handler = [](auto&) {};
    const Filter filter = [](auto&) { return true; };
    EXPECT_EQ(refusal(handler, filter), "none");
    // With both missing, the handler is named first.
    EXPECT_EQ(refusal(Handler(), Filter()), "deliveryAction");
    EXPECT_EQ(refusal(std::weak_ptr<Handler>(), filter), "deliveryAction");
    EXPECT_EQ(refusal(handler, Filter()), "messageFilter");
}

TEST_F(MessageBusTest, ListsWhoListens)
{
    Listen("a");
    Listen("b");
    const std::string log = bus.GetSubscrtiptionLog();
    EXPECT_NE(log.find("Whistle: 2\n\t"), std::string::npos) << log;
    EXPECT_NE(log.find("MessageBusTest"), std::string::npos) << log;
}

TEST_F(MessageBusTest, AListenerCanCallOffACancellableMessage)
{
    using Offer = CancellableGenericMessage<int>;
    tokens.push_back(bus.Subscribe<Offer>([](const Offer& offer) { offer.Cancel(); }));
    // Cancel runs the callback given to the message, so the publisher learns of it. An offer
    // without a callback cannot be built.
    bus.Publish(Offer(this, 3, [&] { heard = "off"; }));
    EXPECT_EQ(heard, "off");
    EXPECT_THROW(Offer(this, 3, {}), engine::ArgumentError);
}

}
}
