#pragma once

#include "engine/base/Enum.h"

namespace engine {

// How a movement spreads over its time. Four to a family: slow at the end, at the start, at both, in the
// middle. Expo, Circ, Quad, Sine, Cubic, Quart and Quint differ in how slow; Elastic swings, Bounce falls and
// Back goes too far. Punch goes out and swings back to where it was.
NAMED_ENUM(Ease, None, Linear, ExpoOut, ExpoIn, ExpoInOut, ExpoOutIn, CircOut, CircIn, CircInOut, CircOutIn,
    QuadOut, QuadIn, QuadInOut, QuadOutIn, SineOut, SineIn, SineInOut, SineOutIn, CubicOut, CubicIn,
    CubicInOut, CubicOutIn, QuartOut, QuartIn, QuartInOut, QuartOutIn, QuintOut, QuintIn, QuintInOut,
    QuintOutIn, ElasticOut, ElasticIn, ElasticInOut, ElasticOutIn, BounceOut, BounceIn, BounceInOut,
    BounceOutIn, BackOut, BackIn, BackInOut, BackOutIn, Punch)

// How far the movement is, 0 to 1, when that part of its time is over, 0 to 1. None moves as Linear does.
double Eased(Ease ease, double time);

}
