/*
 * Checks how Guard turns a throw into a log entry, and which handlers hear an entry: those of the
 * logging thread, and none for what is logged while a handler runs.
 */
#include "engine/base/Log.h"

#include "engine/base/Errors.h"

#include <gtest/gtest.h>

#include <thread>

namespace engine {

TEST(Log, AThrowEndsOnlyItsStepAndIsToldWithItsStack)
{
    std::vector<LogEntry> told;
    const Subscription token = OnLog().Subscribe([&](const LogEntry& entry) { told.push_back(entry); });

    EXPECT_TRUE(Guard([] {}));
    EXPECT_FALSE(Guard([] { throw ArgumentError("no such player"); }));
    EXPECT_FALSE(Guard([] { throw 7; }));

    ASSERT_EQ(told.size(), 2u);
    EXPECT_EQ(told[0].Kind, LogKind::Exception);
    EXPECT_EQ(told[0].Text, "engine::ArgumentError: no such player");
    EXPECT_NE(told[0].Stack.find("engine::Guard"), std::string::npos);
    // An int carries no message, so the name of its type is all the text there is.
    EXPECT_EQ(told[1].Text, "int");
}

TEST(Log, WhatAHandlerLogsOrThrowsIsWrittenButNotTold)
{
    int told = 0;
    // Logging from within the handler would call it again without end if such entries were told;
    // two entries give exactly two calls.
    const Subscription token = OnLog().Subscribe([&](const LogEntry&) {
        ++told;
        Log(LogKind::Error, "the report could not be sent");
        throw Error("and the handler gave up");
    });
    testing::internal::CaptureStderr();
    Log(LogKind::Warning, "first");
    Log(LogKind::Warning, "second"); // still told after the failure
    const std::string written = testing::internal::GetCapturedStderr();

    EXPECT_EQ(told, 2);
    EXPECT_NE(
        written.find("Warning: first\nError: the report could not be sent\nException: engine::Error: and"),
        std::string::npos)
        << written;
}

TEST(Log, EachThreadTellsItsOwnHandlers)
{
    int told = 0;
    const Subscription token = OnLog().Subscribe([&](const LogEntry&) { ++told; });
    // Joined before the check, so the entry has been logged by then.
    std::thread([] { Log(LogKind::Log, "from the server"); }).join();
    EXPECT_EQ(told, 0);
}

}
