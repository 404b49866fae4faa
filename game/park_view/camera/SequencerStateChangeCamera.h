#pragma once

#include "app/Sequencer.h"

#include <glm/vec2.hpp>

namespace park_view {

// The side from which the player watches. A tutorial is seen from the home side, with the view held in place.
enum class MatchView { Home, Away, Tutorial };

// Puts the camera on the player's side of the pitch, turns it to the pitch, and is done.
class SequencerStateChangeCamera final : public app::AbstractSequencerState {
public:
    SequencerStateChangeCamera(
        MatchView view, core::Service<core::IMessageBus> bus, glm::vec2 pitchCorner, glm::vec2 pitchSize)
        : _view(view)
        , _bus(bus)
        , _corner(pitchCorner)
        , _size(pitchSize)
    {
    }

    void Process() override;

private:
    MatchView _view;
    core::Service<core::IMessageBus> _bus;
    glm::vec2 _corner, _size;
};

}
