#pragma once

#include "engine/draw/Camera.h"
#include "engine/movement/Tween.h"
#include "park_view/camera/CameraMessages.h"

#include <vector>

namespace park_view {

// Zooms, tilts and places the camera of the pitch. The camera hangs below a parent: zooming moves the camera
// along its view, and all else moves the parent. Scrolling is the work of ParkInputComponent.
class CameraComponent final : public engine::Component {
public:
    static constexpr float MaxZoom = 1.8f;

    static engine::Handle<CameraComponent> Instance;

    float Zoom() const { return _currentZoom; }
    bool IsFollowing() const { return static_cast<bool>(_followObject); }
    // Returns the point of the ground in the middle of the view.
    glm::vec3 GetCurrentWorldViewPosition() const;

    // Looks down more steeply by so many degrees, between the first pitch and straight down. Returns whether
    // anything changed. A tween takes half a second, during which the view neither zooms nor tilts otherwise.
    bool Tilt(float angle, bool tween = false);
    // The view cannot be turned around the pitch, so these do nothing.
    void Rotate() { }
    bool Rotate(int /* direction */, bool /* tween */) { return false; }
    void ZoomCamera(float spreadChange);

    static const engine::Table kTable;

private:
    void Created() override;
    void Update(float seconds) override;

    engine::Transform& Parent() const;
    float Pitch() const;
    bool IsTweening() const { return _zooming.IsRunning() || _tilting.IsRunning(); }
    void TurnDown(float angle);
    void AdjustFoV();
    void FollowFingers();
    void FollowKeys();
    void OnZoom(const ZoomCameraMessage& message);
    void SetZoom(float zoom);
    void Place(const glm::vec3& position, const glm::quat& rotation);

    engine::Handle<engine::Camera> _mainCamera;
    float _zoomSpeed = 1; // zoom for each width of the screen that two fingers spread
    float _zoomStepSize = 1; // world units for each unit of zoom
    float _zoomThreshold = 0.1f;
    float _rotationSpeed = 1;
    float _rotationTreshold = 7.5f; // degrees

    engine::Handle<engine::Object> _followObject;
    float _tnFollow = 0.5f; // The view follows only while this is above 0.
    float _fieldOfView = 0; // on a screen of 4:3
    float _currentZoom = 0, _lastZoom = 0;
    engine::Tween _zooming, _tilting;
    float _rotationAngleBuffer = 0,
          _zoomMagnitudeBuffer = 0; // what two fingers have done since they came down
    glm::vec3 _initialPosition{0};
    glm::quat _initialRotation{1, 0, 0, 0};
    float _cameraTiltStart = 0;
    bool _fixedZoom = false;
    bool _zoomBlocked = false;
    std::vector<engine::Subscription> _tokens;
};

}
