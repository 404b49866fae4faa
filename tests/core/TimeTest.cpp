#include "core/DateUtils.h"
#include "core/Localization.h"
#include "engine/base/Clock.h"
#include "engine/base/Errors.h"
#include "engine/base/Json.h"
#include "model/core/EpochTime.h"
#include "support/Container.h"

#include <gtest/gtest.h>

namespace core {
namespace {

// Answers with the key and the tokens.
struct Echo final : ILocalization {
    std::string GetString(std::string_view key, const LocaTokens& tokens) override
    {
        std::string text(key);
        for (const LocaToken& token : tokens)
            text += " " + token.Value + token.Name[0];
        return text;
    }
    void GetStringLazyInit(std::function<void(const std::string&)>, std::string, LocaTokens) override { }
    bool HasKey(std::string_view) const override { return true; }
    int CurrentSize() const override { return 0; }
};

struct TimeTest : testing::Test {
    TimeTest()
    {
        services.RegisterInstance<ILocalization>(echo);
        At(1000);
    }
    ~TimeTest() override { DateUtils::ClientServerTimeDiff = {}; }

    void At(int64_t seconds)
    {
        clock.SetUnixSeconds(seconds);
        EpochTime::UpdateNow();
    }

    engine::ManualClock clock;
    engine::ClockScope scope{clock};
    Echo echo;
    test::Container services;
};

TEST_F(TimeTest, CurrentTimeStandsStillUntilItIsUpdated)
{
    EpochTime end = EpochTime::FromDelta(10);
    end.Add(0.9);
    clock.Advance(5);
    EXPECT_EQ(end.GetRemainingSeconds(), 10);
    EXPECT_EQ(EpochTime::FromDelta(0).ToLong(), 1005);
    EXPECT_EQ(EpochTime::NOW().ToLong(), 1000);

    At(1011);
    EXPECT_EQ(end.GetRemainingSeconds(), 0);
    EXPECT_TRUE(end.isPast());
    At(1000);
    EXPECT_TRUE(end.isPast()); // once past, always past
    end.Add(0.0);
    EXPECT_FALSE(end.isPast());

    EXPECT_FALSE(EpochTime());
    EXPECT_THROW(EpochTime().isPast(), engine::NullReference);
}

TEST_F(TimeTest, ServerTimesBecomeDeviceTimes)
{
    DateUtils::ClientServerTimeDiff = std::chrono::seconds(30);
    const struct {
        const char* json;
        int64_t epoch, date; // -1: none
    } cases[] = {{"1000", 1030, 1000}, {"\"1000\"", 1030, 1000}, {"0", 30, 0}, {"\"abc\"", -1, -1},
        {"true", -1, -1}, {"9223372036854775807", -1, -1}, {"12.5", -1, -1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.json);
        const auto epoch = engine::FromJson<EpochTime>(c.json);
        const auto date = engine::FromJson<DateTime>(c.json);
        EXPECT_EQ(epoch ? epoch.ToLong() : -1, c.epoch);
        EXPECT_EQ(date ? DateUtils::ToUnixTime(date) : -1, c.date);
        EXPECT_EQ(engine::ToJson(epoch), c.epoch < 0 ? "null" : std::to_string(c.epoch));
        const DeviceTimes own;
        EXPECT_EQ(engine::FromJson<EpochTime>(engine::ToJson(epoch)), epoch);
    }
}

TEST_F(TimeTest, SpansAreToldInWords)
{
    const struct {
        double seconds;
        ShowSeconds force;
        const char* text;
    } cases[] = {
        {0, ShowSeconds::Always, "0 s"},
        {0.2, ShowSeconds::BelowAnHour, "time_span_seconds 1s"},
        {59.2, ShowSeconds::BelowAnHour, "time_span_minutes_seconds 1m 00s"},
        {3600, ShowSeconds::BelowAnHour, "time_span_hours 1h"},
        {3600, ShowSeconds::Always, "time_span_hours_minutes_seconds 1h 00m 00s"},
        {3660, ShowSeconds::BelowAnHour, "time_span_hours_minutes 1h 01m"},
        {90061, ShowSeconds::BelowAnHour, "time_span_days_hours 1d 1h"},
        {90061, ShowSeconds::Always, "time_span_days_hours_minutes_seconds 1d 1h 1m 1s"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(DateUtils::timeSpanString(c.seconds, c.force), c.text) << c.seconds;
    EXPECT_EQ(DateUtils::timeString(3725, ShowHours::Yes), "01:02:05");
    EXPECT_EQ(DateUtils::timeString(3725, ShowHours::No), "02:05");
    EXPECT_EQ(DateUtils::timeString(0.4, ShowHours::No), "00:01");
}

TEST_F(TimeTest, HalfSecondsGoToTheEvenNeighbour)
{
    EXPECT_EQ(DateUtils::ToUnixTime({500}), 0);
    EXPECT_EQ(DateUtils::ToUnixTime({1500}), 2);
    EXPECT_EQ(DateUtils::GetRemainingSeconds(DateUtils::FromUnixTime(990)), -10);
    EXPECT_TRUE(DateUtils::DateEqualsToday(DateUtils::FromUnixTime(86399), CalendarDay::Utc));
    EXPECT_FALSE(DateUtils::DateEqualsToday(DateUtils::FromUnixTime(86400), CalendarDay::Utc));
}

}
}
