/*
 * Follows errors from the logger to the three places where they show: requests to the server,
 * popups for the player and the message that ends the game. The fixture registers the reporting
 * service and the logger in a test network, whose transport keeps the requests and whose bus
 * carries the popups. The tests cover how long a report may be, how many errors a game survives,
 * which repeats are dropped and how reporting avoids reporting itself.
 */
#include "app/ErrorLogger.h"

#include "core/Logger.h"
#include "core/TerminateGameMessage.h"
#include "feedback/popups/PopupMessages.h"
#include "support/Network.h"
#include "support/OpenPopup.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace core {
namespace {

struct ErrorLoggerTest : testing::Test {
    ErrorLoggerTest()
    {
        // Both registrations must come before GetService, which builds the logger from them.
        network.Services.RegisterSingleton(net::MakeService<app::ErrorLoggerService>);
        network.Services.RegisterSingleton(app::MakeErrorLogger);
        logger = network.Services.GetService<IErrorLogger>();
    }

    test::Network network;
    Service<IErrorLogger> logger;
};

TEST_F(ErrorLoggerTest, AReportIsCutBetweenTwoLetters)
{
    // One byte short of 8 KB, so the two bytes of "ä" would straddle the limit. The whole letter
    // has to go, or the text would end in broken UTF-8.
    const std::string kept((8 << 10) - 1, 'x');
    logger->SendLogToServer(engine::LogKind::Log, kept + "ä" + std::string(300'000, 'y'));
    const auto sent = engine::FromJson<net::WebMessagePostData>(network.Transport->Newest().bytes);
    // Compared inside EXPECT_TRUE, so a failure does not print thousands of letters.
    EXPECT_TRUE(engine::FromJson<std::string>(sent.params.at(1).Text) == kept);
}

TEST_F(ErrorLoggerTest, FourthErrorEndsTheGame)
{
    std::vector<feedback::NotificationConfig> popups;
    const auto popup = network.Bus->Subscribe<feedback::ShowPopupMessage>(
        [&](auto& message) { popups.push_back(message.Config); });
    // Starts as true, so the false seen after the click can only come from the message.
    bool isShown = true;
    const auto end = network.Bus->Subscribe<core::TerminateGameMessage>(
        [&](auto& message) { isShown = message.ShowPopup; });
    // A missing asset is sent to the server but opens no popup and does not count towards the four
    // errors.
    logger->LogAssetLoadingError("icons", "404");
    EXPECT_TRUE(popups.empty());
    for (const char* text : {"a", "b", "c"})
        logger->LogError(engine::LogKind::Exception, text);
    EXPECT_EQ(popups.size(), 3U);
    EXPECT_FALSE(popups[0].Data->MayUseCloseButton);
    ASSERT_EQ(network.Transport->Requests.size(), 4U);
    EXPECT_EQ(network.Transport->Requests[0]->bytes,
        R"({"source":"Util","method":"throwException","params":["Log","failed to load asset: icons error: 404"],)"
        R"("id":1,"resend":false})");

    // Drops what was published so far, so that the next call returns only what the click causes.
    network.TakeMessages();
    test::OpenPopup open;
    popups[1].Buttons.at(0).OnClick(open);
    EXPECT_EQ(network.TakeMessages(), std::vector<std::string>{"UncaughtException: b"});
    EXPECT_FALSE(isShown);
    // The fourth error ends the game itself and asks for a popup with it, while the button ended
    // it without one. It sends no request: the four are the asset and a, b and c.
    logger->LogError(engine::LogKind::Error, "d");
    EXPECT_EQ(network.TakeMessages(), std::vector<std::string>{"UncaughtException: d"});
    EXPECT_TRUE(isShown);
    EXPECT_EQ(network.Transport->Requests.size(), 4U);
}

TEST_F(ErrorLoggerTest, APlayersGameWarnsOfWhatHandlersThrowAndReportsEachKindOnce)
{
    const engine::Subscription console = WriteFaultsToConsole();
    // The text changes with every throw, from "torn 1" to "torn 5", yet only the first is sent: a
    // number does not make a new kind of error.
    const auto torn = network.Bus->Subscribe<core::TerminateGameMessage>(
        [count = 0](auto&) mutable { throw engine::Error("torn " + std::to_string(++count)); });
    const auto worn =
        network.Bus->Subscribe<core::TerminateGameMessage>([](auto&) { throw engine::Error("worn"); });
    for (int i = 0; i < 5; ++i)
        network.Bus->Publish(core::TerminateGameMessage{this, core::TerminateError::ForceRestart});
    const auto& sent = network.Transport->Requests;
    ASSERT_EQ(sent.size(), 2U);
    EXPECT_NE(sent[0]->bytes.find("torn 1"), std::string::npos);
    EXPECT_NE(sent[1]->bytes.find("worn"), std::string::npos);
    // Two handlers throwing in five rounds make ten warnings, so dropping repeats affects the
    // requests and not the log.
    EXPECT_EQ(
        std::ranges::count(network.Log.Entries(), engine::LogKind::Warning, &engine::LogEntry::Kind), 10);
    EXPECT_EQ(network.Log.TakeErrors().size(), 10U);
}

TEST_F(ErrorLoggerTest, ErrorsOfReportingAreNotReported)
{
    // Closes a loop: an error is logged, the logger shows a popup, the popup's handler logs an
    // error, and that would reach the logger again. Without a stop in between this would never
    // end.
    const auto hook = engine::OnLog().Subscribe([&](const engine::LogEntry& entry) {
        if (entry.Kind == engine::LogKind::Error)
            logger->LogError(entry.Kind, entry.Text);
    });
    const auto failing = network.Bus->Subscribe<feedback::ShowPopupMessage>(
        [](auto&) { engine::Log(engine::LogKind::Error, "the popup fails"); });
    engine::Log(engine::LogKind::Error, "torn net");
    EXPECT_EQ(network.Transport->Requests.size(), 1U);
    EXPECT_EQ(network.Log.TakeErrors(), std::vector<std::string>{"torn net"});
}

}
}
