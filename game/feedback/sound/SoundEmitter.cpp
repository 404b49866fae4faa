#include "feedback/sound/SoundEmitter.h"

#include "core/Collections.h"

#include <cmath>
#include <random>

namespace feedback {

const engine::Table SoundEmitter::kTable = engine::Describe<SoundEmitter, engine::Component>("SoundEmitter",
    {
        {"source", &SoundEmitter::source},
        {"Sounds", &SoundEmitter::Sounds},
        {"IntervalRangeMin", &SoundEmitter::IntervalRangeMin},
        {"IntervalRangeMax", &SoundEmitter::IntervalRangeMax},
        {"EmittingProbability", &SoundEmitter::EmittingProbability},
    });

void SoundEmitter::Created()
{
    std::uniform_real_distribution<float> share;
    _elapsedTime = IntervalRangeMax * share(core::CosmeticRandom());
    _nextInterval = std::lerp(IntervalRangeMin, IntervalRangeMax, share(core::CosmeticRandom()));
}

}
