#include "engine/scene/Runtime.h"

namespace ui {
namespace {

// Sets the speed of the program's time in every frame.
class TimeScaler final : public engine::Component {
public:
    void Update(float) override { engine::Runtime::Current().SetTimeScale(_timeScale); }
    void SetTimeScale(float scale) { _timeScale = scale; }

    static const engine::Table kTable;

private:
    float _timeScale = 1;
};

const engine::Table TimeScaler::kTable = engine::Describe<TimeScaler, engine::Component>(
    "TimeScaler", {{"TimeScale", &TimeScaler::_timeScale}}, {{"SetTimeScale", &TimeScaler::SetTimeScale}});

}
}
