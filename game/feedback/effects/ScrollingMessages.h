#pragma once

#include "core/MessageBus.h"
#include "engine/base/Colour.h"
#include "engine/base/Ref.h"
#include "world/Cell.h"

#include <glm/vec2.hpp>

#include <optional>
#include <string>

namespace engine {
class Sprite;
}

namespace feedback {

class IScrollingMessageStateProvider;

// Asks for a short text that rises from a cell of the world and fades. Texts over one cell come one after
// another, and one that is already waiting there is not shown twice.
//     _bus->Publish(ShowScrollingMessageMessage{this, "62%", cell});
struct ShowScrollingMessageMessage : core::MessageBase {
    static constexpr float StandardScrollDistance = 160;
    static constexpr float StandardFadingTime = 3;
    static constexpr glm::vec2 StandardFixOffset{0, -60};

    std::string Text; // A key, or a finished text.
    world::Cell Cell;
    engine::Colour StartColor{};
    glm::vec2 FixOffset{0}; // Canvas units; 0, 0 stands for the standard offset.
    engine::Ref<engine::Sprite> Icon{};
    float ScrollDistance = StandardScrollDistance; // Canvas units.
    float Time = StandardFadingTime; // Seconds.
    std::optional<engine::Colour> EndColor{}; // Without one, it fades away in its first colour.
    engine::Ref<IScrollingMessageStateProvider>
        State{}; // When it is set, it takes the place of Text and Cell.
};

// Hides or shows the floating texts. Hidden ones still live their time.
struct ChangeScrollingTextsVisibilityMessage : core::MessageBase {
    bool Visible = true;
};

}
