#include "model/online/RatingRules.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace online {
namespace {

constexpr double kScale = 173.7178; // rating points to one unit of the method
constexpr double kTau = 0.5;
constexpr double kLeastChance = 1e-6; // keeps the variance finite, however far two ratings are apart
constexpr double kLeastVolatility = 1e-6;
constexpr int kHalvings = 60;

double Square(double value) { return value * value; }

// Finds by halving the volatility at which the method's equation is zero.
double NewVolatility(double volatility, double deviation, double variance, double improvement)
{
    const double before = std::log(Square(std::max(volatility, kLeastVolatility)));
    const double spread = Square(deviation) + variance;
    const double surprise = Square(improvement) - spread;
    const auto equation = [&](double x) {
        return std::exp(x) * (surprise - std::exp(x)) / (2 * Square(spread + std::exp(x)))
            - (x - before) / Square(kTau);
    };
    double low = before - kTau;
    double high = surprise > 0 ? std::max(before, std::log(surprise)) : before;
    for (int i = 0; i < kHalvings; ++i) {
        const double middle = (low + high) / 2;
        (equation(middle) > 0 ? low : high) = middle;
    }
    return std::exp(low / 2);
}

}

match_flow::VOEloChange RatingChange(
    const match_flow::VOEloChange& own, const match_flow::VOEloChange& opponent, double score)
{
    const double deviation = own.RatingDeviation / kScale;
    const double weight = 1 / std::sqrt(1 + 3 * Square(opponent.RatingDeviation / kScale / std::numbers::pi));
    const double expected = std::clamp(1 / (1 + std::exp(-weight * (own.Rating - opponent.Rating) / kScale)),
        kLeastChance, 1 - kLeastChance);
    const double variance = 1 / (Square(weight) * expected * (1 - expected));
    const double gain = weight * (score - expected);

    const double volatility = NewVolatility(own.RatingVolatility, deviation, variance, variance * gain);
    const double newDeviation = 1 / std::sqrt(1 / (Square(deviation) + Square(volatility)) + 1 / variance);
    return {
        .Rating = static_cast<float>(kScale * Square(newDeviation) * gain),
        .RatingVolatility = static_cast<float>(volatility - own.RatingVolatility),
        .RatingDeviation = static_cast<float>(kScale * (newDeviation - deviation)),
    };
}

}
