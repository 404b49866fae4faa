/*
 * Turns the elapsed part of a movement's time into the part of its way that is done. Eased answers
 * None, Linear and Punch itself and splits the other values by arithmetic into a family and one of
 * four variants. The variants are put together from the family's In curve and its mirror image
 * Out. This needs Family and Ease to list the families in the same order, four entries to each.
 */
#include "engine/movement/Ease.h"

#include <cmath>
#include <numbers>

namespace engine {
namespace {

using std::numbers::pi;

// The families in the order in which Ease lists them.
enum class Family { Expo, Circ, Quad, Sine, Cubic, Quart, Quint, Elastic, Bounce, Back };

// Swings and overshoots are wider in a movement that has them at both ends.
enum class Ends { One, Both };

double Fall(double t)
{
    // Four parabolas that meet at height 1; between those landings the curve dips to 0.75, 0.9375
    // and 0.984375.
    if (t < 1 / 2.75)
        return 7.5625 * t * t;
    if (t < 2 / 2.75)
        return 7.5625 * (t - 1.5 / 2.75) * (t - 1.5 / 2.75) + 0.75;
    if (t < 2.5 / 2.75)
        return 7.5625 * (t - 2.25 / 2.75) * (t - 2.25 / 2.75) + 0.9375;
    return 7.5625 * (t - 2.625 / 2.75) * (t - 2.625 / 2.75) + 0.984375;
}

double In(Family family, double t, Ends ends)
{
    switch (family) {
    case Family::Expo:
        return t == 0 ? 0 : std::exp2(10 * (t - 1));
    case Family::Circ:
        return 1 - std::sqrt(1 - t * t);
    case Family::Quad:
        return t * t;
    case Family::Sine:
        return 1 - std::cos(t * pi / 2);
    case Family::Cubic:
        return t * t * t;
    case Family::Quart:
        return t * t * t * t;
    case Family::Quint:
        return t * t * t * t * t;
    case Family::Elastic: {
        const double period = ends == Ends::Both ? 0.45 : 0.3;
        return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * pi / period);
    }
    case Family::Bounce:
        return 1 - Fall(1 - t);
    case Family::Back: {
        const double overshoot = ends == Ends::Both ? 1.70158 * 1.525 : 1.70158;
        return t * t * ((overshoot + 1) * t - overshoot);
    }
    }
    return t;
}

double Out(Family family, double t, Ends ends) { return 1 - In(family, 1 - t, ends); }

}

double Eased(Ease ease, double t)
{
    if (ease <= Ease::Linear)
        return t;
    if (ease == Ease::Punch)
        return std::sin(t * 7 * pi) * (1 - t) * (1 - t) * (1 - t);
    // ElasticOut would otherwise end near 1.0005, because its In is not quite 0 at time 0.
    if (t == 1)
        return 1;

    // CircInOut lies 6 after ExpoOut: 6 / 4 gives family 1, Circ, and 6 % 4 gives variant 2, slow
    // at both ends.
    const int place = static_cast<int>(ease) - static_cast<int>(Ease::ExpoOut);
    const Family family = static_cast<Family>(place / 4);
    switch (place % 4) {
    case 0:
        return Out(family, t, Ends::One);
    case 1:
        return In(family, t, Ends::One);
    case 2:
        return t < 0.5 ? In(family, 2 * t, Ends::Both) / 2 : 0.5 + Out(family, 2 * t - 1, Ends::Both) / 2;
    default:
        return t < 0.5 ? Out(family, 2 * t, Ends::One) / 2 : 0.5 + In(family, 2 * t - 1, Ends::One) / 2;
    }
}

}
