#pragma once

#include "model/core/DateTime.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace core {

enum class ShowHours { No, Yes };
enum class ShowSeconds { BelowAnHour, Always };

// The clocks, and times as texts for the player.
class DateUtils : public Clocks {
public:
    static std::string DateString(DateTime time); // date and time
    static std::string DateOnlyString(DateTime time);
    static std::string MessageDateString(DateTime time); // day, month and time
    static std::string formatDate(DateTime time, std::string_view pattern); // "dd.MM.yyyy HH:mm"

    // Returns "01:02:05", or "02:05" for the same without hours.
    static std::string timeString(double seconds, ShowHours showHours);
    // Returns "2 h 05 min" in the player's language.
    static std::string timeSpanString(double seconds, ShowSeconds forceSec = ShowSeconds::BelowAnHour);
    static std::string twoDigits(int64_t number);
};

}
