#pragma once

#include "engine/sound/SoundSource.h"

#include <string>
#include <vector>

namespace feedback {

// Holds the sounds that an object of the grounds may make now and then, and draws when the first would be
// due. It plays none of them.
class SoundEmitter final : public engine::Component {
public:
    engine::Handle<engine::SoundSource> source;
    std::vector<std::string> Sounds;
    float IntervalRangeMin = 100, IntervalRangeMax = 100; // seconds
    float EmittingProbability = 1;

    float ElapsedTime() const { return _elapsedTime; } // Emitters begin at different points of their wait.
    float NextInterval() const { return _nextInterval; }

    static const engine::Table kTable;

private:
    void Created() override;

    float _elapsedTime = 0, _nextInterval = 0;
};

}
