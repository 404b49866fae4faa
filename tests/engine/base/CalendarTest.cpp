#include "engine/base/Calendar.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>
#include <optional>

namespace engine {
namespace {

// The time zone of this machine while it lives. Written as a rule, so that no zone files are needed.
class ZoneScope {
public:
    explicit ZoneScope(const char* zone)
    {
        if (const char* before = std::getenv("TZ"))
            _before = before;
        Set(zone);
    }
    ~ZoneScope() { Set(_before ? _before->c_str() : nullptr); }

private:
    static void Set(const char* zone)
    {
        zone ? setenv("TZ", zone, 1) : unsetenv("TZ");
        tzset();
    }

    std::optional<std::string> _before;
};

constexpr const char* kBerlin = "CET-1CEST,M3.5.0,M10.5.0/3";
constexpr const char* kKolkata = "IST-5:30";
constexpr const char* kNewYork = "EST5EDT,M3.2.0,M11.1.0";
constexpr const char* kPattern = "yyyy-MM-dd HH:mm:ss";

}

TEST(Calendar, LocalTimeInSeveralZones)
{
    const struct {
        const char* zone;
        int64_t seconds;
        const char* local;
    } cases[] = {
        {"UTC0", 0, "1970-01-01 00:00:00"},
        {kNewYork, 0, "1969-12-31 19:00:00"},
        {kKolkata, 1709231400, "2024-03-01 00:00:00"}, // still the 29th in London
        {kBerlin, 1711846799, "2024-03-31 01:59:59"},
        {kBerlin, 1711846800, "2024-03-31 03:00:00"}, // summer time begins
        {kBerlin, 1730000000, "2024-10-27 04:33:20"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.local);
        const ZoneScope zone(c.zone);
        const CalendarTime local = ToLocal(c.seconds * 1000);
        EXPECT_EQ(FormatDate(local, kPattern), c.local);
        EXPECT_EQ(FromLocal(local), c.seconds * 1000);
    }
}

TEST(Calendar, UtcKnowsNoZone)
{
    const ZoneScope zone(kNewYork);
    const CalendarTime time = ToUtc(-1);
    EXPECT_EQ(FormatDate(time, kPattern), "1969-12-31 23:59:59");
    EXPECT_EQ(time.Millisecond, 999);
    EXPECT_EQ(time.Weekday, 3);
    EXPECT_EQ(FromUtc(time), -1);
    EXPECT_EQ(FromUtc({.Year = 2023, .Month = 2, .Day = 29}), FromUtc({.Year = 2023, .Month = 3, .Day = 1}));
}

TEST(Calendar, Patterns)
{
    const CalendarTime early{.Year = 2026, .Month = 3, .Day = 7, .Hour = 0, .Minute = 5, .Second = 9};
    const CalendarTime late{.Year = 2026, .Month = 12, .Day = 24, .Hour = 12, .Minute = 45, .Second = 30};
    const struct {
        const char *pattern, *early, *late;
    } cases[] = {
        {"dd.MM.yyyy HH:mm", "07.03.2026 00:05", "24.12.2026 12:45"},
        {"d/M/yy h:m:s tt", "7/3/26 12:5:9 AM", "24/12/26 12:45:30 PM"},
        {"ddMMyyyy_HHmmss_", "07032026_000509_", "24122026_124530_"},
        {"d 'de' M", "7 de 3", "24 de 12"},
        {"\u5e74yyyy 'open", "\u5e742026 open", "\u5e742026 open"},
        {"", "", ""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(FormatDate(early, c.pattern), c.early);
        EXPECT_EQ(FormatDate(late, c.pattern), c.late);
    }
}

}
