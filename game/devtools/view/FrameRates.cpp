#include "devtools/view/FrameRates.h"

#include "app/account/UserManager.h"
#include "engine/scene/Runtime.h"

#include <fmt/format.h>

#include <cmath>

namespace devtools {

void FrameRates::CountFrame()
{
    constexpr float kSmoothing = 0.2f;
    const float delta = engine::Runtime::Current().Time().Delta;
    _currentTick += delta;
    ++_frameCount;
    if (_currentTick >= FPS_TICK) {
        Average = fmt::format("{} fps ({}s average)", static_cast<float>(_frameCount) / FPS_TICK, FPS_TICK);
        _currentTick = 0;
        _frameCount = 0;
    }
    if (delta <= 0)
        return;
    _smoothDelta = _smoothDelta > 0 ? std::lerp(_smoothDelta, delta, kSmoothing) : delta;
    Live = fmt::format("{} fps(realtime)", std::round(100. / _smoothDelta) / 100);
}

std::string CurrentUserId()
{
    const core::EnsuredService<app::IUserManager> users;
    return users.Ensured() && users->User() ? users->User()->Id.Value() : "";
}

}
