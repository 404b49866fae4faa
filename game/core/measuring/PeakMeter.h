#pragma once

#include <algorithm>
#include <cstdint>

namespace core {

constexpr int AVG_SAMPLE_COUNT = 100; // Averages are taken over about so many of the latest samples.

// Remembers the latest outlier of a series. A value is one when it exceeds a threshold, which starts at twice
// the peak and shrinks with every sample.
struct PeakMeter {
    double Peak = 0;
    double PeakTreshold = 0;

    void Add(double value)
    {
        if (value > PeakTreshold) {
            Peak = value;
            PeakTreshold = 2 * value;
        }
        PeakTreshold *= 0.95f;
    }
};

// The last value of a series, its peak and its average. The owner counts `Frames` up before each sample.
struct SeriesMeter : PeakMeter {
    double Last = 0;
    double AverageSum = 0;
    int64_t Frames = 0;

    void Add(double value)
    {
        PeakMeter::Add(value);
        Last = value;
        if (Frames > AVG_SAMPLE_COUNT)
            AverageSum *= AVG_SAMPLE_COUNT / (AVG_SAMPLE_COUNT + 1.0);
        AverageSum += value;
    }

    double Average() const
    {
        return Frames == 0 ? 0
                           : AverageSum / static_cast<double>(std::min<int64_t>(Frames, AVG_SAMPLE_COUNT));
    }
};

}
