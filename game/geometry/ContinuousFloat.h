#pragma once

#include "geometry/CgMath.h"

#include <limits>

namespace geometry {

// A value that moves towards its targets at a limited rate. Only a change keeps it within its bounds.
class ContinuousFloat {
public:
    float ChangePerSecond;
    float MinValue, MaxValue;

    explicit ContinuousFloat(float value = 0, float cps = 5, float min = std::numeric_limits<float>::lowest(),
        float max = std::numeric_limits<float>::max())
        : ChangePerSecond(cps)
        , MinValue(min)
        , MaxValue(max)
        , _value(value)
    {
    }

    float Value() const { return _value; }
    void Set(float value) { _value = value; }

    // These throw when the way to the target is NaN.
    void Change(float target, float deltaTime) { Change(target, deltaTime, ChangePerSecond); }
    void Change(float target, float deltaTime, float changePerSecond)
    {
        const float way = target - _value;
        const float step = CgMath::Min(deltaTime * changePerSecond, std::abs(way));
        _value = CgMath::Clamp(_value + static_cast<float>(CgMath::Sign(way)) * step, MinValue, MaxValue);
    }

private:
    float _value;
};

}
