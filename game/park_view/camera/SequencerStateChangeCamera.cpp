#include "park_view/camera/SequencerStateChangeCamera.h"

#include "park_view/camera/CameraMessages.h"

namespace park_view {

void SequencerStateChangeCamera::Process()
{
    if (_view == MatchView::Away)
        _bus->Publish(MoveCameraMessage{this, {-7.7f, 38.1f, -40.5f}, {46.3f, 90, 0}, true});
    else
        _bus->Publish(ResetCameraMessage{this});

    const bool isTutorial = _view == MatchView::Tutorial;
    // The near half of the pitch looks larger, so the middle of the view lies a little towards the camera.
    const float towardsCamera = _view == MatchView::Away ? -1 : 2;
    const glm::ivec2 focus =
        _corner + _size / 2.0f + (isTutorial ? glm::vec2(0, _size.y / 4) : glm::vec2(towardsCamera, 0));
    const glm::ivec2 corner = isTutorial ? focus : glm::ivec2(_corner);
    const glm::ivec2 size = isTutorial ? glm::ivec2(0) : glm::ivec2(_size);
    FocusMessage message{this, world::Cell::GetCell(focus.x, focus.y, 0)};
    message.FocusedBounds = world::Rectangle2D{corner.x, corner.y, size.x, size.y};
    _bus->Publish(message);
    Done();
}

}
