#pragma once

#include <string>

namespace devtools {

// The two lines about the frame rate that the page Info and the extended info show. They are empty until
// something has been measured.
class FrameRates {
public:
    static constexpr float FPS_TICK = 0.5f; // seconds, over which the average is taken

    std::string Live, Average;

    void CountFrame();

private:
    float _currentTick = 0, _smoothDelta = 0;
    int _frameCount = 0;
};

// Returns the id of the user who is logged in, or an empty text.
std::string CurrentUserId();

}
