/*
 * Passes a drag through while it lasts and turns its recent speed into a fading glide after the
 * release. Update has to run before GetDrag in each frame, since it stores the drag and the frame
 * time that GetDrag uses.
 */
#include "park_view/camera/InertiaScrolling.h"

#include <glm/geometric.hpp>

#include <algorithm>

namespace park_view {
namespace {

constexpr float kDecay = 3; // the share of the speed that is lost in a second
constexpr double kWindow = 0.05; // seconds
constexpr float kLeastStep = 0.03f;

}

void InertiaScrolling::Update(bool dragging, const glm::vec3& drag, float seconds)
{
    _seconds = seconds;
    _time += seconds;
    if (dragging && seconds > 0)
        _samples.push_back({_time, drag / seconds});
    std::erase_if(_samples, [this](const Sample& sample) { return sample.Time < _time - kWindow; });

    if (_dragging && !dragging) {
        // The old glide goes first, because the mean is summed onto it. Without recent samples the
        // loop does not run, and the glide stays 0.
        Reset();
        for (const Sample& sample : _samples)
            _glide += sample.Velocity / static_cast<float>(_samples.size());
        _samples.clear();
    } else if (!_dragging) {
        // In a frame longer than a third of a second the factor would be negative and reverse the
        // glide, so it stops at 0.
        _glide *= std::max(1 - kDecay * seconds, 0.f);
    }
    _dragging = dragging;
    _dragNow = drag;
}

glm::vec3 InertiaScrolling::GetDrag() const
{
    if (_dragging)
        return _dragNow;
    const glm::vec3 step = _glide * _seconds;
    // Steps under this length are dropped, so the view comes to rest instead of creeping on.
    return glm::length(step) >= kLeastStep ? step : glm::vec3(0);
}

}
