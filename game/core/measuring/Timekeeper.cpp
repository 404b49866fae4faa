/*
 * Measures named intervals: Begin stores a start time, and End turns it into a sample and clears
 * it, so each End needs a Begin of its own.
 */
#include "core/measuring/Timekeeper.h"

#include "engine/base/Clock.h"
#include "engine/base/Errors.h"

namespace core {

void Timekeeper::Begin(const std::string& tag)
{
    _accus[tag].StartSeconds = engine::Clock::Current().Seconds();
}

void Timekeeper::End(const std::string& tag)
{
    Accu* const accu = _accus.Find(tag);
    if (!accu || !accu->StartSeconds)
        throw engine::ArgumentError("the timer " + tag + " was not begun");
    const double microseconds = (engine::Clock::Current().Seconds() - *accu->StartSeconds) * 1e6;
    accu->StartSeconds.reset();
    accu->Add(microseconds);
    // For a constant sample the sum approaches 100 times its value, which Records divides by 100.
    // A first sample of 500 therefore shows an average of 5.
    accu->AverageSum = microseconds + accu->AverageSum * 0.99f;
}

std::vector<Timekeeper::Record> Timekeeper::Records() const
{
    std::vector<Record> records;
    for (const auto& [tag, accu] : _accus)
        records.push_back({tag, accu.Peak, accu.AverageSum / AVG_SAMPLE_COUNT});
    return records;
}

}
