#pragma once

#include "core/MessageBus.h"
#include "guidance/dialogues/DialogueSpeaker.h"

#include <optional>

namespace guidance {

class IDialogueManager;

// Walks one script line by line and tells of it. The manager makes one for each dialogue and owns it.
class DialoguePlayer final : public engine::Living {
public:
    using DialogueStateChanged = engine::Event<const engine::Ref<VODialogueTemplate>&>;

    // `owner` speaks the lines of SpeakerName::Owner.
    void StartDialogue(const DialogueLine& first, engine::Handle<IDialogueSpeaker> owner = {});
    // Goes on to the only line that follows. Returns false when none does, or several.
    bool ProgressDialogue();
    // The next dialogue may start within these two, and this player is gone then.
    void StopDialogue(bool canceled);
    void End(); // A dialogue that stands at a fork is canceled, and any other is finished.

    const std::optional<DialogueLine>& CurrentDialogueText() const { return _line; }
    bool DialogueFinished() const { return !_line; }

    // It comes before the line of that speaker, who is null when nobody of his name is registered.
    engine::Event<const engine::Handle<IDialogueSpeaker>&, SpeakerPosition> OnSpeakerChanged;
    engine::Event<const DialogueLine&> OnNewTextStarted;
    // The first is raised at every end, and one of the other two after it.
    DialogueStateChanged OnDialogueStopped, OnDialogueFinished, OnDialogueCanceled;

private:
    void Speak(DialogueLine line);

    std::optional<DialogueLine> _line;
    engine::Handle<IDialogueSpeaker> _owner, _speaker;
    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<IDialogueManager> _manager;
};

}
