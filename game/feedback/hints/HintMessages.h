#pragma once

#include "core/MessageBus.h"
#include "engine/base/Enum.h"

#include <string>

namespace feedback {

NAMED_ENUM(HintPriority, Low, Normal, Important, Tutorial, TutorialFinished)

// A few words of the advisor.
struct HintConfig {
    std::string HintType; // the name by which it is hidden again
    std::string Text; // in the player's language
    std::string Icon{}; // a sprite's name, or nothing
    bool ShowMenuButtons = false; // The bubble moves down to leave room for them.
    HintPriority Priority = HintPriority::Normal; // No rule reads it: a new hint always replaces the old one.
    float LifeTime = 0; // Above 0, it hides itself after so many seconds.

    // Returns the plain hint whose type is the key of its text.
    static HintConfig Of(const std::string& key);
};

// These three speak to the bubble that stands above all windows. A screen with a bubble of its own fills its
// HintViewModel instead.
struct ShowHintMessage : core::MessageBase {
    HintConfig Config;
};

struct HideHintMessage : core::MessageBase {
    std::string HintType; // A hint of another type stays.
};

// The bubble asks for attention, with the sound of a refusal.
struct AnimateHintMessage : core::MessageBase { };

}
