#pragma once

#include "engine/base/Enum.h"
#include "model/core/MongoId.h"

#include <string>
#include <vector>

namespace guidance {

NAMED_ENUM(DialogueType, Talk, Greeting, Quest, Farewell, Ender, Debug)
NAMED_ENUM(SpeakerPosition, left, right)

// Owner stands for the speaker that a dialogue is given when it starts.
NAMED_ENUM(SpeakerName, Advisor, Mayor, Countess, Manni, Velkeeper, Owner, AdvisorHappy, AdvisorSurprised,
    AdvisorContemplative, Photographer, Veterinarian, Ranger, Visitor, Garbageman, Gardener)

// One line of a script, with the lines that may follow it. The depth of a script is bounded by that of JSON.
struct VODialogueText {
    std::vector<engine::Ref<VODialogueText>> Texts;
    SpeakerName Speaker{};
    SpeakerPosition Position{};
    bool HideSpeakerWhenFinished = false;
    std::string Animation, AnimationState; // The game does not act on these.

    static const engine::Table kTable;
};

// The script of a conversation. Its words are texts whose keys follow from the places of its lines.
struct VODialogueTemplate {
    core::MongoId Id;
    DialogueType Type{};
    bool AutoProgress = false; // It moves on without a press.
    engine::Ref<VODialogueText> Text; // the first line

    // The game does not act on these.
    bool Repeating = false, NonEssential = false;
    std::string Icon, InitialOwner;

    std::string Topic() const { return Id.Value() + "_topic"; }
    bool InitialOwnerSet() const { return !InitialOwner.empty() && InitialOwner != "none"; }

    static const engine::Table kTable;
};

struct GetDialoguesResponse {
    std::vector<engine::Ref<VODialogueTemplate>> Dialogues;

    static const engine::Table kTable;
};

// A line together with its place in its script.
struct DialogueLine {
    engine::Ref<VODialogueTemplate> DialogueTemplate;
    engine::Ref<VODialogueText> Text;
    std::string DepthIndexText; // "_1" for the first line, "_1_2" for the second of those that follow it

    static DialogueLine FirstOf(const engine::Ref<VODialogueTemplate>& dialogue);
    std::vector<DialogueLine> Following() const;
    std::string TextKey() const { return DialogueTemplate->Id.Value() + DepthIndexText + "_text"; }
};

}
