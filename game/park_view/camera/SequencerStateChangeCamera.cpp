#include "park_view/camera/SequencerStateChangeCamera.h"

#include "park_view/camera/CameraMessages.h"

namespace park_view {

void SequencerStateChangeCamera::Process()
{
    if (_view == MatchView::Away)
        _bus->Publish(MoveCameraMessage{this, {-10.36f, 44.35f, 39.5f}, {40, 90, 0}, true});
    else
        _bus->Publish(ResetCameraMessage{this});

    const bool isTutorial = _view == MatchView::Tutorial;
    // A pin on the far touchline needs room below the buttons, so the middle of the view lies a step that
    // way.
    const float towardsFarSide = _view == MatchView::Away ? 1 : -1;
    const glm::ivec2 focus =
        _corner + _size / 2.0f + (isTutorial ? glm::vec2(0, _size.y / 4) : glm::vec2(towardsFarSide, 0));
    const glm::ivec2 corner = isTutorial ? focus : glm::ivec2(_corner);
    const glm::ivec2 size = isTutorial ? glm::ivec2(0) : glm::ivec2(_size);
    FocusMessage message{this, world::Cell::GetCell(focus.x, focus.y, 0)};
    message.FocusedBounds = world::Rectangle2D{corner.x, corner.y, size.x, size.y};
    _bus->Publish(message);
    Done();
}

}
