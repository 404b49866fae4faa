#include "geometry/Functor.h"

#include "geometry/CgMath.h"

#include <vector>

namespace geometry::Functor {
namespace {

// `fade` returns how much of the trend acts at the smoothed value s.
template <class Fade>
Filter WithTrend(float alpha, float beta, float startValue, Fade fade)
{
    return [=, s = startValue, trend = 0.0f](float x) mutable {
        const float next = alpha * x + (1 - alpha) * (s + fade(s, trend));
        trend = beta * (next - s) + (1 - beta) * trend;
        return s = next;
    };
}

float Arch(float s) { return std::abs(s) * 4 * (1 - std::abs(s)); }

}

const Filter& Identity()
{
    static const Filter identity = [](float x) { return x; };
    return identity;
}

Filter SimpleExponentialSmoothing(float alpha)
{
    return [alpha, s = 0.0f](float x) mutable { return s = alpha * x + (1 - alpha) * s; };
}

Filter DoubleExponentialSmoothing(float alpha, float beta, float startValue)
{
    return WithTrend(alpha, beta, startValue, [](float, float trend) { return trend; });
}

Filter DoubleExponentialSmoothingUnitBounded(float alpha, float beta)
{
    return WithTrend(alpha, beta, 0, [](float s, float trend) { return trend * Arch(s); });
}

Filter DoubleExponentialSmoothingUnitGaussBounded(float alpha, float beta)
{
    return WithTrend(alpha, beta, 0, [](float s, float trend) { return Arch(s) * (trend * Arch(s)); });
}

Filter SimpleMovingAverage(int period, float startValue)
{
    if (period < 1)
        throw engine::ArgumentError("an average needs at least one value");
    const auto count = static_cast<float>(period);
    return [count, window = std::vector<float>(static_cast<size_t>(period), startValue), index = size_t{0},
               sum = count * startValue](float x) mutable {
        sum = sum - window[index] + x;
        window[index] = x;
        index = (index + 1) % window.size();
        return sum / count;
    };
}

Filter Towards(float maxDelta, float startValue)
{
    return [maxDelta, value = startValue](
               float x) mutable { return value += CgMath::Clamp(x - value, -maxDelta, maxDelta); };
}

}
