#pragma once

#include "boosters/BoosterCards.h"
#include "core/MessageBus.h"

namespace engine {
class Group;
class Label;
}

namespace boosters {

// Turns a special card in the middle of the screen, while all else is dark. The card trembles in its colour,
// turns, stays for a moment and goes back to its place. A tap skips whichever of these is going on.
class BoosterAnnouncement final : public engine::Component {
public:
    // `done` runs when the card lies in its place again, unless the window has closed before.
    void Play(const CardContent& content, BoosterItemViewModel& place, std::function<void()> done);
    void Hurry() { _isHurried = true; }

    static const engine::Table kTable;

private:
    engine::Routine Run();
    // Calls `step` in each frame with the part of the time that is over, at last with 1.
    engine::Routine Over(float seconds, std::function<void(float)> step);
    // 0 is the card in its place, and 1 the card in the middle.
    void Approach(float part);
    void Tremble(float part);
    void Celebrate();

    engine::Handle<engine::Group> _stage; // The dark and the light.
    engine::Handle<engine::Object> _light, _card, _word, _next;
    engine::Handle<engine::Object> _shaken; // It shakes when the card has turned.
    engine::Handle<engine::Image> _rays, _glow, _back;
    engine::Handle<engine::Label> _wordText;
    engine::Handle<BoosterCardFaces> _faces;
    core::EnsuredService<core::IMessageBus> _bus;

    CardContent _content;
    engine::Handle<BoosterItemViewModel> _place;
    std::function<void()> _done;
    bool _isHurried = false;
};

}
