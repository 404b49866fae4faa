#pragma once

#include <functional>

// Makes filters that smooth a series of numbers: each call takes the next number and returns the smoothed
// one. Every filter has a state of its own, and so has a copy of it.
namespace geometry::Functor {

using Filter = std::function<float(float)>;

const Filter& Identity(); // one for all, as it has no state

// `alpha` is the weight of the new number, and `beta` that of the latest change in the trend.
Filter SimpleExponentialSmoothing(float alpha);
Filter DoubleExponentialSmoothing(float alpha, float beta, float startValue);
// In these two the trend acts fully at 0.5 and fades towards 0 and 1; in the second it fades faster.
Filter DoubleExponentialSmoothingUnitBounded(float alpha, float beta);
Filter DoubleExponentialSmoothingUnitGaussBounded(float alpha, float beta);

Filter SimpleMovingAverage(int period, float startValue); // The period must be 1 or more.
Filter Towards(float maxDelta, float startValue);

}
