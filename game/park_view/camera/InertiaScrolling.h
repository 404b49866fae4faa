#pragma once

#include <glm/vec3.hpp>

#include <vector>

namespace park_view {

// Lets a dragged view glide on after the release, at the mean speed of the last moment, until it comes to
// rest.
class InertiaScrolling {
public:
    // It is called in every frame, with the way that the view was dragged in that frame.
    void Update(bool dragging, const glm::vec3& drag, float seconds);
    glm::vec3 GetDrag() const; // Returns how far the view moves in this frame.
    void Reset() { _glide = glm::vec3(0); }

private:
    struct Sample {
        double Time;
        glm::vec3 Velocity;
    };

    std::vector<Sample> _samples;
    double _time = 0;
    float _seconds = 0;
    bool _dragging = false;
    glm::vec3 _dragNow{0};
    glm::vec3 _glide{0}; // units a second
};

}
