/*
 * Turns bus messages, two-finger gestures and keys into zoom, tilt and placement of the camera.
 * Zoom is a local offset of the camera, while tilt and placement change its parent, so neither has
 * to undo the other. Tweens write through the same small setters as direct changes, and a running
 * tween holds off further zooming. Following and scrolling go through ParkInputComponent, which
 * must exist before the first update with an active camera.
 */
#include "park_view/camera/CameraComponent.h"

#include "engine/canvas/Pointers.h"
#include "engine/draw/Screen.h"
#include "park_view/camera/ParkInputComponent.h"

#include <algorithm>
#include <cmath>

namespace park_view {
namespace {

constexpr float kZoomStep = 0.3f;
constexpr float kZoomSeconds = 0.3f;
constexpr float kTiltSeconds = 0.5f;
constexpr float kFollowRate = 5; // The view closes in on what it follows by this factor of e a second.
constexpr float kKeyScroll = 1.2f; // world units for each press or repetition of an arrow key

}

engine::Handle<CameraComponent> CameraComponent::Instance;

const engine::Table CameraComponent::kTable =
    engine::Describe<CameraComponent, engine::Component>("CameraComponent",
        {
            {"mainCamera", &CameraComponent::_mainCamera},
            {"ZoomSpeed", &CameraComponent::_zoomSpeed},
            {"ZoomStepSize", &CameraComponent::_zoomStepSize},
            {"ZoomThreshold", &CameraComponent::_zoomThreshold},
            {"RotationSpeed", &CameraComponent::_rotationSpeed},
            {"RotationTreshold", &CameraComponent::_rotationTreshold},
            {"TnFollow", &CameraComponent::_tnFollow},
        });

void CameraComponent::Created()
{
    Instance = this;
    _fieldOfView = _mainCamera->FieldOfView;
    // The field of view has to be stored first, because AdjustFoV scales the stored value and
    // overwrites the camera's own.
    AdjustFoV();
    _initialPosition = Parent().LocalPosition();
    _initialRotation = Parent().LocalRotation();
    // This pitch is also the flattest that Tilt allows later.
    _cameraTiltStart = Pitch();

    const core::EnsuredService<core::IMessageBus> bus;
    _tokens.push_back(engine::Screen::Resized().Subscribe([this] { AdjustFoV(); }));
    _tokens.push_back(bus->Subscribe<ZoomCameraMessage>([this](auto& message) { OnZoom(message); }));
    _tokens.push_back(
        bus->Subscribe<ResetCameraMessage>([this](auto&) { Place(_initialPosition, _initialRotation); }));
    _tokens.push_back(bus->Subscribe<MoveCameraMessage>(
        [this](auto& message) { Place(message.Position, glm::quat(glm::radians(message.Rotation))); }));
    _tokens.push_back(
        bus->Subscribe<BlockCameraZoomMessage>([this](auto& message) { _zoomBlocked = message.Block; }));
    _tokens.push_back(bus->Subscribe<CameraFollowObjectMessage>([this](auto& message) {
        // The view glides back only when a following really ends. An empty handle that arrives
        // while nothing is followed moves nothing.
        const bool wasFollowing = IsFollowing();
        _followObject = message.Follow;
        if (wasFollowing && !IsFollowing())
            ParkInputComponent::Instance->ReturnToFocus();
    }));
}

engine::Transform& CameraComponent::Parent() const { return _mainCamera->GetObject().Parent()->Transform(); }

float CameraComponent::Pitch() const
{
    const glm::vec3 forward = Parent().Forward();
    // The result is positive when the view looks down: 0 is level and 90 is straight down.
    return glm::degrees(std::atan2(-forward.y, std::hypot(forward.x, forward.z)));
}

// The width of the view stays the same up to 16:9. A wider screen shows more at the sides, because the pitch
// would lose its touchlines otherwise.
void CameraComponent::AdjustFoV()
{
    const glm::vec2 size = engine::Screen::Current().Size;
    const float aspect = std::clamp(size.x / std::max(size.y, 1.f), 0.5f, 16.f / 9);
    // A stored field of 60 degrees stays 60 at 4:3 and becomes 45 at 16:9. Anything wider is
    // clamped and also gets 45. The lower clamp limits the growth on tall screens, and the height
    // of at least 1 prevents a division by zero.
    _mainCamera->FieldOfView = _fieldOfView * (4.f / 3) / aspect;
}

glm::vec3 CameraComponent::GetCurrentWorldViewPosition() const
{
    const engine::Transform& eye = _mainCamera->Transform();
    // If the view does not meet the ground, the place of the eye itself stands in for the middle.
    return engine::MeetGround({eye.Position(), eye.Forward()}).value_or(eye.Position());
}

// Each match begins with the whole pitch in view, however the one before it ended.
void CameraComponent::Place(const glm::vec3& position, const glm::quat& rotation)
{
    // Running tweens must stop first, or their next step would overwrite the new place with the
    // old zoom or pitch. The followed object is dropped directly, so no glide back to the focus
    // begins here.
    _zooming.Cancel();
    _tilting.Cancel();
    _followObject = nullptr;
    _currentZoom = _rotationAngleBuffer = _zoomMagnitudeBuffer = 0;
    Parent().SetLocalPosition(position);
    Parent().SetLocalRotation(rotation);
    _mainCamera->Transform().SetLocalPosition(glm::vec3(0));
}

void CameraComponent::Update(float seconds)
{
    if (!_mainCamera->IsActiveAndEnabled())
        return;
    FollowFingers();
    FollowKeys();
    // The share depends on the length of the frame, so that the view closes in equally fast at any
    // frame rate: 0.02 seconds give 1 - exp(-0.1), about 0.095 of the way that is left.
    if (_followObject && _tnFollow > 0) {
        ParkInputComponent::Instance->FocusWorldPosition(
            _followObject->Transform().Position(), 1 - std::exp(-kFollowRate * seconds));
    }
}

// The first gesture that passes its threshold holds until a finger is lifted.
void CameraComponent::FollowFingers()
{
    const engine::Pointers* const pointers = engine::Pointers::Find();
    const bool isFree =
        core::EnsuredService<world::IInputManager>()->IsDefaultInputMode(); // No plan is dragged.
    if (!pointers || pointers->Fingers().size() != 2 || !isFree) {
        // Emptying both buffers forgets which gesture was chosen, so the next pair of fingers
        // starts undecided.
        _rotationAngleBuffer = _zoomMagnitudeBuffer = 0;
        return;
    }
    const glm::vec2 size = _mainCamera->PixelSize();
    const engine::Touch& first = pointers->Fingers()[0];
    const engine::Touch& second = pointers->Fingers()[1];
    const glm::vec2 apart = second.Position - first.Position;
    // Taking each finger's last move back gives the earlier distance. On a screen 1000 pixels
    // wide, fingers side by side that go from 200 to 300 pixels apart give 0.3 - 0.2 = 0.1.
    const float spread = glm::length(apart / size) - glm::length((apart - second.Delta + first.Delta) / size);
    // The mean vertical move as a share of the height is read as radians. Two fingers that both
    // move 50 pixels on a height of 500 give 0.1, about 5.7 degrees.
    const float angle = glm::degrees((first.Delta.y + second.Delta.y) / 2 / size.y);

    // Once a buffer has passed its threshold, neither grows any more, which is what keeps the
    // choice. If both pass in the same frame, the tilt wins.
    if (std::abs(_rotationAngleBuffer) > _rotationTreshold) {
        Tilt(angle * _rotationSpeed);
    } else if (std::abs(_zoomMagnitudeBuffer) > _zoomThreshold) {
        ZoomCamera(spread);
    } else {
        _rotationAngleBuffer += angle;
        _zoomMagnitudeBuffer += spread;
    }
}

void CameraComponent::FollowKeys()
{
    ParkInputComponent& input = *ParkInputComponent::Instance;
    for (const engine::KeyPress& press : engine::Input::Current().Keys) {
        // As a number, each comparison is 0 or 1, so the difference of two opposite keys gives the
        // direction: 1, -1 or 0.
        const auto is = [&](engine::Key key) { return static_cast<float>(press.Key == key); };
        const float step = kZoomStep * (is(engine::Key::PageUp) - is(engine::Key::PageDown));
        const glm::vec2 way(
            is(engine::Key::Right) - is(engine::Key::Left), is(engine::Key::Up) - is(engine::Key::Down));
        if (step != 0) {
            OnZoom({this, step > 0 ? ZoomType::IN : ZoomType::OUT, 0, true});
        } else if (way != glm::vec2(0)) {
            input.Scroll(way * kKeyScroll);
        } else if (press.Key == engine::Key::Home && !IsFollowing()) {
            // The tilt goes without a tween, because a running one would make OnZoom drop the
            // message that follows.
            Tilt(_cameraTiltStart - Pitch());
            OnZoom({this, ZoomType::FIXED, 0, true});
            input.ReturnToFocus();
        }
    }
}

bool CameraComponent::Tilt(float angle, bool tween)
{
    constexpr float kSteepest = 89; // Straight down, the view would have no direction on the ground.
    // Only the part of the turn within the limits is kept. At a pitch of 80, a request for 20 more
    // stops at 89 and leaves a turn of 9.
    const float turn = std::clamp(Pitch() + angle, _cameraTiltStart, kSteepest) - Pitch();
    // Blocking the zoom blocks the tilt as well. A turn that the limits have reduced to almost
    // nothing counts as no change.
    if (_zoomBlocked || _tilting.IsRunning() || std::abs(turn) < 1e-3f)
        return false;
    if (!tween) {
        TurnDown(turn);
        return true;
    }
    _tilting = engine::Tween::Value(GetObject(), Pitch(), Pitch() + turn, kTiltSeconds, [this](float pitch) {
        // Each step turns by what is missing from the pitch as it is now, so rounding errors do
        // not add up over the tween.
        TurnDown(pitch - Pitch());
    }).With(engine::Ease::CubicOut);
    return true;
}

void CameraComponent::TurnDown(float angle)
{
    // Turning about the point in the middle of the view keeps that point in the middle and the eye
    // at the same distance from it.
    Parent().RotateAround(GetCurrentWorldViewPosition(), Parent().Rotation() * glm::vec3(1, 0, 0), angle);
}

void CameraComponent::ZoomCamera(float spreadChange)
{
    if (!_zoomBlocked && !IsTweening())
        SetZoom(std::clamp(_currentZoom + _zoomSpeed * spreadChange, 0.f, MaxZoom));
}

void CameraComponent::OnZoom(const ZoomCameraMessage& message)
{
    // Without this, the check below would refuse the message because of the very tween that it is
    // meant to take back. A running tilt still makes it return.
    if (message.Type == ZoomType::REVERT && _fixedZoom)
        _zooming.Cancel(); // The zoom that it takes back may still be on its way.
    if (_zoomBlocked || IsTweening())
        return;

    float value = 0;
    switch (message.Type) {
    case ZoomType::IN:
        value = _currentZoom + kZoomStep;
        break;
    case ZoomType::OUT:
        value = _currentZoom - kZoomStep;
        break;
    case ZoomType::FIXED:
        value = message.NewZoomValue;
        _fixedZoom = true;
        break;
    case ZoomType::REVERT:
        // The exchange uses the mark up, so a second REVERT, or one without a FIXED before it,
        // does nothing.
        if (!std::exchange(_fixedZoom, false))
            return;
        value = _lastZoom;
        break;
    }
    const float target = std::clamp(value, 0.f, MaxZoom);
    // From a zoom of 0.5, a FIXED to 1.8 stores 0.5 here, and a REVERT right after it goes back to
    // 0.5. The value is stored before a tween begins to change the current one.
    _lastZoom = _currentZoom;
    if (!message.UseTween || target == _currentZoom) {
        SetZoom(target);
        return;
    }
    _zooming = engine::Tween::Value(GetObject(), _currentZoom, target, kZoomSeconds, [this](float zoom) {
        SetZoom(zoom);
    }).With(engine::Ease::SineOut);
}

void CameraComponent::SetZoom(float zoom)
{
    _currentZoom = zoom;
    // The offset is computed from the total zoom and not added to the last one, so repeated calls
    // cannot drift.
    _mainCamera->Transform().SetLocalPosition({0, 0, zoom * _zoomStepSize});
}

}
