#include "model/guidance/VODialogueTemplate.h"

#include "engine/base/Table.h"

namespace guidance {

const engine::Table VODialogueText::kTable = engine::Describe<VODialogueText>("VODialogueText",
    {
        {"texts", &VODialogueText::Texts},
        {"speaker", &VODialogueText::Speaker},
        {"position", &VODialogueText::Position},
        {"hide_speaker_when_finished", &VODialogueText::HideSpeakerWhenFinished},
        {"animation", &VODialogueText::Animation},
        {"animation_state", &VODialogueText::AnimationState},
    });

const engine::Table VODialogueTemplate::kTable = engine::Describe<VODialogueTemplate>("VODialogueTemplate",
    {
        {"_id", &VODialogueTemplate::Id},
        {"type", &VODialogueTemplate::Type},
        {"repeating", &VODialogueTemplate::Repeating},
        {"icon", &VODialogueTemplate::Icon},
        {"initial_owner", &VODialogueTemplate::InitialOwner},
        {"auto_progress", &VODialogueTemplate::AutoProgress},
        {"text", &VODialogueTemplate::Text},
        {"NonEssential", &VODialogueTemplate::NonEssential},
    });

const engine::Table GetDialoguesResponse::kTable = engine::Describe<GetDialoguesResponse>(
    "GetDialoguesResponse", {{"Dialogues", &GetDialoguesResponse::Dialogues}});

DialogueLine DialogueLine::FirstOf(const engine::Ref<VODialogueTemplate>& dialogue)
{
    return {dialogue, dialogue->Text, "_1"};
}

std::vector<DialogueLine> DialogueLine::Following() const
{
    std::vector<DialogueLine> lines;
    for (const engine::Ref<VODialogueText>& next : Text->Texts) {
        if (next)
            lines.push_back(
                {DialogueTemplate, next, DepthIndexText + "_" + std::to_string(lines.size() + 1)});
    }
    return lines;
}

}
