#pragma once

#include <algorithm>
#include <chrono>

// Returns the microseconds that the work takes, from the fastest of several runs.
template <class Work>
double FastestRun(Work work, int runs = 9)
{
    std::chrono::duration<double, std::micro> fastest = std::chrono::hours(1);
    for (int run = 0; run < runs; ++run) {
        const auto start = std::chrono::steady_clock::now();
        work();
        fastest = std::min<decltype(fastest)>(fastest, std::chrono::steady_clock::now() - start);
    }
    return fastest.count();
}
