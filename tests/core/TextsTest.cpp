#include "core/EnumConverter.h"
#include "core/ExceptionExtensions.h"
#include "core/Localization.h"
#include "core/Logger.h"
#include "core/StringUtils.h"
#include "core/TextUtils.h"
#include "engine/base/Clock.h"
#include "model/core/EncodingUtils.h"
#include "support/Container.h"

#include <gtest/gtest.h>

#include <thread>

namespace core {

NAMED_ENUM(Purse, None, Premium = 4, Soft = 8)

TEST(EnumConverter, TakesWhatTheServerMayWrite)
{
    std::string logged;
    const auto log =
        Logger::LoggingMessage().Subscribe([&](const std::string& text, LogLevel) { logged = text; });
    const struct {
        const char* text;
        int value;
        const char* logged;
    } cases[] = {
        {"premium", 4, ""},
        {"4", 4, ""},
        {"Premium, soft", 12, ""},
        {"12", 0, "[Error:r]12 is not an underlying value of the Purse enumeration."},
        {"42", 0, "[Error:r]42 is not an underlying value of the Purse enumeration."},
        {"gold", 0, "[Error:r]gold is not a member of the Purse enumeration."},
        {"", 0, "[Error:r] is not a member of the Purse enumeration."},
    };
    for (const auto& c : cases) {
        logged.clear();
        EXPECT_EQ(static_cast<int>(EnumConverter<Purse>::Convert(c.text)), c.value) << c.text;
        EXPECT_EQ(logged, c.logged);
    }
}

TEST(StringUtils, AmountsAreGrouped)
{
    struct Point final : ILocalization {
        std::string GetString(std::string_view, const LocaTokens&) override { return "."; }
        void GetStringLazyInit(std::function<void(const std::string&)>, std::string, LocaTokens) override { }
        bool HasKey(std::string_view) const override { return true; }
        int CurrentSize() const override { return 0; }
    } point;
    test::Container services;
    services.RegisterInstance<ILocalization>(point);

    const std::pair<float, const char*> cases[] = {{0, "0"}, {0.5f, "0.5"}, {12.1f, "12.1"}, {999, "999"},
        {1000, "1.000"}, {1234.56f, "1.234.56"}, {1234567, "1.234.567"}, {-4096e6f, "-4.096.000.000"},
        {-123, "-123"}};
    for (const auto& [value, text] : cases)
        EXPECT_EQ(StringUtils::FormatNumber(value), text);
    EXPECT_EQ(StringUtils::FormatNumber(16'777'217), "16.777.217"); // No float holds it.
}

TEST(StringUtils, OnlyKnownTagsLeaveATrace)
{
    EXPECT_EQ(HtmlMarkupStringParser::ReplaceHtmlInText("a<br/><b>b</b><u>c</u> 1 < 2 <<p>d> <^_^>"),
        "a\n[FF0000]b[-]c 1 < 2 <d> <^_^>");
}

TEST(TextUtils, OnlyTheFirstOccurrenceIsReplaced)
{
    EXPECT_EQ(TextUtils::ReplaceFirst("a pass, a pass", "pass", "shot"), "a shot, a pass");
    EXPECT_EQ(TextUtils::ReplaceFirst("a pass", "Pass", "shot"), "a pass");
}

TEST(Logger, SamplesReachTheirOwnHandlersAndNotTheLog)
{
    std::string heard;
    const auto hear = [&](const char* what) {
        return [&heard, what](const std::string& name, LogLevel) { heard += what + name + " "; };
    };
    const engine::Subscription tokens[] = {Logger::BeginSampleHandler().Subscribe(hear("begin:")),
        Logger::EndSampleHandler().Subscribe(hear("end:")), Logger::LoggingMessage().Subscribe(hear("log:"))};
    Logger::BeginSample("paths");
    Logger::EndSample();
    EXPECT_EQ(heard, "begin:paths end: ");
}

TEST(Logger, TheFirstTimeLogOfAThreadIsNotNegative)
{
    std::string logged;
    std::thread([&] {
        const auto token =
            Logger::LoggingMessage().Subscribe([&](const std::string& text, LogLevel) { logged = text; });
        Logger::TimeLog("kick-off");
    }).join();
    EXPECT_TRUE(logged.starts_with("kick-off took ")) << logged;
    EXPECT_EQ(logged.find(" -"), std::string::npos) << logged;
}

TEST(Logger, AResetConcernsTheMillisecondsAlone)
{
    engine::ManualClock clock;
    const engine::ClockScope scope(clock);
    Logger::TimeLog("warm-up");
    std::string logged;
    const auto log =
        Logger::LoggingMessage().Subscribe([&](const std::string& text, LogLevel) { logged += text + "\n"; });
    clock.Advance(1);
    Logger::ResetTime();
    clock.Advance(0.5);
    Logger::TimeLog("goal");
    Logger::TimeLog("cheers");
    EXPECT_EQ(logged, "goal took 500ms ; 1500000000 Ticks\ncheers took 0ms ; 0 Ticks\n");
}

TEST(EncodingUtils, DigestsAreThoseOfTheAsciiText)
{
    EXPECT_EQ(EncodingUtils::GetMd5Sum("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(EncodingUtils::GetMd5Sum("\u00e4bc\U0001F600"), EncodingUtils::GetMd5Sum("?bc??"));
    const std::string device = EncodingUtils::GetUniqueDeviceIdentifier();
    EXPECT_EQ(device.size(), 128u);
    EXPECT_EQ(device, EncodingUtils::GetUniqueDeviceIdentifier());
}

TEST(ExceptionExtensions, CausesStandOneTabDeeper)
{
    try {
        try {
            throw std::runtime_error("no grass");
        } catch (...) {
            std::throw_with_nested(std::runtime_error("no match"));
        }
    } catch (const std::exception& error) {
        const std::string text = GetFormatted(error);
        EXPECT_TRUE(text.starts_with("no match\n")) << text;
        EXPECT_TRUE(text.ends_with("\n\tno grass\n")) << text;
    }
}

}
