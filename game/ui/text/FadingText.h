#pragma once

#include "core/MessageBus.h"
#include "engine/base/Enum.h"

#include <string>

namespace ui {

NAMED_ENUM(FadingTextSortLayer, Ingame, Overlay)

// A text over the game, or over the interface, that fades away by itself.
//     _bus->Publish(ShowFadingTextMessage{this, core::Loca::Get(key), 1.5f, 0.5f});
struct ShowFadingTextMessage : core::MessageBase {
    std::string Text;
    float Delay = 0; // seconds before it fades
    float Duration = 0; // seconds of fading
    FadingTextSortLayer SortLayer{};
    std::string FadingTextType = "FadingText"; // a prefab of content/Prefabs/UI/FadingText
};

// A text that stays until it is taken away. Of one id there is one at a time.
struct ShowNonFadingTextMessage : core::MessageBase {
    std::string Id;
    std::string Text;
    FadingTextSortLayer Layer{};
};

struct HideNonFadingTextMessage : core::MessageBase {
    std::string Id;
};

}
