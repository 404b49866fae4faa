#pragma once

#include "engine/movement/Ease.h"

namespace animation {

NAMED_ENUM(TweenerFunction, Linear, ExpoEaseOut, ExpoEaseIn, ExpoEaseInOut, ExpoEaseOutIn, CircEaseOut,
    CircEaseIn, CircEaseInOut, CircEaseOutIn, QuadEaseOut, QuadEaseIn, QuadEaseInOut, QuadEaseOutIn,
    SineEaseOut, SineEaseIn, SineEaseInOut, SineEaseOutIn, CubicEaseOut, CubicEaseIn, CubicEaseInOut,
    CubicEaseOutIn, QuartEaseOut, QuartEaseIn, QuartEaseInOut, QuartEaseOutIn, QuintEaseOut, QuintEaseIn,
    QuintEaseInOut, QuintEaseOutIn, ElasticEaseOut, ElasticEaseIn, ElasticEaseInOut, ElasticEaseOutIn,
    BounceEaseOut, BounceEaseIn, BounceEaseInOut, BounceEaseOutIn, BackEaseOut, BackEaseIn, BackEaseInOut,
    BackEaseOutIn)

// The value at `time` of a movement that begins at `start`, changes by `change` and lasts `duration`.
using Ease = double (*)(double time, double start, double change, double duration);

// The easing curves as plain functions, for those who keep the time themselves.
class Tweener {
public:
    static Ease GetTweener(TweenerFunction function); // Linear for a value outside the enum

    template <TweenerFunction F>
    static double Curve(double time, double start, double change, double duration)
    {
        constexpr int kPlace = static_cast<int>(F) + 1; // both enums list the same curves
        const double part = duration == 0 ? 1 : time / duration;
        return change * engine::Eased(static_cast<engine::Ease>(kPlace), part) + start;
    }

    static constexpr Ease Linear = &Curve<TweenerFunction::Linear>;
    static constexpr Ease ExpoEaseOut = &Curve<TweenerFunction::ExpoEaseOut>;
    static constexpr Ease ExpoEaseIn = &Curve<TweenerFunction::ExpoEaseIn>;
    static constexpr Ease ExpoEaseInOut = &Curve<TweenerFunction::ExpoEaseInOut>;
    static constexpr Ease ExpoEaseOutIn = &Curve<TweenerFunction::ExpoEaseOutIn>;
    static constexpr Ease CircEaseOut = &Curve<TweenerFunction::CircEaseOut>;
    static constexpr Ease CircEaseIn = &Curve<TweenerFunction::CircEaseIn>;
    static constexpr Ease CircEaseInOut = &Curve<TweenerFunction::CircEaseInOut>;
    static constexpr Ease CircEaseOutIn = &Curve<TweenerFunction::CircEaseOutIn>;
    static constexpr Ease QuadEaseOut = &Curve<TweenerFunction::QuadEaseOut>;
    static constexpr Ease QuadEaseIn = &Curve<TweenerFunction::QuadEaseIn>;
    static constexpr Ease QuadEaseInOut = &Curve<TweenerFunction::QuadEaseInOut>;
    static constexpr Ease QuadEaseOutIn = &Curve<TweenerFunction::QuadEaseOutIn>;
    static constexpr Ease SineEaseOut = &Curve<TweenerFunction::SineEaseOut>;
    static constexpr Ease SineEaseIn = &Curve<TweenerFunction::SineEaseIn>;
    static constexpr Ease SineEaseInOut = &Curve<TweenerFunction::SineEaseInOut>;
    static constexpr Ease SineEaseOutIn = &Curve<TweenerFunction::SineEaseOutIn>;
    static constexpr Ease CubicEaseOut = &Curve<TweenerFunction::CubicEaseOut>;
    static constexpr Ease CubicEaseIn = &Curve<TweenerFunction::CubicEaseIn>;
    static constexpr Ease CubicEaseInOut = &Curve<TweenerFunction::CubicEaseInOut>;
    static constexpr Ease CubicEaseOutIn = &Curve<TweenerFunction::CubicEaseOutIn>;
    static constexpr Ease QuartEaseOut = &Curve<TweenerFunction::QuartEaseOut>;
    static constexpr Ease QuartEaseIn = &Curve<TweenerFunction::QuartEaseIn>;
    static constexpr Ease QuartEaseInOut = &Curve<TweenerFunction::QuartEaseInOut>;
    static constexpr Ease QuartEaseOutIn = &Curve<TweenerFunction::QuartEaseOutIn>;
    static constexpr Ease QuintEaseOut = &Curve<TweenerFunction::QuintEaseOut>;
    static constexpr Ease QuintEaseIn = &Curve<TweenerFunction::QuintEaseIn>;
    static constexpr Ease QuintEaseInOut = &Curve<TweenerFunction::QuintEaseInOut>;
    static constexpr Ease QuintEaseOutIn = &Curve<TweenerFunction::QuintEaseOutIn>;
    static constexpr Ease ElasticEaseOut = &Curve<TweenerFunction::ElasticEaseOut>;
    static constexpr Ease ElasticEaseIn = &Curve<TweenerFunction::ElasticEaseIn>;
    static constexpr Ease ElasticEaseInOut = &Curve<TweenerFunction::ElasticEaseInOut>;
    static constexpr Ease ElasticEaseOutIn = &Curve<TweenerFunction::ElasticEaseOutIn>;
    static constexpr Ease BounceEaseOut = &Curve<TweenerFunction::BounceEaseOut>;
    static constexpr Ease BounceEaseIn = &Curve<TweenerFunction::BounceEaseIn>;
    static constexpr Ease BounceEaseInOut = &Curve<TweenerFunction::BounceEaseInOut>;
    static constexpr Ease BounceEaseOutIn = &Curve<TweenerFunction::BounceEaseOutIn>;
    static constexpr Ease BackEaseOut = &Curve<TweenerFunction::BackEaseOut>;
    static constexpr Ease BackEaseIn = &Curve<TweenerFunction::BackEaseIn>;
    static constexpr Ease BackEaseInOut = &Curve<TweenerFunction::BackEaseInOut>;
    static constexpr Ease BackEaseOutIn = &Curve<TweenerFunction::BackEaseOutIn>;
};

}
