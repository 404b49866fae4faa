#pragma once

#include "core/measuring/PeakMeter.h"
#include "engine/base/OrderedMap.h"

#include <optional>
#include <string>
#include <vector>

namespace core {

// Named timers that may overlap in any way, unlike the tags of the profiler. It reads engine::Clock.
class Timekeeper {
public:
    // In microseconds. The average rises from 0 towards the mean, over a few hundred samples.
    struct Record {
        std::string Tag;
        double Peak = 0, Average = 0;
    };

    void Begin(const std::string& tag); // A tag that is open begins anew.
    void End(const std::string& tag); // Throws when the tag is not open.
    void Reset(const std::string& tag) { _accus.Remove(tag); }
    void ResetAll() { _accus.clear(); }
    std::vector<Record> Records() const;

private:
    struct Accu : PeakMeter {
        double AverageSum = 0;
        std::optional<double> StartSeconds; // while it is open
    };

    engine::OrderedMap<std::string, Accu> _accus;
};

}
