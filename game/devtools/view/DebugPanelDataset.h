#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace devtools {

// The record of one request. Times are milliseconds on the panel's clock, and 0 until they are stamped.
struct DebugPanelDataset {
    static constexpr size_t DetailSplitLenght = 5000; // the most characters in a block of the details

    int Id = 0;
    std::string Request{}, Response{};
    int64_t initTime = 0, Senttime = 0, ResposeTime = 0, ParseStartTime = 0, ParseEndTime = 0;

    int64_t TotalRequestTime() const { return ParseEndTime - initTime; }
    int64_t ProcessTime() const { return ParseEndTime - Senttime; }
    int64_t WaitTimeSpan() const { return Senttime - initTime; }
    int64_t SendTimeSpan() const { return ResposeTime - Senttime; }
    int64_t ParseTimeSpan() const { return ParseEndTime - ParseStartTime; }

    // Returns the beginning of the request, for a row. A batch is known by its first command.
    std::string RowText() const;
    // These return texts with markup, for labels.
    std::string RowTimes() const;
    std::vector<std::string> DetailBlocks() const;
};

enum class Ground { Dark, Light };

// Returns the text in green up to `good`, in yellow up to `bearable`, and in red above that. On a light
// ground the tones are darker.
std::string Rated(
    const std::string& text, double value, double good, double bearable, Ground ground = Ground::Dark);
inline std::string RatedByTime(const std::string& text, double milliseconds, Ground ground = Ground::Dark)
{
    return Rated(text, milliseconds, 250, 1000, ground);
}

}
